#pragma once

#include "localserver/league/Match.h"
#include "localserver/rooms/RaceRoom.h"

/// The room of one match: only those whom the matchmaker named get in, bots take the other seats, and it races once.
class LeagueRoom : public RaceRoom {
public:
    /// Less than the 15 s after which a client stops waiting for the others.
    static constexpr double secondsToArrive = 10;
    /// In which the players see who has come, before the track loads.
    static constexpr double secondsOfLineUp = 1.5;

    LeagueRoom(ServerWorld& world, Match match);

    bool IsOver() const override;

private:
    std::optional<std::string_view> Admit(const JoinRequest& request) override;
    void OnLeft(const RoomMember& member) override;
    bool MayMasterWrite(std::string_view key) const override { return key == "startTimeSkip"; }
    void UpdateGathering() override;
    void OnPlacesKnown() override;

    void Settle(Racer& racer);

    const Match match;
    /// The ids of the players who have not come yet.
    std::vector<int> awaited;
    std::optional<double> fullSince;
};
