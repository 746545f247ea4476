#include "race/menus/TimeTrialStanding.h"

#include "backend/player/User.h"
#include "engine/assets/TextAsset.h"
#include "race/core/TimeTrialTrackDef.h"
#include "race/core/TrackDef.h"
#include "race/ghosts/GhostData.h"
#include "social/leaderboards/HighscoreItem.h"

#include <algorithm>
#include <cmath>

namespace {

std::shared_ptr<HighscoreItem> BotScoreToHighscoreItem(const TimeTrialBotScore& bot) {
    const std::shared_ptr<HighscoreItem> entry = GhostDataProcessor::GetGhost(bot.GhostData->Text());
    entry->User = std::make_shared<User>();
    entry->User->Username = bot.BotName;
    if (const Json* ghost = entry->MetadataJson())
        entry->Score = std::nearbyint((*ghost)["Metadata"].Get<float>("Time") * 100) / 100;
    return entry;
}

/// A ghost's text is long, so it is read once.
const std::shared_ptr<HighscoreItem>& EntryOf(TimeTrialBotScore& bot) {
    if (!bot.cachedEntry)
        bot.cachedEntry = BotScoreToHighscoreItem(bot);
    return bot.cachedEntry;
}

} // namespace

TimeTrialStanding::TimeTrialStanding(const TrackDef& track) : ghosts(track.timeTrialDef) {
    const std::shared_ptr<HighscoreItem> own = HighscoreItem::OwnBest(track.trackID);
    if (ghosts) {
        for (TimeTrialBotScore& bot : ghosts->RegularBotEntries)
            entries.push_back(EntryOf(bot));
        devMedal = own->HasTime() && own->Score < EntryOf(ghosts->HiddenBotEntry)->Score;
        if (devMedal)
            entries.push_back(EntryOf(ghosts->HiddenBotEntry));
    }
    entries.push_back(own);
    std::ranges::stable_sort(entries, {}, [](const auto& entry) { return entry->HasTime() ? entry->Score : INFINITY; });
    ownIndex = int(std::ranges::find(entries, own) - entries.begin());

    int place = 1;
    for (const std::shared_ptr<HighscoreItem>& entry : entries)
        entry->Position = place++;
}

int TimeTrialStanding::MedalOfEntry(int index) const {
    const int fasterGhosts = index > ownIndex ? index - 1 : index;
    return devMedal ? fasterGhosts : fasterGhosts + 1;
}

const TimeTrialBotScore& TimeTrialStanding::GhostOfEntry(int index) const {
    const auto regular =
        std::ranges::find(ghosts->RegularBotEntries, entries.at(index), &TimeTrialBotScore::cachedEntry);
    return regular == ghosts->RegularBotEntries.end() ? ghosts->HiddenBotEntry : *regular;
}
