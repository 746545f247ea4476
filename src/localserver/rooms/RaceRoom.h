#pragma once

#include "localserver/league/RaceRewards.h"
#include "localserver/rooms/ServerRoom.h"
#include "localserver/rooms/SplitTimes.h"
#include "localserver/rooms/WeaponReferee.h"
#include "weapons/drops/WeaponDraw.h"

/// One who has a place on the grid. It outlasts the member, since who leaves is still in the results.
struct Racer {
    MemberId id = 0;
    /// 0 for a bot.
    int playerId = 0;
    int trophies = 0;
    /// 0 until the finish.
    double totalTime = 0;
    /// What the member's data held at the start, left from the last race or made up.
    double timeBeforeStart = 0;
    /// From 0; the last for all who didn't finish.
    int place = 0;
    /// Once it is stored.
    std::optional<RaceReward> reward;
    SplitTimes splits;
};

/// A room in which races are run: it sets the start, draws the weapons, and writes the results. The clients drive, the
/// master also the bots, and each tells its own time.
class RaceRoom : public ServerRoom {
public:
    static constexpr double secondsForBotsToFinish = 3;

    RaceRoom(ServerWorld& world, std::string name);

    void Update() final;

protected:
    enum class Phase { Gathering, Loading, Racing, Finished };

    /// Calls `BeginRace` when it is time.
    virtual void UpdateGathering() = 0;
    /// The racers have their places, and nobody has been told yet.
    virtual void OnPlacesKnown() {}
    virtual void UpdateFinished() {}
    virtual bool MayMasterWrite(std::string_view key) const = 0;

    void OnRoomCommand(const RoomMember& sender, const Json& command) override;
    void OnRelay(const RoomMember& sender, const Message& message) override;
    void Dismiss(Connection& connection, std::string_view reason) const override { TurnAway(connection, reason); }

    /// Bots in front, then the people in a random order.
    void PublishSpawnOrder();
    /// For a league of these trophies, with a name and a kart that no other bot here has.
    Json NewBotUser(int trophies) const;
    void BeginRace();
    void Enter(Phase next);
    double SecondsInPhase() const;

    Phase phase = Phase::Gathering;
    std::vector<Racer> racers;
    /// The seconds that it takes a very good driver. Whoever claims to be faster is believed, but hurries nobody: the
    /// others' time to finish begins only then.
    double shortestRace = 0;

private:
    void NoteStandstill();
    double SecondsLate() const;
    void UpdateLoading();
    double FinishTimeOf(const Racer& racer, const RoomMember& member) const;
    void UpdateRacing();
    double EndForTheSlow() const;
    void JudgeBots();
    void EstimateBots();
    void Finish();
    void ChangeRoomData(const RoomMember& sender, const Json& wanted);
    void GiveWeapon(const RoomMember& sender, const Json& request);
    void PassOnCall(const RoomMember& sender, const Message& message);

    WeaponDraw weapons;
    WeaponReferee referee;
    double phaseBegan = 0;
    /// When the lights turn green.
    double startTime = 0;
    /// When the bots that are still on their way are no longer waited for.
    double endForBots = 0;
    double lastUpdate;
    /// For how long the server last stood still, and until when it may be reading what came meanwhile.
    double standstill = 0;
    double endOfBacklog = 0;
};
