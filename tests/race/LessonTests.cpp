/*
 * Plays the four races of the first cup as a beginner would and checks that hints, slow motion and
 * panels come, go and stay away at the right moments. Load starts a career level and calls
 * TakeTheWheel, which builds the driver that DriveUntil needs and logs boosts; the constructor
 * sees to the log of opened panels. Tests then alternate between driving to a condition, reading
 * the screen and answering by key or touch. A test that loads several races and counts panels has
 * to clear that log itself.
 */
#include "engine/device/Screen.h"
#include "engine/documents/Texts.h"
#include "engine/input/InputFeed.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/text/Text.h"
#include "engine/physics/Body.h"
#include "engine/scene/Scenes.h"
#include "kart/physics/DriftController.h"
#include "kart/physics/KartBoostController.h"
#include "kart/physics/KartResetController.h"
#include "race/results/ResultsController.h"
#include "race/tutorials/Lessons.h"
#include "race/tutorials/SlowMotionArea.h"
#include "race/tutorials/TutorialHelper.h"
#include "race/ui/StartBoostController.h"
#include "race/ui/UIController.h"
#include "support/Display.h"
#include "support/Finger.h"
#include "support/GameTest.h"
#include "support/Pad.h"
#include "support/ScreenLook.h"
#include "support/SloppyDriver.h"
#include "support/TestRace.h"
#include "ui/keys/InputHint.h"
#include "weapons/core/WeaponController.h"
#include "weapons/pickups/CoinController.h"
#include "weapons/pickups/ItemBoxController.h"

#include <set>

namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::Gt;

// Load adds a race number from 0 to 3 to this, which gives levels 32 to 35.
constexpr int firstLevelID = 32;

/// The races of the first cup, driven by somebody who has never done it.
class Lessons : public GameTest {
protected:
    Lessons() : GameTest(ScreenLook::Options()) {
        ScreenLook::Shrink();
        TutorialHelper::OnGameTutorialOpened.Add(this, [this](std::string id) { panels.push_back(id); });
    }

    void Load(int race) {
        ASSERT_TRUE(StartCareerLevel(firstLevelID + race));
        TakeTheWheel();
    }

    // Needed after a restart as well as after a load: the kart is a new one, so the driver and the
    // boost handler of the old one are of no use.
    void TakeTheWheel() {
        TestRace::AwaitGrid();
        hand = Hand::Named(usesKeys ? "keys" : "finger");
        driver.emplace(TestRace::OwnKart()->object, reactionSeconds, hand);
        TestRace::OwnKart()->Get<KartBoostController>()->OnBoostStart.Add(
            this, [this](BoostType type) { boosts.push_back(type); });
        if (usesKeys) {
            Display::Press(Key::Enter);
        } else {
            Input::BeginFinger(0, Screen::Size() / 2);
            Finger().Hold(1).Lift();
        }
    }

    static bool HasFinished() { return TestRace::State() == RaceState::FINISHED; }
    static bool Tells(std::string_view key) { return Display::Shows(Texts::Of(key)); }
    static bool AwaitWords(std::string_view key, double seconds = 10) {
        return RunUntil([key] { return Tells(key); }, seconds);
    }
    static bool AwaitFullSpeed() {
        return RunUntil([] { return Time::scale == 1; });
    }
    static bool IsDark() { return Display::Piece("Vignette")->ActiveSelf(); }

    /// It lets go in the end.
    bool DriveUntil(const Function<bool()>& condition, double seconds = 120) {
        // The comma drives first and then asks, so the condition is judged after the driver has
        // had its turn. False means that the time ran out, which tests use to show that something
        // does not happen.
        const bool hasCome = RunUntil([&] { return driver->Drive(), condition(); }, seconds);
        hand->Steer(0);
        return hasCome;
    }

    static void Look(const std::string& view) {
        ScreenLook::Check(*UIController::Instance()->object, "Lesson" + view);
        ScreenLook::Shrink();
    }

    static void ReadPanel(const std::string& view) {
        ASSERT_TRUE(AwaitWords("BUTTON_GOT_IT"));
        const double stoppedAt = Time::Now();
        Frames(70);
        // Game time must not have moved during those 70 frames: an open panel stops the race.
        EXPECT_EQ(Time::Now(), stoppedAt);
        ScreenLook::Check(*Display::Piece("Panel"), "Lesson" + view);
        ScreenLook::Shrink();
        Display::Press(Key::Enter);
        ASSERT_TRUE(RunUntil([] { return !Display::Piece("Panel")->ActiveSelf(); }, 1));
    }

    /// Each is obeyed for a moment, until so much of a lap is done.
    static void FollowTheArrows(float progress) {
        const float goal = TestRace::OwnKart()->GetRaceProgress() + progress;
        // At most 600 looks of 15 frames, so a kart that the arrows mislead ends in a failure and
        // not in an endless loop.
        for (int look = 0; look < 600 && TestRace::OwnKart()->GetRaceProgress() < goal; ++look) {
            Input::FeedKey(Key::Left, Display::Piece("TurnLeft")->ActiveSelf());
            Input::FeedKey(Key::Right, Display::Piece("TurnRight")->ActiveSelf());
            Frames(15);
        }
        EXPECT_GE(TestRace::OwnKart()->GetRaceProgress(), goal);
        Input::FeedKey(Key::Left, false);
        Input::FeedKey(Key::Right, false);
    }

    /// In each frame: presses what the start or an open panel waits for.
    static void Obey() {
        // Down in even frames and up in odd ones, so that new presses keep coming for as long as
        // they are needed.
        Input::FeedKey(Key::Space, !RaceController::Instance()->HasStarted() && Time::Frame() % 2 == 0);
        // A time scale of 0 is taken as the sign of an open panel.
        Input::FeedKey(Key::Enter, Time::scale == 0 && Time::Frame() % 2 == 0);
    }
    bool ObeyUntil(const Function<bool()>& condition) {
        return DriveUntil([&] { return Obey(), condition(); });
    }

    void DriveToTheFirstWeapon() {
        ReadPanel("Controls");
        ASSERT_TRUE(DriveUntil([] { return TestRace::OwnKart()->GetRaceProgress() > 0.9f; }));
        EXPECT_FALSE(Scenes::FindFirst<ItemBoxController>() || Scenes::FindFirst<CoinController>());
        // The second entry is the item box panel, as the controls came first. This holds only if
        // panels was empty before Load.
        ASSERT_TRUE(DriveUntil([&] { return panels.size() == 2; }));
        ReadPanel("ItemBoxes");
        ASSERT_TRUE(DriveUntil([] { return TestRace::OwnKart()->Get<WeaponController>()->HasWeapon(); }));
    }

    // Read in TakeTheWheel, as is usesKeys, so a change works from the next Load on.
    float reactionSeconds = 0.2f;
    bool usesKeys = true;
    // Has a value from the start for a test that builds its driver without TakeTheWheel.
    std::shared_ptr<Hand> hand = Hand::Named("keys");
    std::optional<SloppyDriver> driver;
    std::vector<std::string> panels;
    std::vector<BoostType> boosts;
};

TEST_F(Lessons, PointTheWayUntilThePlayerSteersThatWay) {
    Load(LessonRace::steeringAndWeapon);
    ReadPanel("Controls");
    ASSERT_TRUE(RunUntil([] { return Display::Piece("TurnRight")->ActiveSelf(); }, 20));
    Frames(25);
    EXPECT_LT(Time::scale, 0.6f);
    EXPECT_TRUE(Tells("TUTORIAL_STEERING_HUD_KEYS"));
    EXPECT_FALSE(Tells("UI_TIP_STEER"));
    Look("Steering");

    // A touch on the wrong side must leave the arrow on, yet it changes the wording from keys to
    // touch.
    Input::BeginFinger(0, {20, 20});
    Frames(10);
    Input::EndTouch(0);
    EXPECT_TRUE(Display::Piece("TurnRight")->ActiveSelf()) << "the wrong way";
    EXPECT_TRUE(Tells("TUTORIAL_STEERING_HUD"));
    Look("SteeringByTouch");

    Input::FeedKey(Key::Right, true);
    EXPECT_TRUE(RunUntil([] { return !Display::Piece("TurnRight")->ActiveSelf(); }, 0.5));
    EXPECT_TRUE(DriveUntil([] { return Time::scale == 1 && !Tells("TUTORIAL_STEERING_HUD_KEYS"); }));
}

TEST_F(Lessons, LeadBackToTheRoadWhoHasDoneNothingOrTheWrongThing) {
    // One who does nothing, then one who holds left for 1500 frames. The first look in
    // FollowTheArrows sets both keys anew, which ends the holding unless the left arrow is lit.
    for (const bool holdsLeft : {false, true}) {
        Load(LessonRace::steeringAndWeapon);
        ReadPanel("Controls");
        Input::FeedKey(Key::Left, holdsLeft);
        Frames(1500);
        Look(holdsLeft ? "Lost" : "Stuck");

        FollowTheArrows(0.3f);
    }
}

TEST_F(Lessons, SlowDownForTheFirstWeaponUntilItIsUsed) {
    for (const bool hasKeys : {true, false}) {
        const std::string_view words = hasKeys ? "TUTORIAL_WEAPON_DESC_KEYS" : "TUTORIAL_WEAPON_DESC";
        SCOPED_TRACE(words);
        usesKeys = hasKeys;
        // The fixture lives through both rounds, and DriveToTheFirstWeapon waits for exactly two
        // entries.
        panels.clear();
        Load(LessonRace::steeringAndWeapon);
        DriveToTheFirstWeapon();
        ASSERT_TRUE(DriveUntil(IsDark));
        Frames(30);
        EXPECT_TRUE(Tells(words));
        EXPECT_LT(Time::scale, 0.5f);
        Look(usesKeys ? "Weapon" : "WeaponByTouch");
        Frames(2);

        if (usesKeys)
            Display::Press(Key::Space);
        else
            Finger().Tap(UIController::Instance()->weaponButton);
        EXPECT_TRUE(DriveUntil([words] { return Time::scale == 1 && !IsDark() && !Tells(words); }, 5));
        // For 15 more seconds neither the dark nor the highlight may return: the lesson is over
        // after one use.
        EXPECT_FALSE(DriveUntil([] { return IsDark() || Display::Piece("Highlight")->ActiveSelf(); }, 15));
        EXPECT_THAT(panels, ElementsAre("CONTROLS", "ITEM_BOXES"));
    }
}

TEST_F(Lessons, LetWhoKeepsTheWeaponFinishAndLeaveNothingBehind) {
    Load(LessonRace::steeringAndWeapon);
    DriveToTheFirstWeapon();
    ASSERT_TRUE(DriveUntil(HasFinished));
    EXPECT_TRUE(AwaitFullSpeed());
    EXPECT_FALSE(IsDark() || Tells("TUTORIAL_WEAPON_DESC_KEYS"));
}

TEST_F(Lessons, HoldTheCountdownUntilTheThrottleIsTouchedAndWarnOfTooMuch) {
    Load(LessonRace::startAndDrift);
    ASSERT_TRUE(AwaitWords("TUTORIAL_STARTBOOST_ACCELERATE_DESC_KEYS"));
    // Without the throttle the countdown must wait, however long; 500 frames stand for that.
    Frames(500);
    EXPECT_FALSE(RaceController::Instance()->HasStarted());
    Look("Start");

    Input::FeedKey(Key::Space, true);
    ASSERT_TRUE(AwaitWords("TUTORIAL_STARTBOOST_DANGER"));
    Frames(10);
    Look("TooMuch");
    const Ref<StartBoostController> gauge = UIController::Instance()->GetStartBoostController();
    ASSERT_TRUE(RunUntil([&] {
        // Holds the gauge near 0.77 by pressing below it and letting go above, which must earn
        // START_3 and no other boost.
        Input::FeedKey(Key::Space, gauge->gasValue < 0.77f);
        return RaceController::Instance()->HasStarted();
    }));
    Frames(5);
    EXPECT_THAT(boosts, ElementsAre(BoostType::START_3));
    EXPECT_TRUE(Tells("TUTORIAL_STARTBOOST_PERFECT"));
    EXPECT_TRUE(AwaitFullSpeed());
    EXPECT_TRUE(RunUntil([] { return !IsDark() && Display::Piece("Weapon")->ActiveInHierarchy(); }, 2));
}

TEST_F(Lessons, TurnTheSecondLapsFirstDriftIntoABoost) {
    Load(LessonRace::startAndDrift);
    Frames(100);
    Display::Press(Key::Space);
    // Stops at the panel or the hint, whichever comes first. ReadPanel then fails if the hint came
    // without its panel.
    ASSERT_TRUE(DriveUntil([&] { return !panels.empty() || Tells("TUTORIAL_DRIFTING_HUD_KEYS"); }));
    ReadPanel("Drift");
    ASSERT_TRUE(DriveUntil([] { return Tells("TUTORIAL_DRIFTING_HUD_KEYS"); }));
    // Drops a boost won at the start, which would end the tapping loop below before its first tap.
    boosts.clear();
    Frames(10);
    EXPECT_LT(Time::scale, 1);
    Look("Sparks");
    // A value above 0 is a drift to the left, and the taps go to the other side: right key, 8
    // frames down and 8 up, six times at most.
    const bool turnsLeft = TestRace::OwnKart()->Get<DriftController>()->CurrentDriftDirection() > 0;
    for (int tap = 0; tap < 6 && boosts.empty(); ++tap) {
        for (const bool isDown : {true, false}) {
            Input::FeedKey(turnsLeft ? Key::Right : Key::Left, isDown);
            Frames(8);
        }
    }
    EXPECT_THAT(boosts, Contains(BoostType::DRIFT_BLUE));

    EXPECT_TRUE(DriveUntil([] { return !Tells("TUTORIAL_DRIFTING_HUD_KEYS") && Time::scale == 1; }, 4));
    EXPECT_FALSE(DriveUntil([] { return Time::scale < 1; }, 20));
}

TEST_F(Lessons, ExplainTheBoltsBeforeTheFirstAndTheBatteryAfterIt) {
    Load(LessonRace::lightning);
    ASSERT_TRUE(DriveUntil([] { return Tells("TUTORIAL_LIGHTNING_DESC"); }));
    // A condition that is never met just drives for 1.5 seconds, so that the fading is done.
    DriveUntil([] { return false; }, 1.5);
    EXPECT_LT(Time::scale, 0.5f);
    EXPECT_EQ(Display::Piece("RowVignette")->Get<CanvasGroup>()->alpha, 1);
    Look("Bolts");
    ASSERT_TRUE(DriveUntil([] { return Tells("TUTORIAL_LIGHTNING_DESC2"); }));
    DriveUntil([] { return false; }, 1.5);
    EXPECT_TRUE(IsDark());
    EXPECT_FALSE(Display::Piece("RowVignette")->ActiveSelf());
    Look("Battery");

    EXPECT_TRUE(DriveUntil([] { return Time::scale == 1 && !IsDark() && !Tells("TUTORIAL_LIGHTNING_DESC2"); }, 5));
    // Finishing counts as a failure too, so the 50 seconds have to be spent in a race that is
    // still on.
    EXPECT_FALSE(DriveUntil([] { return Time::scale < 1 || HasFinished(); }, 50));
}

/// Somebody with a phone and half a second between seeing and doing, who taps whatever a lesson points at.
class SlowBeginner : public Lessons, public testing::WithParamInterface<int> {
protected:
    SlowBeginner() {
        reactionSeconds = 0.5f;
        usesKeys = false;
    }

    static Ref<SceneObject> WhatIsAskedFor() {
        const Ref<SceneObject> dial = Display::Piece("StartBoost");
        // The panel comes first because it stops the race; then the weapon, then the pedal while
        // the hand on the dial is shown. Null means there is nothing to tap.
        if (Tells("BUTTON_GOT_IT"))
            return Display::Piece("GotIt");
        if (Tells("TUTORIAL_WEAPON_DESC"))
            return UIController::Instance()->weaponButton;
        return dial->Find("Hand")->ActiveInHierarchy() ? dial->Find("Pedal") : nullptr;
    }

    void TapWhatIsAskedFor() {
        // One call puts the finger down and the next lifts it. lookUp calls this in every tenth
        // frame, so a tap lasts 10 frames. What is asked for is looked up afresh for each new tap.
        if (std::exchange(isTapping, false)) {
            Input::EndTouch(0);
        } else if (const Ref<SceneObject> piece = WhatIsAskedFor()) {
            Input::BeginFinger(0, Finger::On(piece));
            isTapping = true;
        }
    }

    bool isTapping = false;
};

TEST_P(SlowBeginner, GetsThroughEachLessonByTouchAndOntoThePodium) {
    // One row for each race, picked by the test's parameter. The fourth race has no texts to look
    // for, so its row is empty.
    const std::vector<std::string_view> lessons[] = {
        {"TUTORIAL_CONTROLS_DESC", "TUTORIAL_STEERING_HUD", "TUTORIAL_ITEM_BOXES_DESC"},
        {"TUTORIAL_STARTBOOST_ACCELERATE_DESC", "TUTORIAL_DRIFT_DESC", "TUTORIAL_DRIFTING_HUD"},
        {"TUTORIAL_LIGHTNING_DESC", "TUTORIAL_LIGHTNING_DESC2"},
        {}};
    Load(GetParam());
    std::set<std::string> seen;
    const auto lookUp = [&] {
        if (Time::Frame() % 10 != 0)
            return false;
        TapWhatIsAskedFor();
        for (const std::string& words : Display::Words())
            seen.insert(words);
        return HasFinished();
    };
    ASSERT_TRUE(DriveUntil(lookUp, 400));
    for (const std::string_view key : lessons[GetParam()])
        EXPECT_TRUE(seen.contains(Texts::Of(key))) << key;
    EXPECT_LT(TestRace::OwnKart()->GetCurrentPosition(), 3);
    EXPECT_TRUE(AwaitFullSpeed());
}

// Range leaves out its end, so this gives 0 to 3, one for each row in lessons.
INSTANTIATE_TEST_SUITE_P(FirstCup, SlowBeginner, testing::Range(0, 4));

TEST_F(Lessons, LeaveTheLastTwoRacesToBeLostByWhoDrivesInCirclesAtFirst) {
    std::vector<int> places;
    for (int race = 0; race < 4; ++race) {
        Load(race);
        const auto driveOn = [&] {
            // Full steering to one side for the first 45 seconds of race time, then proper
            // driving. DriveUntil would not do here, as it calls the driver in each step and so
            // would take the wheel back.
            TestRace::OwnKart()->GetCurrentTotalTime() < 45 ? hand->Steer(-1) : driver->Drive();
            Obey();
            return HasFinished();
        };
        ASSERT_TRUE(RunUntil(driveOn, 300));
        places.push_back(ResultsController::GetLatestPlayerPlacement());
    }
    EXPECT_THAT(places, ElementsAre(1, 1, Gt(1), Gt(1)));
}

TEST_F(Lessons, OutliveAResetAndComeAgainWhenTheRaceDoes) {
    const auto holdRestart = [] {
        const Ref<LapCheck> kart = TestRace::OwnKart();
        const int resets = kart->Get<KartResetController>()->ResetCount();
        Input::FeedKey(Key::R, true);
        Frames(40);
        Input::FeedKey(Key::R, false);
        // A restart would have made a new kart, so the same one shows that holding R for 40 frames
        // put the kart back and left the race running.
        ASSERT_EQ(TestRace::OwnKart(), kart) << "the race began anew";
        EXPECT_EQ(kart->Get<KartResetController>()->ResetCount(), resets + 1);
    };
    // first is the hint that opens the race, interrupted the one on screen when the kart is reset.
    // With the bolts both are the same.
    const struct {
        int race;
        std::string_view first, interrupted;
    } cases[] = {{LessonRace::startAndDrift, "TUTORIAL_STARTBOOST_ACCELERATE_DESC_KEYS", "TUTORIAL_DRIFTING_HUD_KEYS"},
                 {LessonRace::lightning, "TUTORIAL_LIGHTNING_DESC", "TUTORIAL_LIGHTNING_DESC"}};
    for (const auto& [race, first, interrupted] : cases) {
        SCOPED_TRACE(race);
        panels.clear();
        Load(race);
        ASSERT_TRUE(ObeyUntil([&] { return Tells(interrupted); }));
        holdRestart();
        EXPECT_TRUE(ObeyUntil([&] { return Time::scale == 1 && !IsDark() && !Tells(interrupted); }));
        ASSERT_TRUE(ObeyUntil(HasFinished));
        // One at most, so the reset has not opened a panel a second time.
        EXPECT_LE(panels.size(), 1u);

        UIController::Instance()->RestartButton();
        TakeTheWheel();
        EXPECT_TRUE(DriveUntil([&] { return Tells(first); }));
    }
}

TEST_F(Lessons, ShowAPanelOnceToWhoDrivesIntoItsStretchAgain) {
    Load(LessonRace::startAndDrift);
    Frames(100);
    Display::Press(Key::Space);
    ASSERT_TRUE(DriveUntil([] { return SlowMotionArea::PlayerInArea; }));
    const Vec3 entrance = TestRace::OwnKart()->transform->Position();
    const Quat heading = TestRace::OwnKart()->transform->Rotation();
    ASSERT_TRUE(DriveUntil([&] { return !panels.empty(); }));
    ReadPanel("Drift");
    ASSERT_TRUE(DriveUntil([] { return !SlowMotionArea::PlayerInArea; }));
    // Set back to where the stretch was entered, the kart drives through it again; a second entry
    // in panels would mean a second showing.
    TestRace::OwnKart()->Get<KartPhysicsController>()->rb->SetPose(entrance, heading);
    EXPECT_FALSE(DriveUntil([&] { return panels.size() > 1; }, 3));
}

TEST_F(Lessons, FitTheirPlatesInEveryLanguageForKeysAndForTouch) {
    struct Case {
        std::string_view plate, key;
        // False for texts that have one wording for keys and touch alike, so their key is used as
        // it is.
        bool namesInput = true;
    };
    constexpr Case hints[] = {{"Steering", "TUTORIAL_STEERING_HUD"},
                              {"Steering", "TUTORIAL_DRIFTING_HUD"},
                              {"Weapon", "TUTORIAL_WEAPON_DESC"},
                              {"Start", "TUTORIAL_STARTBOOST_ACCELERATE_DESC"},
                              {"Lightning", "TUTORIAL_LIGHTNING_DESC", false},
                              {"Lightning", "TUTORIAL_LIGHTNING_DESC2", false}};
    TestRace::Load();
    TestRace::Start();
    for (const InputKind kind : {InputKind::Keys, InputKind::Pad, InputKind::Pointer}) {
        // Keys need no input first, as nothing else has been used in this test yet; that is why
        // they lead the list.
        if (kind == InputKind::Pad)
            Pad::PushStick({0, 1});
        else if (kind == InputKind::Pointer)
            Input::BeginFinger(0, {20, 170});
        for (const char* language : {"en", "ru", "zh"}) {
            Texts::SetLanguage(language);
            for (const auto& [name, key, namesInput] : hints) {
                const Ref<SceneObject> plate = Display::Piece("Hints")->Find(name);
                plate->SetActive(true);
                plate->Get<CanvasGroup>()->alpha = 1;
                plate->InChildren<Text>()->SetText(Texts::Of(namesInput ? InputHint::KeyFor(key) : key));
                ScreenLook::Check(*plate, InputHint::KeyFor(key));
                plate->SetActive(false);
            }
            for (const char* panel : {"CONTROLS", "ITEM_BOXES", "DRIFT"}) {
                ScreenLook::Shrink();
                UIController::Instance()->OpenTutorial(panel, 0);
                Frames(2);
                ASSERT_TRUE(AwaitWords("BUTTON_GOT_IT"));
                ScreenLook::Check(*Display::Piece("Panel"), InputHint::KeyFor(panel));
            }
            // The three panels were opened without closing the one before, so one press is enough.
            // The 40 frames let it go before the plates of the next language.
            Display::Piece("Panel")->Get<TutorialHelper>()->OnOkButton();
            Frames(40);
        }
    }
}

TEST_F(Lessons, StayOutOfOtherRacesOnTheirTrack) {
    TestRace::Load({.trackID = "City_Speedway", .laps = 2, .bots = 0});
    driver.emplace(TestRace::OwnKart()->object, 0.2f, hand);
    TestRace::Start();
    // Here boxes and coins stand from the start, unlike in the first lesson, which holds them back
    // for a lap.
    EXPECT_TRUE(Scenes::FindFirst<ItemBoxController>() && Scenes::FindFirst<CoinController>());
    EXPECT_TRUE(AwaitWords("UI_TIP_STEER"));
    EXPECT_FALSE(DriveUntil([] { return Time::scale < 1; }, 30));
}

TEST_F(Lessons, GoOnWithoutAPanelThatHasNoFile) {
    TestRace::Load();
    UIController::Instance()->OpenTutorial("UNWRITTEN", 0);
    Frames(30);
    EXPECT_EQ(Time::scale, 1);
    EXPECT_FALSE(Display::Piece("Panel")->ActiveSelf());
    // The missing file must be reported once, neither passed over in silence nor repeated in later
    // frames.
    EXPECT_EQ(TakeErrors().size(), 1u);
}

} // namespace
