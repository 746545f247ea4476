#include "race/results/RaceResult.h"

#include "backend/player/User.h"
#include "engine/base/Log.h"
#include "engine/math/Scalars.h"
#include "net/game/PeerData.h"
#include "net/room/Player.h"
#include "net/room/Room.h"
#include "net/room/RoomKeys.h"

#include <algorithm>

namespace {

double SortTime(const Json& entry) {
    return Player::SortedTime(NumberOr(entry, RoomKeys::totalTime, -1));
}

std::shared_ptr<Player> MemberOf(const Json& entry, const Room& room) {
    const double id = NumberOr(entry, "ClientID", -1);
    const bool isId = id >= 0 && id <= std::numeric_limits<std::uint32_t>::max();
    return isId ? room.GetPlayer(static_cast<std::uint32_t>(id)) : nullptr;
}

std::vector<float> LapTimesOf(const Player& player) {
    std::vector<float> times;
    if (const Json& laps = player.ClientData["LapTimes"]; laps.IsList())
        for (const Json& lap : laps.Items())
            if (lap.IsNumber())
                times.push_back(lap.As<float>());
    return times;
}

} // namespace

std::vector<RaceResult> RaceResult::Standings(const Room& room) {
    std::vector<Json> entries = room.Results().Items();
    std::ranges::stable_sort(entries, {}, SortTime);

    std::vector<RaceResult> standings;
    int nextPlacement = 1;
    for (const Json& entry : entries) {
        const std::shared_ptr<::Player> member = MemberOf(entry, room);
        if (!member) {
            Log::Info("Player not found for results: " + entry["ClientID"].Text());
            continue;
        }
        RaceResult& result = standings.emplace_back();
        result.Player = member;
        result.OriginalSkillRating = member->User->SkillRating;
        result.DeltaSkillRating = IntOr(entry, "DeltaSkillRating", 0);
        result.isChestWithheld = entry["HasChest"] == Json(false);
        result.TotalTime = static_cast<float>(NumberOr(entry, RoomKeys::totalTime, 0));
        result.LapTimes = LapTimesOf(*member);
        if (entry["Placement"].IsNumber())
            result.Placement = IntOr(entry, "Placement", 0);
        else
            result.Placement = result.HasFinished() ? nextPlacement++ : static_cast<int>(entries.size());
    }
    return standings;
}
