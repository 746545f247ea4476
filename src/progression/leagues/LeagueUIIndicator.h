#pragma once

#include "engine/scene/Component.h"

class Text;

/// A badge that shows while a chest in the slots waits to be started or opened, or a quest to be claimed.
class LeagueUIIndicator : public Component {
public:
    static void Describe(Description<LeagueUIIndicator>& d);

    static bool IsAvailableClosedLeagueChest();
    static bool IsAvailableUnclaimedLeagueChest();

    void OnEnable() override { Start(KeepFresh()); }

private:
    Routine KeepFresh();

    Ref<SceneObject> displayRoot;
    Ref<Text> questsText;
    bool showExclamationMarkInsteadOfNumber = true;
};
