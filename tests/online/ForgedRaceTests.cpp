#include "engine/documents/Codes.h"
#include "net/game/GameHelper.h"
#include "race/core/CheckpointManager.h"
#include "race/core/LevelManager.h"
#include "race/results/ResultsController.h"
#include "race/ui/UIController.h"
#include "support/OnlineRaceTest.h"
#include "support/TestRace.h"
#include "weapons/core/BaseSpawnable.h"
#include "weapons/core/WeaponCalls.h"
#include "weapons/core/WeaponDef.h"
#include "weapons/core/WeaponManager.h"

namespace {

/// What a changed game tells, besides driving as any other. It is the room's master.
namespace Forger {

void Tell(std::uint32_t member, std::vector<JsonMember> changes) {
    Json delta = Json::Object();
    for (auto& [key, value] : changes)
        delta.Set(key, Json::List({std::move(value)}));
    GameHelper::Instance()->Send(Message::Command(Json::Object({{"ID", member}, {"ClientData", std::move(delta)}})));
}

/// That its own kart and the bots have passed the rest of the checkpoints and finished.
constexpr auto finish = [](const Json& seconds) {
    const int checkpoints = static_cast<int>(CheckpointManager::Instance()->checkpoints.size());
    for (const std::shared_ptr<Player>& member : GameHelper::Instance()->GetCurrentRoomPlayers()) {
        if (!member->IsLocal())
            continue;
        int laps = member->DataInt("LapsCompleted", 0), target = member->DataInt("TargetCheckPoint", 1);
        while (laps < RaceController::Instance()->LapCount) {
            target = (target + 1) % checkpoints;
            laps += target == 1;
            Tell(member->ID, {{"LapsCompleted", laps}, {"TargetCheckPoint", target}});
        }
        Tell(member->ID, {{"TotalTime", seconds.AsDouble()}});
    }
};

void Hit(std::uint32_t shooter, const Player& victim, std::int64_t item, std::string weapon) {
    WeaponCalls::Send(WeaponCalls::damage, {shooter, PackedList{victim.ID}, item, 0.0f, 0.0f, 0.0f, std::move(weapon)});
}

/// A rocket that flies on the others' devices only.
void Fire(std::uint32_t shooter, const Player& victim, std::uint16_t use) {
    const std::int64_t item = BaseSpawnable::GetItemId(shooter, use);
    const WeaponState state{use,
                            WeaponManager::Instance()->GetWeaponWithID("ROCKET")->ID,
                            victim.Kart()->transform->Position(),
                            {},
                            GameHelper::Instance()->ServerTimeTcp()};
    WeaponCalls::Send(WeaponCalls::remoteSpawn, {shooter, item, std::string("ROCKET"), Codes::ToBase64(state.Write())});
    WeaponCalls::Send(WeaponCalls::setTarget, {item, victim.ID, 0.0});
}

/// With weapons that nobody has, a bump and a hazard.
constexpr auto attack = [] {
    static std::uint16_t use = 1000;
    const std::vector<std::shared_ptr<Player>>& members = GameHelper::Instance()->GetCurrentRoomPlayers();
    const Player& victim = **std::ranges::find_if(members, &Player::IsOtherPlayer);
    for (const std::shared_ptr<Player>& shooter : members) {
        if (!shooter->IsLocal())
            continue;
        Hit(shooter->ID, victim, 0, "BOOST");
        Hit(shooter->ID, victim, -1, "MINECART");
        Hit(shooter->ID, victim, BaseSpawnable::GetItemId(shooter->ID, ++use), "EMP");
        Fire(shooter->ID, victim, ++use);
    }
};

} // namespace Forger

/// Whole races of the league, beside one other player.
class ForgedRaces : public OnlineRaceTest {
protected:
    struct Outcome {
        float seconds = 0;
        int place = 0;
    };

    void SetUp() override {
        ChangeGameData([](Json& data) {
            data.Set("Levels", Json::ParseOrThrow(R"([{"LevelName": "City_Speedway", "MinRank": 0}])"));
        });
        GoOnline(Players::Two, 0.05);
    }

    /// With `forgedTime` the other player attacks from the start, and at that time everybody but this one has finished.
    Outcome Race(double forgedTime = 0) {
        EnterPeacefulRace();
        OnEachDevice([] { RaceController::Instance()->LapCount = 3; });
        AwaitOnEachDevice([] { return RaceController::Instance()->HasStarted(); });
        const int finishFrame = static_cast<int>(forgedTime / Time::FixedStep());
        for (int frame = 1; TestRace::State() != RaceState::FINISHED; ++frame) {
            if (forgedTime > 0 && frame % 25 == 0 && TestRace::State() == RaceState::RACE)
                other.Run(Forger::attack);
            if (frame == finishFrame)
                other.Run(Forger::finish, forgedTime);
            Step();
        }
        const RaceResult own = *std::ranges::find(ResultsController::SortedResults, GameHelper::Instance()->GetPlayer(),
                                                  &RaceResult::Player);
        GoHome();
        return {own.TotalTime, own.Placement};
    }

    void GoHome() {
        OnEachDevice([] { UIController::Instance()->OnContinueButton(); });
        AwaitOnEachDevice([] { return LevelManager::Instance()->IsResults() && Backend::HasLoggedIn(); });
        OnEachDevice([] { Scenes::FindFirst<ResultsController>()->OnContinueButton(); });
        AwaitOnEachDevice([] { return LevelManager::Instance()->IsMainMenu(); });
    }
};

TEST_F(ForgedRaces, LeaveAnHonestDriverTheLapsAndTakeOnePlace) {
    const Outcome honest = Race();
    EXPECT_LE(honest.place, 2);
    for (const double forgedTime : {1.0, 80.0}) {
        const Outcome beside = Race(forgedTime);
        EXPECT_LT(beside.seconds, 1.08f * honest.seconds) << forgedTime;
        EXPECT_LE(beside.place, honest.place + 1) << forgedTime;
    }
}

} // namespace
