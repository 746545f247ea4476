#include "support/KartTest.h"

#include "engine/documents/Settings.h"
#include "kart/physics/KartInputController.h"
#include "race/core/TrackMirroringController.h"
#include "support/Pad.h"
#include "ui/settings/SettingsManager.h"

namespace {

class KartInputTest : public KartTest {
protected:
    /// The steering that the kart has after a moment, as -1, 0 or 1.
    static float SideOf(const TestKart& kart) {
        Seconds(0.3f);
        return Round(kart.settings->SteerInput);
    }

    static void Store(const std::string& settings) {
        Settings::Set("GameSettings", settings);
        SettingsManager::Instance()->LoadSettings();
    }
};

TEST_F(KartInputTest, TheLowerHalvesOfTheScreenSteerAndTheLastFingerWins) {
    const TestKart kart = RacingKart();
    const struct {
        std::vector<Vec2> touches;
        float side;
    } cases[] = {{{{400, 360}}, -1}, {{{900, 10}}, 1}, {{{400, 432}}, 0}, {{{900, 100}, {400, 100}}, -1}};
    for (const auto& each : cases) {
        for (int id = 0; id < std::ssize(each.touches); ++id)
            Input::BeginTouch(id, each.touches[id]);
        EXPECT_EQ(SideOf(kart), each.side);
        Input::ReleaseAll();
        EXPECT_EQ(SideOf(kart), 0);
    }
}

TEST_F(KartInputTest, OfTwoKeysTheNewerOneSteersAndAMirroredTrackSwapsThem) {
    TrackMirroringController::Instance()->mirrored = true;
    const TestKart kart = RacingKart();
    Input::FeedKey(Key::A, true);
    EXPECT_EQ(SideOf(kart), 1);
    Input::FeedKey(Key::Right, true);
    EXPECT_EQ(SideOf(kart), -1);
    Input::FeedKey(Key::Right, false);
    EXPECT_EQ(SideOf(kart), 1);
}

TEST_F(KartInputTest, SteeringFadesInAfterTheStartAndBeginsSoftlyOnEachSide) {
    AddPlain();
    const TestKart kart = AddOwnKart();
    const Ref<KartInputController> input = kart.object->Get<KartInputController>();
    input->steerIgnoreTime = input->keyDelay = 1;
    input->keyStartIntensity = 0.3f;
    kart.Launch(0);

    Input::FeedKey(Key::Left, true);
    Seconds(0.9f);
    EXPECT_EQ(kart.settings->SteerInput, 0);
    Seconds(0.36f);
    EXPECT_NEAR(kart.settings->SteeringMultiplier, 0.52 * (0.3 + 0.7 * 0.25), 0.01);
    Seconds(1);
    EXPECT_EQ(kart.settings->SteeringMultiplier, 1);
    Input::FeedKey(Key::Right, true);
    Frames();
    EXPECT_FLOAT_EQ(kart.settings->SteeringMultiplier, 0.3f);
    EXPECT_TRUE(input->InputHasChanged());
}

TEST_F(KartInputTest, ATouchGrowsToFullStrengthInOneSecond) {
    const TestKart kart = RacingKart();
    Seconds(1);
    Input::BeginTouch(0, {900, 100});
    Frames();
    EXPECT_FLOAT_EQ(kart.settings->SteeringMultiplier, 0.3f);
    Seconds(0.5f);
    EXPECT_NEAR(kart.settings->SteeringMultiplier, 0.65, 0.01);
}

TEST_F(KartInputTest, TiltSteersOutsideItsDeadZoneOnceItIsChosen) {
    Store(R"({"CONTROL_TYPE": {"selectionValue": 1}, "CONTROL_TILT_SENSITIVITY": {"sliderValue": 1.0}})");
    const TestKart kart = RacingKart();
    Input::FeedGravity({-0.09f, -std::sqrt(1 - Square(0.09f)), 0});
    EXPECT_EQ(SideOf(kart), 0);
    Input::FeedGravity({0.55f, -std::sqrt(1 - Square(0.55f)), 0});
    EXPECT_EQ(SideOf(kart), 1);
    EXPECT_NEAR(kart.settings->SteeringMultiplier, 0.5, 0.001);
    const KartInputController& input = *kart.object->Get<KartInputController>();
    EXPECT_NEAR(input.GetSameInputTime(), 0.3, 0.021);
    Input::FeedGravity({-0.82f, -std::sqrt(1 - Square(0.82f)), 0});
    Frames();
    EXPECT_NEAR(input.gyroSteeringWithDeadzone(), 0.8, 0.001);
    EXPECT_LT(input.GetSameInputTime(), 0.021);
}

TEST_F(KartInputTest, AStickSteersWhateverControlIsChosen) {
    Store(R"({"CONTROL_TYPE": {"selectionValue": 1}})");
    const TestKart kart = RacingKart();
    Pad::PushStick({0.09f, 1});
    EXPECT_EQ(SideOf(kart), 0);
    Pad::PushStick({-0.7f, -0.7f});
    EXPECT_EQ(SideOf(kart), -1);
    EXPECT_NEAR(kart.settings->SteeringMultiplier, 1, 0.01);
    Pad::PushStick({0.4f, 0});
    EXPECT_EQ(SideOf(kart), 1);
    EXPECT_NEAR(kart.settings->SteeringMultiplier, 0.5, 0.01);
}

TEST_F(KartInputTest, AStickAndTheKeysTakeTurns) {
    const TestKart kart = RacingKart();
    Input::FeedKey(Key::Left, true);
    EXPECT_EQ(SideOf(kart), -1);
    Pad::PushStick({1, 0});
    EXPECT_EQ(SideOf(kart), 1);
    Pad::PushStick({});
    EXPECT_EQ(SideOf(kart), -1);
}

TEST_F(KartInputTest, StoredSettingsThatDoNotFitLeaveTheDefaults) {
    Store(R"({"CAMERA_SHAKE": {"selectionValue": 9}, "SHOW_MINIMAP": {"toggleValue": "no"}, "CONTROL_TYPE": 3,
              "SHOW_EMOTES": {"toggleValue": false}})");
    EXPECT_EQ(SettingsManager::GetSetting("CAMERA_SHAKE")->CurrentSelection(), 1);
    EXPECT_EQ(SettingsManager::GetSetting("CONTROL_TYPE")->CurrentSelection(), 0);
    EXPECT_TRUE(SettingsManager::GetSetting("SHOW_MINIMAP")->ToggleValue());
    EXPECT_FALSE(SettingsManager::GetSetting("SHOW_EMOTES")->ToggleValue());
    EXPECT_EQ(SettingsManager::GetSetting("UNKNOWN"), nullptr);
}

} // namespace
