#include "core/Menus.h"
#include "engine/describe/Description.h"
#include "engine/math/Math.h"
#include "engine/time/Time.h"
#include "kart/physics/KartCollisionManager.h"
#include "matchmaking/MatchmakingHelper.h"
#include "net/game/GameHelper.h"
#include "net/transport/SocketHelper.h"
#include "race/ai/SelfPlayingAI.h"
#include "race/core/LevelManager.h"
#include "race/results/ResultsController.h"
#include "race/ui/UIController.h"
#include "support/Display.h"
#include "support/OnlineRaceTest.h"
#include "support/TestRace.h"
#include "ui/menu/MenuStateController.h"
#include "ui/popups/PopupManager.h"
#include "weapons/core/DamageController.h"
#include "weapons/core/WeaponController.h"
#include "weapons/drops/WeaponIds.h"

using testing::AllOf, testing::Contains, testing::Value, testing::Each, testing::HasSubstr, testing::IsEmpty,
    testing::Not, testing::Property, testing::SizeIs;

namespace {

class OnlineRaces : public OnlineRaceTest {};

constexpr auto hasStarted = [] { return RaceController::Instance()->HasStarted(); };
constexpr auto hasEnded = [] { return TestRace::State() == RaceState::FINISHED; };
constexpr auto isInMenu = [] { return LevelManager::Instance()->IsMainMenu(); };

/// Names, times and karts, from the winner on.
constexpr auto standings = [] {
    std::string text;
    for (const RaceResult& result : ResultsController::SortedResults)
        text += fmt::format("{} {:.2f} {}\n", result.Player->Username(), result.TotalTime,
                            result.Player->User->UserData.Text());
    return text;
};

std::shared_ptr<Room> GetRoom() {
    return GameHelper::Instance()->GetRoom();
}

TEST_F(OnlineRaces, APlayerAloneRacesFiveBotsAndComesHomeWithTrophies) {
    GoOnline(Players::One);
    const int before = User::Me()->SkillRating;
    EnterPeacefulRace();
    EXPECT_EQ(GetRoom()->BotCount(), 5);
    Await(hasStarted);
    // The server's clock is young, and nobody has finished.
    EXPECT_LT(RaceController::Instance()->RaceTimeLeft(), 0);
    Await(hasEnded, 90);

    ASSERT_THAT(ResultsController::SortedResults, AllOf(SizeIs(6), Each(Property(&RaceResult::HasFinished, true))));
    const auto own =
        std::ranges::find(ResultsController::SortedResults, GameHelper::Instance()->GetPlayer(), &RaceResult::Player);
    const int won = own->DeltaSkillRating;
    EXPECT_GT(won, 0);
    const size_t chestsPromised = own->Placement <= 3 && !own->isChestWithheld;

    UIController::Instance()->OnContinueButton();
    Await([] { return LevelManager::Instance()->IsResults() && Backend::HasLoggedIn(); });
    Scenes::FindFirst<ResultsController>()->OnContinueButton();
    Await(isInMenu);
    EXPECT_EQ(User::Me()->SkillRating, before + won);
    EXPECT_THAT(User::Me()->Chests, SizeIs(chestsPromised));
    EXPECT_THAT(SocketHelper::Instance()->AllConnections(), IsEmpty());
    EXPECT_THAT(log, Not(HasSubstr(User::Me()->UserGuid)));
}

TEST_F(OnlineRaces, AreLeftWhenTheServerFallsSilentBeforeTheirStart) {
    GoOnline(Players::One);
    EnterPeacefulRace();
    // As if its moment had never been told.
    Await([] { return GetRoom()->DataNumber("startTime", 0) > 0; });
    GetRoom()->RoomData.Set("startTime", 0);
    Await(isInMenu, 60);
    Step();
    EXPECT_THAT(TakeErrors(), Contains(HasSubstr("The connection was lost.")));
}

TEST_F(OnlineRaces, AreLeftForGoodByWhomNoResultsReach) {
    GoOnline(Players::One);
    const int trophies = User::Me()->SkillRating;
    EnterPeacefulRace();
    // The server waits a little longer for the bots.
    RaceController::Instance()->waitingForResultsTimeout = 0;
    Await(isInMenu, 90);
    ASSERT_THAT(ResultsController::SortedResults, IsEmpty());
    // Or the next search would never end.
    EXPECT_FALSE(GameHelper::Instance()->IsConnected());
    Await([&] { return User::Me()->SkillRating > trophies; });
}

TEST_F(OnlineRaces, AreNotLeftByWhomTheResultsReachAtTheLastMoment) {
    GoOnline(Players::One);
    EnterPeacefulRace();
    RaceController::Instance()->waitingForResultsTimeout = 2.5f;
    Await([] { return PopupManager::Instance()->IsPopupActive(); }, 90);
    Await(hasEnded);
    Await([] { return !PopupManager::Instance()->IsPopupActive(); });
    Step(50);
    EXPECT_TRUE(LevelManager::Instance()->IsLevel());
}

TEST_F(OnlineRaces, AreNotLeftByWhoMinimisesTheWindowWhileTheTrackLoads) {
    GoOnline(Players::One);
    MatchmakingHelper::Instance()->SetQueue(std::string(MatchmakingHelper::rankedQueue));
    MenuStateController::OpenMenu(Menus::matchmaking);
    Await([] { return LevelManager::Instance()->IsLoading(); });
    Scenes::TellAll(Callback::Pause, "OnPause", [](Component& each) { each.OnPause(true); });
    Await([] { return RaceController::Instance() && hasStarted(); });
}

TEST_F(OnlineRaces, DevelopersHitOthersWithWeaponsThatNoBoxHasGiven) {
    StopServer();
    serverHelpsDevelopers = true;
    StartServer();
    GoOnline(Players::Two);
    EnterPeacefulRace();
    AwaitOnEachDevice(hasStarted);
    WeaponController& slot = *TestRace::OwnKart()->Get<WeaponController>();
    slot.ReceiveItem(WeaponIds::horn);
    slot.TryUseWeapon();
    const auto isHit = [] { return TestRace::OwnKart()->Get<DamageController>()->IsTakingDamage(); };
    Await([&] { return other.Run(isHit).AsBool(); }, 1);
}

TEST_F(OnlineRaces, TwoPlayersStartTogetherAndAgreeOnTheResults) {
    GoOnline(Players::Two, 0.1);
    EnterPeacefulRace();
    EXPECT_EQ(GetRoom()->BotCount(), 4);

    Await([&] { return hasStarted() || other.Run(hasStarted).AsBool(); });
    AwaitOnEachDevice(hasStarted, 0.03);
    AwaitOnEachDevice(hasEnded, 90);
    EXPECT_EQ(standings(), other.Run(standings).AsText());
    EXPECT_THAT(ResultsController::SortedResults, AllOf(SizeIs(6), Each(Property(&RaceResult::HasFinished, true))));
}

TEST_F(OnlineRaces, TheOthersKartIsDrawnWhereItIsThoughItsStatesAreLate) {
    GoOnline(Players::Two, 0.1);
    EnterPeacefulRace();
    // No state tells of the push of a bump.
    OnEachDevice([] { KartCollisionManager::useCollision = false; });
    const Ref<Transform> shown = GetRoom()->Master()->Kart()->transform;
    const auto truePosition = [&] {
        return Read<Vec3>(other.Run([] { return Write(TestRace::OwnKart()->transform->Position()); }));
    };
    AwaitOnEachDevice(hasStarted);

    // Steady: while a state was on its way, the kart hardly turned or changed its speed.
    constexpr std::size_t framesOnTheWay = 20;
    std::vector<Vec3> velocities;
    int steadyFrames = 0;
    float worst = 0;
    while (other.Run([] { return TestRace::State() == RaceState::RACE; }).AsBool()) {
        const Vec3 shownBefore = shown->Position(), before = truePosition();
        Step();
        const Vec3 position = truePosition();
        const Vec3 velocity = velocities.emplace_back((position - before) / Time::Delta());
        const auto isAlike = [&](Vec3 earlier) { return Distance(earlier, velocity) < 4; };
        const auto lately = velocities | std::views::reverse | std::views::take(framesOnTheWay);
        if (Length(velocity) < 25 || !std::ranges::all_of(lately, isAlike))
            continue;
        ++steadyFrames;
        worst = std::max(worst, Distance(shown->Position(), position));
        EXPECT_GT(Dot(shown->Position() - shownBefore, velocity), 0) << "at frame " << velocities.size();
    }
    EXPECT_GT(steadyFrames, 50);
    EXPECT_LT(worst, 1.5f);
}

TEST_F(OnlineRaces, GoOnWithTheirBotsWhenTheMasterDies) {
    GoOnline(Players::Two);
    EnterPeacefulRace();
    ASSERT_FALSE(GameHelper::Instance()->GetPlayer()->IsMaster());
    OnEachDevice([] { RaceController::Instance()->LapCount = 2; });
    Await(hasStarted);
    const auto areAllInLapTwo = [] { return std::ranges::all_of(TestRace::Karts(), &LapCheck::IsFinalLap); };
    Await(areAllInLapTwo, 90);
    other.Kill();
    Await([] { return GameHelper::Instance()->GetPlayer()->IsMaster(); }, 1);
    EXPECT_TRUE(areAllInLapTwo());

    Await(hasEnded, 90);
    for (const Ref<LapCheck>& kart : TestRace::Karts())
        EXPECT_GT(kart->GetRaceProgress(), 1.5f) << kart->object->name;
    ASSERT_THAT(ResultsController::SortedResults, SizeIs(6));
    EXPECT_TRUE(ResultsController::SortedResults.back().Player->IsOtherPlayer());
    EXPECT_EQ(TestRace::Karts().size(), 5u);
}

TEST_F(OnlineRaces, EndInTheMenuWithANoticeWhenTheServerDies) {
    GoOnline(Players::Two);
    EnterPeacefulRace();
    Await(hasStarted);
    StopServer();
    AwaitOnEachDevice(isInMenu, 3);
    AwaitOnEachDevice([] { return Value(Display::Words(), Contains(HasSubstr("The connection was lost."))); }, 3);
    // The menu finds the backend gone as well.
    TakeErrors();
    other.TakeErrors();
}

TEST_F(OnlineRaces, FollowOneAnotherWhenTheGamePlaysItself) {
    GoOnline(Players::One);
    const Ref<SelfPlayingAI> soak = Make<SelfPlayingAI>();
    Await([&] { return soak->raceStarts == 1; });
    RaceController::Instance()->LapCount = 1;
    Await([&] { return soak->raceStarts == 2; }, 120);
    EXPECT_EQ(soak->mmTimelimitReached, 0);
    EXPECT_THAT(TakeErrors(), Contains("Open matchmaking menu").Times(2));
}

} // namespace
