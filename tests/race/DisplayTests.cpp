#include "engine/assets/Assets.h"
#include "engine/device/Screen.h"
#include "engine/documents/Settings.h"
#include "engine/documents/Texts.h"
#include "engine/input/InputFeed.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/Image.h"
#include "engine/interface/Ui.h"
#include "engine/interface/controls/Button.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Render.h"
#include "engine/render/Sprite.h"
#include "kart/physics/KartBatteryController.h"
#include "net/game/GameHelper.h"
#include "net/room/Player.h"
#include "presentation/emotes/EmoteSelector.h"
#include "presentation/emotes/VanityAction.h"
#include "presentation/emotes/VanityActionManager.h"
#include "progression/career/CareerDefs.h"
#include "progression/career/FtueCupController.h"
#include "race/ai/Autopilot.h"
#include "race/core/GameManager.h"
#include "race/core/LevelManager.h"
#include "race/core/TrackMirroringController.h"
#include "race/ghosts/GhostData.h"
#include "race/tutorials/LineVignette.h"
#include "race/tutorials/RaceVignette.h"
#include "race/ui/BatteryDisplay.h"
#include "race/ui/MinimapController.h"
#include "race/ui/MinimapController2.h"
#include "race/ui/OnlineRaceDisplay.h"
#include "race/ui/PositionUIController.h"
#include "race/ui/RaceEmoteButton.h"
#include "race/ui/RaceFadeController.h"
#include "race/ui/UIController.h"
#include "race/ui/UITimerIndicator.h"
#include "support/Display.h"
#include "support/Finger.h"
#include "support/GameTest.h"
#include "support/Near.h"
#include "support/Pad.h"
#include "support/TestRace.h"
#include "weapons/core/DamageController.h"
#include "weapons/core/WeaponController.h"
#include "weapons/objects/TargetLockController.h"

namespace {

using testing::Contains;

class RaceDisplay : public GameTest {
protected:
    void StartRace(const RaceRequest& request = TestRace::Short()) {
        TestRace::Load(request);
        TestRace::Start();
        Frames(60);
    }

    static std::vector<Ref<Image>> MapIcons() {
        std::vector<Ref<Image>> icons = Display::Piece("Map")->AllInChildren<Image>();
        // The start line comes first.
        icons.erase(icons.begin());
        return icons;
    }

    Autopilot autopilot;
};

TEST_F(RaceDisplay, ACoinsBoltFliesToTheBatteryWhichFillsAndTellsItsSpeed) {
    StartRace();
    const Ref<BatteryDisplay> battery = UIController::Instance()->battery;
    TestRace::OwnKart()->Get<KartBatteryController>()->ReceiveCharge(100, true, true);
    UIController::Instance()->PlayLightningPickupAnimation();
    Frames(16);
    const Ref<SceneObject> bolt = Display::Piece("Bolts")->Child(0);
    EXPECT_THAT(bolt->transform->Position(), IsNear(battery->batteryIcon->Position(), 20));
    EXPECT_TRUE(Display::Shows("10%"));
    EXPECT_NEAR(battery->batteryIndicator->Fill(), 0.55f, 0.05f);
    Frames(70);
    EXPECT_FALSE(bolt);
    EXPECT_NEAR(battery->batteryIndicator->Fill(),
                TestRace::OwnKart()->Get<KartBatteryController>()->GetChargePercent(), 0.03f);
}

TEST_F(RaceDisplay, TellsOfHitsByAndOnThePlayerOnly) {
    StartRace();
    const std::vector<std::shared_ptr<Player>>& drivers = GameHelper::Instance()->GetCurrentRoomPlayers();
    const auto hit = [&](int shooter, int target, std::string weapon) {
        DamageController::OnTakeDamage.Raise(drivers[shooter]->ID, drivers[target]->ID, weapon);
    };
    const Ref<Text> hitBy = Display::Piece("Hit")->InChildren<Text>(Inactive::Include);
    const Ref<Text> frag = Display::Piece("Frag")->InChildren<Text>(Inactive::Include);

    hit(1, 0, "AXE");
    hit(1, 2, "ROCKET");
    Frames();
    EXPECT_FALSE(hitBy->IsActiveAndEnabled() || frag->IsActiveAndEnabled());

    hit(0, 1, "ROCKET");
    hit(0, 2, "ROCKET");
    hit(1, 0, "ROCKET");
    Frames(30);
    EXPECT_EQ(frag->GetText(), drivers[2]->Username() + "(2)");
    EXPECT_EQ(hitBy->GetText(), drivers[1]->Username());
    EXPECT_TRUE(Display::Shows("You hit") && Display::Shows("Hit by"));

    // A second hit is shown for its whole time.
    hit(2, 0, "ROCKET");
    Frames(60);
    EXPECT_FALSE(frag->IsActiveAndEnabled());
    EXPECT_TRUE(hitBy->IsActiveAndEnabled());
}

TEST_F(RaceDisplay, ShowsAWeaponUntilItsKeyUsesIt) {
    StartRace();
    const Ref<WeaponController> slot = TestRace::OwnKart()->Get<WeaponController>();
    slot->ReceiveItem("BOOSTX3");
    EXPECT_EQ(UIController::Instance()->weaponImage->GetSprite(), Assets::Load<Sprite>("Ui/Weapons/Nitro3.png"));
    Display::Press(Key::Space);
    EXPECT_TRUE(Display::Shows("x2"));

    Display::Press(Key::Up);
    Display::Press(Key::W);
    EXPECT_FALSE(UIController::Instance()->weaponImage->IsActiveAndEnabled());
    EXPECT_FALSE(Display::Shows("x2"));
}

TEST_F(RaceDisplay, PlacesHaveASmallSuffixInAnyScriptOrTheNearestPicture) {
    StartRace();
    PositionUIController& place = *UIController::Instance()->positionController;
    Texts::SetLanguage("zh");
    place.SetPosition(2);
    EXPECT_EQ(place.positionText->GetText(), "2<size=52>名</size>");
    Texts::SetLanguage("en");

    place.useOnlyText = false;
    place.position = Display::Piece("One")->Get<Image>();
    place.positionSuffix = Display::Piece("Two")->Get<Image>();
    for (const char* name : {"Gold", "Silver", "Bronze", "Plain", "Gold", "Silver"})
        place.numberSprites.push_back(Assets::Load<Sprite>(fmt::format("Ui/Race/Medal{}.png", name)));
    place.suffixSprites = place.numberSprites;
    place.SetPosition(7);
    EXPECT_EQ(place.position->GetSprite(), place.numberSprites[5]);
    EXPECT_EQ(place.positionSuffix->GetSprite(), place.suffixSprites[3]);
}

TEST_F(RaceDisplay, OnlineItRatesTheConnectionAndCountsTheLastTenSeconds) {
    StartRace();
    UIController::Instance()->onlineRoot->SetActive(true);
    OnlineRaceDisplay& online = *UIController::Instance()->onlineRoot->Get<OnlineRaceDisplay>();
    for (const auto& [latency, look] :
         {std::pair{249.0f, online.goodConnection}, {250, online.mediumConnection}, {500, online.badConnection}}) {
        online.ShowLatency(latency);
        EXPECT_EQ(online.connectionIndicator->GetSprite(), look) << latency;
    }
    online.ShowTimeLeft(10);
    EXPECT_FALSE(online.timeLeftIndicator->IsActiveAndEnabled());
    online.ShowTimeLeft(9.99f);
    EXPECT_THAT(Display::Words(), Contains("Race ends in 9.9 seconds"));
}

TEST_F(RaceDisplay, ATimeTrialShowsTheClockInPlaceOfThePlaceAndEndsWithTheTime) {
    StartRace({.type = GameType::TIME_TRIAL, .trackID = "Test_Loop"});
    EXPECT_FALSE(UIController::Instance()->normalRoot->ActiveSelf());
    EXPECT_THAT(Display::Words(), Contains(testing::StartsWith("00:01.")));
    TestRace::Finish();
    Frames(10);
    EXPECT_THAT(Display::Words(), Contains(testing::MatchesRegex(R"(Your time 0.:..\...)")));
}

TEST_F(RaceDisplay, TheMapKeepsThePlayerInPlaceAndShowsWhatLiesAheadAbove) {
    StartRace();
    const Vec2 player = Ui::ScreenCentre(MapIcons().back()->GetRect());
    Frames(400);
    const Ref<Image> own = MapIcons().back();
    EXPECT_LT(Distance(Ui::ScreenCentre(own->GetRect()), player), 0.1f);

    const Ref<Transform> view = Scenes::Find("View")->transform;
    const Ref<SceneObject> crate = SceneObject::CreateEmpty("Crate");
    crate->transform->SetPosition(TestRace::OwnKart()->transform->Position() +
                                  Quat::FromEuler(0, view->Euler().y, 0) * Vec3{50, 0, 100});
    Scenes::FindFirst<MinimapController>()->AddWeaponIcon(*crate);
    Frames();
    EXPECT_LT(Distance(Ui::ScreenCentre(MapIcons().back()->GetRect()), player + Vec2{18, 36}), 2);

    crate->Destroy();
    Frames(2);
    EXPECT_EQ(MapIcons().back(), own);
}

TEST_F(RaceDisplay, TheMapOfAMirroredTrackIsMirroredInItsPlace) {
    TestRace::Load();
    const Ref<MinimapController> plain = Scenes::FindFirst<MinimapController>();
    const std::array<Vec3, 4> corners = plain->Get<RectTransform>()->WorldCorners();

    TrackMirroringController::Instance()->mirrored = true;
    const Ref<MinimapController> mirrored =
        SceneObject::Create(Assets::Load<SceneObject>("Race/Display/Minimap"), plain->object->Parent())
            ->Get<MinimapController>();
    mirrored->Get<RectTransform>()->SetAnchoredPosition(plain->Get<RectTransform>()->AnchoredPosition());
    mirrored->target = plain->target;
    Frames();
    EXPECT_THAT(mirrored->Get<RectTransform>()->WorldCorners()[0], IsNear(corners[3], 0.01f));
    EXPECT_THAT(mirrored->Get<RectTransform>()->WorldCorners()[2], IsNear(corners[1], 0.01f));
}

TEST_F(RaceDisplay, AChallengeCountsDownAndOffersTheWayOutWhenItsTimeIsUp) {
    GameManager::careerLevel = Assets::Make<CareerLevelDef>();
    GameManager::careerLevel->startTime = 4;
    GameManager::careerLevel->disableStartBoost = true;
    LevelManager::Instance()->CareerCups = {Assets::Make<CareerCupDef>(), Assets::Make<CareerCupDef>()};
    LevelManager::Instance()->CareerCups[1]->careerLevelDefs = {GameManager::careerLevel};
    TestRace::Load({.type = GameType::CHALLENGE, .trackID = "Test_Loop"});
    EXPECT_FALSE(Display::Piece("StartBoost")->ActiveSelf());
    TestRace::Start();

    RaceController::Instance()->AddChallengeTime(2, GameType::CHALLENGE);
    Frames(25);
    EXPECT_THAT(Display::Words(), testing::AllOf(Contains("Extra time!"), Contains(testing::StartsWith("00:05."))));
    TestRace::Finish();
    EXPECT_TRUE(RunUntil([] { return Display::Shows("Race again"); }));
    EXPECT_THAT(Display::Words(), testing::IsSupersetOf({"Out of time!", "Menu"}));
    EXPECT_FALSE(Display::Shows("Results"));
}

TEST_F(RaceDisplay, WhatIsHeldAndPressedWhileDrivingChoosesNothingAtTheFinish) {
    const Autopilot autopilot;
    StartRace();
    Pad::PushStick({-1, 0});
    TestRace::Finish();
    Frames(5);
    // The last weapon, a moment too late.
    Pad::Press(SDL_CONTROLLER_BUTTON_A);
    Frames(100);
    EXPECT_FALSE(LevelManager::IsSceneOpen("results"));
    Pad::PushStick({});
    Pad::Press(SDL_CONTROLLER_BUTTON_A);
    EXPECT_TRUE(RunUntil([] { return LevelManager::IsSceneOpen("results"); })) << "the race has begun anew";
}

TEST_F(RaceDisplay, AnEmoteStandsOnTheMapForItsTimeAndTheButtonHasToFillUpAgain) {
    StartRace();
    const Ref<Sprite> arrow = MapIcons().back()->GetSprite();
    const Ref<Button> open = Display::Piece("Open")->Get<Button>();
    open->OnPointerClick({});
    Frames();
    Display::Piece("Cool")->Get<Button>()->OnPointerClick({});
    EXPECT_EQ(MapIcons().back()->GetSprite(), Assets::Load<VanityAction>("Emotes/Cool")->ActionSprite);

    Frames(170);
    EXPECT_EQ(MapIcons().back()->GetSprite(), arrow);
    EXPECT_TRUE(open->IsActiveAndEnabled());
    EXPECT_FALSE(open->Interactable());
    Frames(500);
    EXPECT_TRUE(open->Interactable());
}

TEST_F(RaceDisplay, OneKeyOpensTheEmotesStepsThroughThemAndSendsWhatItRestsOn) {
    Settings::Set("selected-emotes", "Happy,,Cool,Angry");
    VanityActionManager::Instance()->LoadSelectedEmotes();
    StartRace({.trackID = "Test_Loop", .laps = 5, .bots = 0});
    std::string sent;
    EmoteSelector::OnEmoteSelected.Add(this, [&](const Ref<VanityAction>& emote) { sent = emote->Id; });
    Scenes::FindFirst<RaceEmoteButton>()->emoteCooldownLength = 0.1f;
    const auto press = [](int times, bool onPad) {
        for (int i = 0; i < times; ++i) {
            onPad ? Pad::Press(SDL_CONTROLLER_BUTTON_BACK) : Display::Press(Key::Tab);
            Frames(15);
        }
    };
    for (const auto& [presses, expected] : {std::pair{4, ""}, {1, "Happy"}, {2, "Cool"}, {3, "Angry"}}) {
        for (const bool onPad : {false, true}) {
            SCOPED_TRACE(fmt::format("{} presses", presses));
            press(presses, onPad);
            EXPECT_EQ(sent, "");
            Frames(30);
            EXPECT_EQ(std::exchange(sent, ""), expected);
            EXPECT_FALSE(Display::Piece("Choice")->ActiveSelf());
            ASSERT_TRUE(RunUntil([] { return Display::Piece("Open")->Get<Button>()->IsInteractable(); }));
        }
    }
}

TEST_F(RaceDisplay, WhoCarriesNoEmotesCanCloseTheChoiceAgain) {
    Settings::Set("selected-emotes", ",,,");
    VanityActionManager::Instance()->LoadSelectedEmotes();
    StartRace();
    const Ref<SceneObject> open = Display::Piece("Open"), choice = Display::Piece("Choice");
    for (const bool byKey : {false, true}) {
        for (const bool isOpen : {true, false}) {
            if (byKey)
                Display::Press(Key::Tab);
            else
                Finger().Tap(isOpen ? open : choice);
            Frames(40);
            EXPECT_EQ(choice->ActiveSelf(), isOpen);
        }
        EXPECT_TRUE(open->Get<Button>()->IsInteractable());
    }
}

TEST_F(RaceDisplay, WhoWatchesAGhostGetsTheClockAndTheWayOutButNothingToDriveWith) {
    GameManager::timeTrialData = GhostDataProcessor::GetGhost(TestRace::StraightGhost());
    StartRace({.type = GameType::GHOST, .trackID = "Test_Loop"});
    EXPECT_THAT(Display::Words(),
                testing::UnorderedElementsAre(testing::StartsWith("00:01."), "Lap", "1/2", "0%", "Esc"));
}

TEST_F(RaceDisplay, EachOfTheFirstThreeRacesBringsSomeMoreOfIt) {
    std::vector<Ref<CareerCupDef>>& cups = LevelManager::Instance()->CareerCups;
    cups = {Assets::Make<CareerCupDef>(), Assets::Make<CareerCupDef>()};
    for (int level = 0; level < 35; ++level)
        cups[level < 32 ? 0 : 1]->careerLevelDefs.push_back(Assets::Make<CareerLevelDef>());
    FtueCupController::Instance()->cupIndex = 1;

    for (const int lesson : {2, 1, 0}) {
        GameManager::careerLevel = cups[1]->careerLevelDefs[lesson];
        GameManager::careerLevel->lapCount = 2;
        TestRace::Load({.type = GameType::CAREER, .trackID = "Test_Loop"});
        // Past the intro, the guided start and the panel on steering.
        ASSERT_TRUE(RunUntil(
            [] {
                Display::Press(Key::Enter);
                Display::Press(Key::Space);
                return RaceController::Instance()->GetElapsedTime() > 1;
            },
            30));
        const UIController& display = *UIController::Instance();
        EXPECT_FALSE(display.emoteRoot->ActiveSelf() || display.exitButton->ActiveSelf());
        EXPECT_EQ(display.battery->object->ActiveSelf(), lesson == 2);
        EXPECT_EQ(display.weaponButton->ActiveSelf(), lesson > 0);
        EXPECT_EQ(Display::Shows("1/2"), lesson > 0);
    }
    EXPECT_TRUE(RunUntil([] { return Display::Shows("2/2"); }, 60));
}

TEST_F(RaceDisplay, KeysThatEndTheRaceHaveToBeHeldAndSaySo) {
    StartRace();
    for (const auto& [key, notice] :
         {std::pair{Key::Escape, "Keep holding to leave the race"}, {Key::R, "Keep holding to start again"}}) {
        Display::Press(key);
        Frames(40);
        EXPECT_TRUE(Display::Shows(notice));
        Frames(40);
        EXPECT_FALSE(Display::Shows(notice));
    }
    EXPECT_GT(RaceController::Instance()->GetElapsedTime(), 4);

    // The second comes too late: it would close the room of the race that is being loaded.
    Input::FeedKey(Key::R, true);
    Frames(2);
    Input::FeedKey(Key::Escape, true);
    ASSERT_TRUE(RunUntil([] { return LevelManager::Instance()->IsLoading(); }, 1));
    TestRace::AwaitGrid();
    TestRace::Start();
    EXPECT_EQ(TestRace::Karts().size(), 3);
}

TEST_F(RaceDisplay, NamesKeysOnlyToThoseWhoUseThem) {
    StartRace();
    Input::BeginFinger(1, {100, 100});
    Frames();
    EXPECT_FALSE(Display::Shows("Esc"));
    Display::Press(Key::A);
    EXPECT_TRUE(Display::Shows("Esc"));
}

TEST_F(RaceDisplay, TakesAwayWhatAPlayerWithAPadHasNoUseFor) {
    StartRace();
    const auto alphaOf = [](const Ref<SceneObject>& piece) { return piece->Get<CanvasGroup>()->alpha; };
    const UIController& display = *UIController::Instance();
    const Ref<WeaponController> slot = TestRace::OwnKart()->Get<WeaponController>();
    EXPECT_EQ(alphaOf(display.weaponButton), 0) << "it is empty";
    slot->ReceiveItem("ROCKET");
    EXPECT_EQ(alphaOf(display.weaponButton), 1);

    Finger().Tap(display.ControlLeft);
    Frames(50);
    EXPECT_EQ(alphaOf(display.ControlLeft), 1);
    Pad::PushStick({1, 0});
    Frames(100);
    EXPECT_EQ(alphaOf(display.ControlLeft), 0);
    EXPECT_TRUE(Display::Shows("Start") && !Display::Shows("Esc"));
    EXPECT_FALSE(Screen::ShowsPointer());
    Input::FeedHover({300, 300});
    Frames();
    EXPECT_TRUE(Screen::ShowsPointer());
    Finger().Tap(display.ControlLeft);
    Frames(50);
    EXPECT_EQ(alphaOf(display.ControlLeft), 1);

    Pad::Press(SDL_CONTROLLER_BUTTON_X);
    EXPECT_EQ(alphaOf(display.weaponButton), 0) << "it has been used";
}

TEST_F(RaceDisplay, ATimersDialFillsEverFasterAndBeginsAnew) {
    StartRace();
    UIController& display = *UIController::Instance();
    display.SetTimerIndicator(2);
    const Ref<Image> dial = display.InChildren<UITimerIndicator>()->Get<Image>();
    ASSERT_TRUE(dial->IsActiveAndEnabled());
    for (const float fill : {0.125f, 1.0f, 0.125f}) {
        Frames(50);
        EXPECT_NEAR(dial->Fill(), fill, 0.05f);
    }
    display.SetTimerIndicator(4);
    Frames(100);
    EXPECT_NEAR(dial->Fill(), 0.125f, 0.01f);
    display.DisableTimerIndicator();
    EXPECT_FALSE(dial->IsActiveAndEnabled());
}

TEST_F(RaceDisplay, ALockFlickersUntilItIsLost) {
    StartRace();
    TargetLockController& lock = *UIController::Instance()->targetLockController;
    lock.ShowTargetLock();
    int redFrames = 0;
    for (int frame = 0; frame < 26; ++frame) {
        Frames();
        redFrames += lock.targetLockImage->IsActiveAndEnabled() && lock.targetLockImage->GetColor() == Color::red;
    }
    EXPECT_EQ(redFrames, 14);
    lock.HideTargetLock();
    EXPECT_FALSE(lock.targetLockImage->IsActiveAndEnabled());
}

TEST_F(RaceDisplay, ComesOutOfTheBlackInASecondAndCanGoBack) {
    TestRace::Load();
    RaceFadeController& fade = *Scenes::FindFirst<RaceFadeController>();
    const CanvasGroup& black = *fade.fadeRoot->Get<CanvasGroup>();
    EXPECT_GT(black.alpha, 0.9f);
    Frames(55);
    EXPECT_FALSE(black.IsActiveAndEnabled());
    fade.FadeToBlack();
    Frames(25);
    EXPECT_TRUE(black.IsActiveAndEnabled());
    EXPECT_NEAR(black.alpha, 0.5f, 0.03f);
}

TEST_F(RaceDisplay, AVignetteIsStretchedFromItsBackgroundToTheWidthOfTheCanvas) {
    const Ref<VignetteHelper> vignette = CreateFromJson(R"({"name": "Screen", "use": "Ui/Screen", "children": [
        {"name": "Background", "rect": {"anchor": [0, 0], "sizeDelta": [512, 100]}, "children": [
            {"name": "Vignette", "rect": {"stretch": [0, 0, 0, 0]},
             "components": [{"type": "VignetteHelper", "canvasRect": "../..", "backgroundRect": ".."}]}]}]})")
                                             ->InChildren<VignetteHelper>();
    Frames();
    EXPECT_EQ(vignette->Get<RectTransform>()->Size(), (Vec2{1280, 100}));
}

class DrawnOverlay : public GameTest {
protected:
    DrawnOverlay() : GameTest(Drawn(128, 72)) {}
};

TEST_F(DrawnOverlay, TheDiscMapShowsItsPictureAroundTheCameraTurnedWithIt) {
    const Ref<MinimapController2> disc = CreateFromJson(R"({"name": "Screen", "use": "Ui/Screen", "children": [
        {"name": "Disc", "rect": {},
         "components": [{"type": "MinimapController2", "segmentCount": 4, "driveZone": "../Zone", "camera": "../Eye"}]},
        {"name": "Zone", "scale": [100, 1, 100]},
        {"name": "Eye", "position": [50, 0, 0], "rotation": [0, 90, 0]}]})")
                                             ->InChildren<MinimapController2>();
    Frames();
    const MeshBuilder& mesh = disc->Built();
    ASSERT_EQ(mesh.VertexCount(), 9);
    EXPECT_EQ(mesh.uvs[8], (Vec2{0.75f, 0.5f}));
    // The top of the rim shows what lies east, where the camera looks.
    EXPECT_EQ(mesh.uvs[3], (Vec2{1, 0.5f}));
}

TEST_F(DrawnOverlay, ALineVignetteLeavesItsBandClear) {
    const Ref<LineVignette> vignette = CreateFromJson(R"({"name": "Screen", "use": "Ui/Screen",
        "components": [{"type": "Graphic"}],
        "children": [{"name": "Vignette", "rect": {"stretch": [0, 0, 0, 0]},
                      "components": [{"type": "Image"},
                                     {"type": "LineVignette", "vignetteShader": "Shaders/LineVignette.glsl"}]}]})")
                                           ->InChildren<LineVignette>();
    Frames();
    vignette->SetScreenPoints({0.25f, 0.5f}, {0.5f, 0.5f});
    vignette->UpdateProperties();
    Frames();
    const Picture picture = Render::LastPicture();
    EXPECT_GT(picture.At(48, 36).r, 250);
    EXPECT_LT(picture.At(96, 36).r, 5);
    EXPECT_LT(picture.At(48, 10).r, 5);
}

} // namespace
