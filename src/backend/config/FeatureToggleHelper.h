#pragma once

#include "engine/scene/Component.h"

enum class FeatureToggleType {
    Clans,
    CreatingClan,
    ClanChat,
    ClanCustomRaceInvites,
    PartRequests,
    FullSearch,
    ClanScrollSearch,
    PartyMenuButton,
};

namespace FeatureToggleHelper {

/// Whether the game data has the feature switched on. One without a switch is on.
bool GetToggle(FeatureToggleType type);

} // namespace FeatureToggleHelper

/// Shows its object while a feature is on (with `invert`: while it is off), and follows each update of the game data.
class FeatureToggleSwitch : public Component {
public:
    static void Describe(Description<FeatureToggleSwitch>& d);

    void OnCreate() override;
    void Set();

    FeatureToggleType type = FeatureToggleType::Clans;
    bool invert = false;
};
