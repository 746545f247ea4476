#pragma once

#include "localserver/rooms/RaceRoom.h"

/// A room that a player has opened. Its master writes the settings; it races whenever all are ready, and then is a
/// lobby again. Nothing is won here.
class CustomRoom : public RaceRoom {
public:
    static constexpr double secondsResultsStand = 1;

    CustomRoom(ServerWorld& world, const JoinRequest& first);

    /// Its entry in the list of rooms.
    Json Listing() const;

private:
    std::optional<std::string_view> Admit(const JoinRequest& request) override;
    void OnRoomCommand(const RoomMember& sender, const Json& command) override;
    bool MayMasterWrite(std::string_view key) const override;
    void UpdateGathering() override;
    void UpdateFinished() override;

    void RemindMaster() const;
    int MaxPlayers() const;
    void ArrangeBots();
    void KeepBots(int count);

    /// Who was master when the bots were made.
    MemberId botsMasterId = 0;
};
