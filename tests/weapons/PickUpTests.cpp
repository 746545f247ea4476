#include "weapons/WeaponTest.h"

#include "backend/FindBy.h"
#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "engine/assets/Assets.h"
#include "engine/interface/Image.h"
#include "engine/interface/controls/Button.h"
#include "engine/render/Material.h"
#include "engine/render/Sprite.h"
#include "engine/time/Time.h"
#include "kart/physics/PartHelper.h"
#include "kart/physics/SurfaceData.h"
#include "net/game/GameHelper.h"
#include "presentation/karts/CarShadowController.h"
#include "presentation/karts/SimpleKartShadowController.h"
#include "progression/career/CareerDefs.h"
#include "progression/quests/QuestManager.h"
#include "race/ai/AIDef.h"
#include "race/ai/Autopilot.h"
#include "race/core/GameManager.h"
#include "race/core/SceneReferences.h"
#include "support/TestRace.h"
#include "support/ThumbDriver.h"
#include "weapons/core/WeaponDef.h"
#include "weapons/core/WeaponManager.h"
#include "weapons/pickups/ClockItemController.h"
#include "weapons/pickups/EventCollectableController.h"
#include "weapons/pickups/ExtraItemBoxesHelper.h"
#include "weapons/pickups/ItemBoxController.h"

#include <algorithm>

namespace {

class PickUps : public GameTest {
protected:
    void Load(GameType type) const {
        GameManager::careerLevel = level;
        TestRace::Load({.type = type, .trackID = "Test_Loop"});
    }

    template<class T>
    static std::size_t CountOf() {
        return Scenes::FindAll<T>().size();
    }

    static void DriveInto(const LapCheck& kart, const Component& pickUp) {
        kart.transform->SetPosition(pickUp.transform->Position() + Vec3::down);
        kart.Get<KartPhysicsController>()->InitInterpolation();
    }

    static void SetDate(int month, int day) { Time::SetUtcNow(DateTime::FromCalendar({2027, month, day})); }

    const Ref<CareerLevelDef> level = TestRace::ChooseCareerLevel();
};

TEST_F(PickUps, EachGameTypeKeepsItsOwn) {
    using enum GameType;
    const struct {
        GameType type;
        bool drawnBoxes, forcedBoxes, clocks, driftZones;
    } cases[] = {{SINGLE_PLAYER, true, false, false, false},
                 {TIME_TRIAL, false, true, false, false},
                 {CHALLENGE, false, false, true, false},
                 {DRIFT_CHALLENGE, false, false, false, true}};
    const auto isForced = [](const Ref<ItemBoxController>& box) { return !box->overrideItemID.empty(); };
    for (const auto& each : cases) {
        SCOPED_TRACE(static_cast<int>(each.type));
        Load(each.type);
        const std::vector boxes = Scenes::FindAll<ItemBoxController>();
        EXPECT_EQ(!std::ranges::all_of(boxes, isForced), each.drawnBoxes);
        EXPECT_EQ(std::ranges::any_of(boxes, isForced), each.forcedBoxes);
        EXPECT_EQ(CountOf<ClockItemController>() > 0, each.clocks);
        EXPECT_EQ(CountOf<DriftChallengeSurface>() > 0, each.driftZones);
        EXPECT_EQ(CountOf<EventCollectableController>() + CountOf<ExtraItemBoxesHelper>(), 0u);
    }
}

TEST_F(PickUps, ABoxServesOneKartAndIsBackWithinASecond) {
    Load(GameType::SINGLE_PLAYER);
    const Ref<ItemBoxController> box = Scenes::FindFirst<ItemBoxController>();
    const Vec3 home = box->transform->Position();
    const std::vector karts = TestRace::Karts();
    DriveInto(*karts[0], *box);
    DriveInto(*karts[1], *box);
    Frames(5);
    EXPECT_NE(karts[0]->Get<WeaponController>()->HasWeapon(), karts[1]->Get<WeaponController>()->HasWeapon());
    EXPECT_FALSE(box->object->ActiveSelf() || box->shadow->ActiveSelf());
    Frames(37);
    EXPECT_FALSE(box->object->ActiveSelf());
    ASSERT_TRUE(RunUntil([&] { return box->object->ActiveSelf(); }, 0.1));
    EXPECT_LT(Distance(box->transform->Position(), home), 0.001);
    EXPECT_NEAR(box->shadow->transform->Position().y, 0, 0.1);
}

TEST_F(PickUps, ATimeTrialsBoxGivesItsOwnWeaponOnce) {
    Load(GameType::TIME_TRIAL);
    const Ref<ItemBoxController> box = Scenes::FindFirst<ItemBoxController>();
    DriveInto(*TestRace::OwnKart(), *box);
    Frames(200);
    EXPECT_EQ(TestRace::OwnKart()->Get<WeaponController>()->CurrentWeaponID(), "BOOST");
    EXPECT_FALSE(box->object->ActiveSelf());
}

TEST_F(PickUps, ACareerLevelsTableAndBansDecideWhatIsDrawn) {
    level->itemDrops = {{{10, {{"EMP", 1'000'000}, {"HORN", 1000}, {"TNT", 1}}}}};
    level->bannedItems = {WeaponManager::Instance()->GetWeaponWithID("HORN")};
    level->opponents = {Assets::Load<AIDef>("RivalSkills/Ace")};
    Load(GameType::CAREER);
    TestRace::Start();
    const auto draw = [](int kart) {
        return WeaponManager::Instance()->GetRandomWeapon(*TestRace::Karts()[kart]->GetPlayer(), 0, 0)->weaponID;
    };
    EXPECT_EQ(draw(1), "HORN");
    EXPECT_EQ(draw(0), "EMP");
    EXPECT_EQ(draw(0), "TNT");
}

TEST_F(PickUps, ClocksAndDriftZonesEarnTimeInTheirChallenges) {
    level->startTime = 12;
    for (const GameType type : {GameType::CHALLENGE, GameType::DRIFT_CHALLENGE}) {
        Load(type);
        TestRace::Start();
        // A line through the bends need not lead over any.
        if (type == GameType::CHALLENGE)
            DriveInto(*TestRace::OwnKart(), *Scenes::FindFirst<ClockItemController>());
        ThumbDriver driver(TestRace::OwnKart()->object, 0.1f);
        for (int frame = 0; frame < 13 * 50; ++frame) {
            driver.Drive();
            Frames();
        }
        Input::ReleaseAll();
        EXPECT_EQ(TestRace::State(), RaceState::RACE) << static_cast<int>(type);
    }
}

TEST_F(PickUps, EventTokensShowForThoseWhoseQuestIsToCollectThem) {
    const auto tokensOn = [&](int month, int day, std::string quest) {
        const Ref<SceneObject> token = Assets::Load<SceneObject>("Tracks/Test_Loop/Layout")->Find("Winter1");
        token->InChildren<EventCollectableController>()->enabledGameTypes = {GameType::SINGLE_PLAYER};
        SetDate(month, day);
        User::Me()->QuestData.Quests = {{}, {}, {{.QuestId = quest, .TargetProgress = 5}}};
        Load(GameType::SINGLE_PLAYER);
        return CountOf<EventCollectableController>();
    };
    EXPECT_EQ(tokensOn(7, 10, "PARTY_COLLECT_X_EVENT_COLLECTABLES"), 0u);
    EXPECT_EQ(tokensOn(12, 24, "PARTY_X_WINS"), 0u);
    ASSERT_EQ(tokensOn(12, 24, "PARTY_COLLECT_X_EVENT_COLLECTABLES"), 1u);

    DriveInto(*TestRace::OwnKart(), *Scenes::FindFirst<EventCollectableController>());
    Frames(10);
    EXPECT_EQ(TestRace::OwnKart()->Get<KartEventCollectableController>()->GetCollectedCollectableAmount(), 1);
    const Autopilot autopilot;
    GameManager::gameMode = GameMode::PARTY;
    TestRace::Finish();
    EXPECT_GE(QuestManager::Instance()->GetProgress(User::Me()->QuestData.Quests[2][0]), 1);
}

TEST_F(PickUps, ExtraBoxesAreForTheRacesOfAPartyThatAsksForThem) {
    const std::tuple<const char*, const char*, bool> cases[] = {
        {"BOX_FRENZY", "BOX_FRENZY", true}, {"BOX_FRENZY", "Ranked", false}, {"ROCKET_RUSH", "ROCKET_RUSH", false}};
    for (const auto& [party, queue, shown] : cases) {
        Time::SetUtcNow(FindBy(Shared::sharedData().PartySettings.Parties, &Party::Id, party)->StartDate);
        StartRace(TestRace::Short());
        GameHelper::Instance()->GetRoom()->RoomData.Set("queue", queue);
        TestRace::AwaitGrid();
        EXPECT_EQ(CountOf<ExtraItemBoxesHelper>() > 0, shown) << queue;
    }
}

TEST_F(PickUps, WeaponsWearAnEventsLookOnlyWhileItRuns) {
    const Ref<WeaponDef> bomb = WeaponManager::Instance()->GetWeaponWithID("BOMB");
    const std::tuple<int, const char*, const char*> cases[] = {
        {7, "Ui/Weapons/Summer/Bomb.png", "Textures/Weapons/Summer.png"},
        {8, "Ui/Weapons/Bomb.png", "Textures/Weapons/Default.png"}};
    for (const auto& [month, icon, palette] : cases) {
        SetDate(month, 10);
        Load(GameType::SINGLE_PLAYER);
        EXPECT_EQ(bomb->weaponIcon, Assets::Load<Sprite>(icon));
        EXPECT_EQ(bomb->phase2Icon, bomb->defaultWeaponVisuals.phase2Icon);
        EXPECT_EQ(Assets::Load<Material>("Materials/Weapon")->Get<Ref<Texture>>("_MainTex"),
                  Assets::Load<Texture>(palette));
    }
}

TEST_F(PickUps, TheDevelopersPanelGivesAnyWeaponAndGreysThoseThatABoxWouldNot) {
    Load(GameType::TIME_TRIAL);
    TestRace::Start();
    const Ref<SceneObject> panel = SceneObject::Create(Assets::Load<SceneObject>("Weapons/DebugPanel"));
    Frames(10);
    EXPECT_EQ(panel->Find("COIN")->Get<Image>()->GetColor(), Color::white);
    EXPECT_NE(panel->Find("EMP")->Get<Image>()->GetColor(), Color::white);
    panel->Find("EMP")->Get<Button>()->clicked.Raise();
    EXPECT_EQ(TestRace::OwnKart()->Get<WeaponController>()->CurrentWeaponID(), "EMP");
}

class Shadows : public GameTest {};

TEST_F(Shadows, OnlyThePlayersIsProjectedAndALowSunTiltsItNoFurtherThanItsLimit) {
    TestRace::Load();
    SceneReferences::Instance()->light->transform->SetEuler({2, 0, 0});
    const Ref<LapCheck> own = TestRace::OwnKart(), rival = TestRace::Karts()[1];
    EXPECT_FALSE(own->InChildren<SimpleKartShadowController>() || rival->InChildren<CarShadowController>());
    ASSERT_TRUE(rival->InChildren<SimpleKartShadowController>());
    const Ref<CarShadowController> shadow = own->InChildren<CarShadowController>();
    shadow->OnStart();
    Frames();
    EXPECT_NEAR(Angle(shadow->transform->Forward(), Vec3::down), 30, 0.5);
}

class Zones : public WeaponTest {};

TEST_F(Zones, ATriggerArmsOnlyWhomItIsMeantFor) {
    const Ref<SceneObject> zone = CreateFromJson(R"({"layer": "triggers", "position": [0, 0, 50], "components": [
        {"type": "BoxCollider", "size": [20, 4, 2], "trigger": true},
        {"type": "WeaponObjectTrigger", "weaponToGive": "BOMB", "equipStatus": "UNARMED", "localPlayerOnly": true,
         "oneTime": true, "targetObjects": ["Sign"], "targetState": true}],
        "children": [{"name": "Sign", "active": false}]})");
    EXPECT_FALSE(Slot(Rival({5, 0, 50})).HasWeapon());
    Slot(own).ReceiveItem("MINE");
    Put(own, {0, 0, 50});
    EXPECT_FALSE(zone->ActiveSelf() || zone->Find("Sign")->ActiveSelf());

    Slot(own).ClearItem();
    zone->SetActive(true);
    Frames(2);
    EXPECT_EQ(Slot(own).CurrentWeaponID(), "BOMB");
    EXPECT_TRUE(zone->Find("Sign")->ActiveSelf());
}

class CoinReach : public KartTest {};

TEST_F(CoinReach, GrowsWithThePlayersPartOnly) {
    AddPlain();
    PartHelper::Instance()->CoinCollectRange = 2;
    const TestKart own = AddOwnKart({-4, 0, 0}), rival = AddRival({4, 0, 0});
    SceneObject::Create(Assets::Load<SceneObject>("Race/PickUps/Coin"), Vec3::zero, {});
    Frames(5);
    EXPECT_EQ(own.battery->GetCollectedCoinAmount(), 1);
    EXPECT_EQ(rival.battery->GetCollectedCoinAmount(), 0);
}

} // namespace
