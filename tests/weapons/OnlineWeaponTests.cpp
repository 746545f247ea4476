#include "engine/scene/Scenes.h"
#include "kart/physics/KartInputController.h"
#include "kart/physics/KartPhysicsController.h"
#include "kart/physics/KartPhysicsSettings.h"
#include "kart/track/SplineSampler.h"
#include "localserver/rooms/WeaponReferee.h"
#include "net/game/GameHelper.h"
#include "race/ai/KartAIController.h"
#include "race/core/LevelManager.h"
#include "race/ui/UIController.h"
#include "support/OnlineRaceTest.h"
#include "support/TestRace.h"
#include "weapons/core/BaseSpawnable.h"
#include "weapons/core/DamageController.h"
#include "weapons/core/Racers.h"
#include "weapons/core/WeaponController.h"
#include "weapons/core/WeaponDef.h"
#include "weapons/core/WeaponManager.h"
#include "weapons/drops/WeaponIds.h"
#include "weapons/pickups/ItemBoxController.h"

#include <algorithm>

using testing::AllOf, testing::Contains, testing::HasSubstr;

namespace {

/// What this process has seen, as "weapon>member ".
std::string hitsSeen;

/// Empty unless this device drives it.
Ref<SceneObject> DrivenHere(const Json& memberID) {
    const std::shared_ptr<Player> member = GameHelper::Instance()->GetRoom()->GetPlayer(memberID.As<std::uint32_t>());
    return member->IsLocal() ? member->Kart() : nullptr;
}

constexpr auto takeHits = [] { return std::exchange(hitsSeen, {}); };
constexpr auto countItems = [] { return Scenes::FindAll<BaseSpawnable>().size(); };
constexpr auto ownID = [] { return GameHelper::Instance()->GetPlayer()->ID; };

/// Two players and four bots, who all stand still after the start, a twentieth of a second from the server.
class OnlineWeapons : public OnlineRaceTest {
protected:
    void SetUp() override {
        ChangeGameData([](Json& data) { data.Find("Weapons")->Set("itemDrops", WeaponsByPosition()); });
        GoOnline(Players::Two, 0.05);
        EnterLeagueRace();
        AwaitOnEachDevice([] { return RaceController::Instance()->HasStarted(); });
        OnEachDevice([] {
            for (const Ref<LapCheck>& kart : TestRace::Karts()) {
                kart->Get<KartAIController>()->ActivateAI(false);
                kart->Get<KartInputController>()->SetEnabled(false);
                kart->Get<KartPhysicsSettings>()->AccelerationInput = 0;
                kart->Get<KartPhysicsSettings>()->SteerInput = 0;
            }
            DamageController::OnTakeDamage.Add(RaceController::Instance(),
                                               [](std::uint32_t, std::uint32_t target, std::string weapon) {
                                                   hitsSeen += fmt::format("{}>{} ", weapon, target);
                                               });
        });
        me = ownID();
        master = other.Run(ownID).As<std::uint32_t>();
        bot = (*std::ranges::find(Racers::Members(), true, &Player::IsBot))->ID;
        Step(100);
    }

    /// The server gives the catalogue's first weapon to who asks as the leader, its second to the next, and so on.
    static Json WeaponsByPosition() {
        DropTable table;
        for (const std::string_view weapon : WeaponIds::all)
            table.push_back({{.length = 1000, .possibleItems = {{std::string(weapon), 1}}}});
        return GetJsonDef(table)["itemDrops"];
    }

    template<class Work>
    void OnBoth(Work work, const Json& argument) {
        other.Run(work, argument);
        work(argument);
    }

    /// In the middle of the road, so many metres past the line.
    void Put(std::uint32_t member, float metres) {
        const auto put = [](const Json& order) {
            if (const Ref<SceneObject> kart = DrivenHere(order["member"])) {
                const LapCheck& laps = *kart->Get<LapCheck>();
                const MySplineResult place = laps.splineSampler->Evaluate(order.Get<float>("at") / laps.splineLength);
                kart->transform->SetPose(place.GetPosition() + Vec3::up * 0.05f, place.GetRotation());
                kart->Get<KartPhysicsController>()->velocity = {};
                kart->Get<KartPhysicsController>()->InitInterpolation();
            }
        };
        OnBoth(put, Json::Object({{"member", member}, {"at", metres}}));
    }

    void Press(std::uint32_t member) {
        const auto press = [](const Json& presser) {
            if (const Ref<SceneObject> kart = DrivenHere(presser))
                kart->Get<WeaponController>()->TryUseWeapon();
        };
        OnBoth(press, member);
    }

    /// It replaces what the slot holds.
    void Press(std::uint32_t member, std::string_view weapon) {
        const auto ask = [](const Json& order) {
            if (const Ref<SceneObject> kart = DrivenHere(order["member"])) {
                kart->Get<WeaponController>()->ClearItem();
                WeaponManager::Instance()->RequestWeapon(order.Get<int>("position"), 0,
                                                         order.Get<std::uint32_t>("member"));
            }
        };
        const auto position = std::ranges::find(WeaponIds::all, weapon) - WeaponIds::all.begin();
        OnBoth(ask, Json::Object({{"member", member}, {"position", position}}));
        Step(10);
        Press(member);
    }

    void UseEachWeapon(std::uint32_t shooter, std::uint32_t victim);

    std::uint32_t me = 0, master = 0, bot = 0;
};

void OnlineWeapons::UseEachWeapon(std::uint32_t shooter, std::uint32_t victim) {
    enum Then { Waits, PressesAgain, ShooterDrivesIn, VictimDrivesIn };
    constexpr float shooterAt = 30;
    const struct {
        std::string_view weapon, hitsAs;
        float victimAhead;
        Then then = Waits;
    } cases[] = {{"ROCKET", "ROCKET", 50},
                 {"ROCKETX3", "ROCKET", 50},
                 {"BIG_ROCKET", "BIG_ROCKET", 50},
                 {"BOMB", "BOMB", 46, PressesAgain},
                 {"TNT", "TNT", 6, PressesAgain},
                 {"MINE", "MINE", 20, VictimDrivesIn},
                 {"MINEX3", "MINEX3", 20, VictimDrivesIn},
                 {"HORN", "HORN", 6},
                 {"OVERCHARGE", "OVERCHARGE", 20, ShooterDrivesIn},
                 {"COIN", "", 6},
                 {"BOOST", "", 6},
                 {"BOOSTX3", "", 6},
                 {"EXP_BOOST", "", 6},
                 {"EMP", "EMP", 50}};
    for (const auto& each : cases) {
        SCOPED_TRACE(each.weapon);
        Put(victim, shooterAt + each.victimAhead);
        Step(50);
        Put(shooter, shooterAt);
        Step(50);
        takeHits();
        other.Run(takeHits);

        Press(shooter, each.weapon);
        Step(30);
        if (each.then == PressesAgain) {
            Press(shooter);
        } else if (each.then == ShooterDrivesIn) {
            Put(shooter, shooterAt + each.victimAhead - 1);
        } else if (each.then == VictimDrivesIn) {
            Put(shooter, shooterAt - 20);
            Step(30);
            Put(victim, shooterAt);
        }
        Step(30);
        AwaitOnEachDevice([] { return countItems() == 0; }, 10);
        Step(20);

        const std::string seen = takeHits();
        const std::string one = each.hitsAs.empty() ? "" : fmt::format("{}>{} ", each.hitsAs, victim);
        EXPECT_EQ(other.Run(takeHits).AsText(), seen);
        if (each.weapon == "EMP")
            EXPECT_THAT(seen, AllOf(HasSubstr(one), Contains('>').Times(5)));
        else
            EXPECT_EQ(seen, one);
    }
}

TEST_F(OnlineWeapons, BothDevicesSeeEachOfAPlayersWeaponsHitOnce) {
    UseEachWeapon(me, master);
}

TEST_F(OnlineWeapons, BothDevicesSeeEachOfABotsWeaponsHitOnce) {
    UseEachWeapon(bot, me);
}

TEST_F(OnlineWeapons, TheServerFillsTheSlotOfWhoeverTakesABox) {
    const LapCheck& laps = *TestRace::OwnKart();
    const Vec3 box = Scenes::FindFirst<ItemBoxController>()->transform->Position();
    const float boxesAt = laps.splineSampler->Project(box).GetPercent() * laps.splineLength;
    const auto isArmed = [](const Json& member) {
        return Racers::KartOf(member.As<std::uint32_t>())->Get<WeaponController>()->HasWeapon();
    };
    Put(me, boxesAt);
    Await([&] { return isArmed(me); }, 0.5);
    Put(me, boxesAt + 20);
    Step(80);
    Put(bot, boxesAt);
    Await([&] { return other.Run(isArmed, bot).AsBool(); }, 0.5);
    EXPECT_FALSE(isArmed(bot) || other.Run(isArmed, me).AsBool());
}

TEST_F(OnlineWeapons, TheServerLetsEachBeUsedAsOftenAsItCanBe) {
    for (const Ref<WeaponDef>& weapon : WeaponManager::Instance()->weapons)
        EXPECT_EQ(WeaponReferee::UsesOf(weapon->weaponID), weapon->totalUses) << weapon->weaponID;
}

TEST_F(OnlineWeapons, ABotGoesOnFiringUnderItsNewMaster) {
    Put(bot, 280);
    Step(100);
    Press(bot, "MINE");
    Await([] { return countItems() == 1; }, 0.5);
    other.Kill();
    Await([] { return GameHelper::Instance()->GetPlayer()->IsMaster(); }, 1);
    const Ref<WeaponController> slot = Racers::KartOf(bot)->Get<WeaponController>();
    slot->ReceiveItem("MINE");
    slot->TryUseWeapon();
    EXPECT_EQ(slot->GetSpawnedItem()->ItemId(), BaseSpawnable::GetItemId(bot, 2));
}

TEST_F(OnlineWeapons, ARocketWhoseOwnerLeavesFliesOn) {
    Put(master, 30);
    Put(bot, 280);
    Step(100);
    takeHits();
    Press(master, "ROCKET");
    Await([] { return countItems() == 1; }, 0.5);
    other.Kill();
    Await([] { return hitsSeen.contains("ROCKET"); }, 10);
}

/// Nobody is held back or told what to do; the fixture fails on any error in either log.
class OnlineBrawl : public OnlineRaceTest, public testing::WithParamInterface<double> {};

TEST_P(OnlineBrawl, IsFoughtToThePodiumWithoutAnError) {
    GoOnline(Players::Two, GetParam());
    ChangeGameData([](Json& data) {
        data.Find("Weapons")->Set("itemDrops",
                                  GetJsonDef(WeaponManager::Instance()->weaponsModes.back().itemList)["itemDrops"]);
    });
    EnterLeagueRace();
    OnEachDevice([] { RaceController::Instance()->LapCount = 3; });
    int hits = 0;
    DamageController::OnTakeDamage.Add(this, [&](std::uint32_t, std::uint32_t, std::string) { ++hits; });
    AwaitOnEachDevice([] { return TestRace::State() == RaceState::FINISHED; }, 240);
    // One is on the podium while the other's bots still drive and shoot.
    UIController::Instance()->OnContinueButton();
    Await([] { return LevelManager::Instance()->IsResults(); });
    Step(1000);
    EXPECT_GT(hits, 0);
}

INSTANTIATE_TEST_SUITE_P(SecondsToTheServer, OnlineBrawl, testing::Values(0.02, 0.15));

} // namespace
