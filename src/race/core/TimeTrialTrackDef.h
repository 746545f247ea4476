#pragma once

#include "engine/assets/Asset.h"

#include <memory>
#include <vector>

class HighscoreItem;
class TextAsset;

/// A ghost that comes with a track. Beating its time earns a medal.
struct TimeTrialBotScore {
    static void Describe(Description<TimeTrialBotScore>& d);

    Ref<TextAsset> GhostData;
    std::string BotName = "Ghost";
    std::string RewardChest;
    /// What it is listed as, from its first listing on.
    std::shared_ptr<HighscoreItem> cachedEntry;
};

/// The ghosts of a track: three for everybody, and one that is listed only once it has been beaten.
class TimeTrialTrackDef : public Asset {
public:
    static void Describe(Description<TimeTrialTrackDef>& d);

    std::vector<TimeTrialBotScore> RegularBotEntries;
    TimeTrialBotScore HiddenBotEntry;
};
