#pragma once

#include <memory>
#include <vector>

class Player;
class Room;

/// One line of a race's final standings.
struct RaceResult {
    /// The room's results: finishers by time, then those who didn't finish, then those without a time.
    static std::vector<RaceResult> Standings(const Room& room);

    bool HasFinished() const { return TotalTime > 0; }

    /// It may have left the room.
    std::shared_ptr<::Player> Player;
    /// Before the race's change.
    int OriginalSkillRating = 0;
    int DeltaSkillRating = 0;
    /// The server has said that this driver got no chest, as when all slots are taken.
    bool isChestWithheld = false;
    /// From 1.
    int Placement = 0;
    /// 0 for a driver who didn't finish, negative for one who was disconnected.
    float TotalTime = 0;
    std::vector<float> LapTimes;
};
