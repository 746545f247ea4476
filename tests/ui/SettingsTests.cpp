#include "backend/player/User.h"
#include "engine/device/Screen.h"
#include "engine/documents/Settings.h"
#include "engine/documents/Texts.h"
#include "engine/input/InputFeed.h"
#include "engine/interface/controls/Button.h"
#include "engine/interface/controls/Slider.h"
#include "engine/interface/controls/Toggle.h"
#include "presentation/sound/HapticsManager.h"
#include "presentation/sound/MusicManager.h"
#include "presentation/sound/SoundManager.h"
#include "services/platform/Haptics.h"
#include "services/platform/Services.h"
#include "support/Display.h"
#include "support/Finger.h"
#include "support/GameTest.h"
#include "support/PlayerTest.h"
#include "support/TestRace.h"
#include "ui/popups/PopupManager.h"
#include "ui/settings/SettingRows.h"
#include "ui/settings/SettingsApplyController.h"
#include "ui/settings/SettingsItemController.h"
#include "ui/settings/SettingsManager.h"

#include <filesystem>

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class OptionsMenu : public PlayerTest {
protected:
    void Open() {
        OpenScene("mainmenu");
        Frames(30);
        popup = PopupManager::Instance()->OpenPopup("Settings");
        Frames(30);
    }

    Ref<SceneObject> RowOf(std::string_view id) const { return popup->object->Find(id); }
    void Step(std::string_view id, std::string_view button) const {
        RowOf(id)->Find(button)->Get<Button>()->clicked.Raise();
    }

    /// Starts anew from what is on the disk now, without all that an orderly end would save.
    void KillAndStart() {
        const std::filesystem::path folder = Program::Options().dataFolder, copy = ScratchFolder() + "/copy";
        std::filesystem::copy(folder, copy, std::filesystem::copy_options::recursive);
        Settings::Open(ScratchFolder() + "/elsewhere");
        std::filesystem::remove_all(folder);
        std::filesystem::rename(copy, folder);
        SoundManager::masterVolume = 1;
        StartGame(port);
    }

    Ref<PopupController> popup;
};

TEST_F(OptionsMenu, ChangesTakeEffectAtOnceAndOutlastAKill) {
    LogIn();
    Open();
    Finger().Tap(RowOf("MASTER_VOLUME")->Find("Slider"));
    RowOf("MUSIC_VOLUME")->InChildren<Slider>()->SetValue(0.2f);
    RowOf("SFX_VOLUME")->InChildren<Slider>()->SetValue(0.8f);
    RowOf("ANTI_ALIASING")->InChildren<Toggle>()->SetOn(false);
    Step("RESOLUTION", "Less");
    Step("RESOLUTION", "Less");
    Step("TEXTURE_QUALITY", "Less");
    Step("CAMERA_SHAKE", "More");
    Step("LANGUAGE", "More");
    Input::FeedGravity({0, -1, 0});
    Frames();
    Step("CONTROL_TYPE", "More");
    Frames();
    EXPECT_TRUE(Display::Shows("СРЕДН."));

    for (const char* when : {"at once", "after a kill"}) {
        SCOPED_TRACE(when);
        EXPECT_NEAR(SoundManager::GetVolume(), 0.4f, 0.01f);
        EXPECT_NEAR(MusicManager::Instance()->GetVolume(), 0.1f, 0.01f);
        EXPECT_EQ(Screen::Size(), (Vec2{640, 360}));
        EXPECT_EQ(Screen::Multisampling(), 1);
        EXPECT_EQ(Screen::TextureHalvings(), 1);
        EXPECT_EQ(Texts::Language(), "ru");
        EXPECT_TRUE(SettingsManager::GetSetting("CAMERA_SHAKE")->IsSelected("MEDIUM"));
        EXPECT_EQ(SettingsManager::GetSetting("CONTROL_TYPE")->CurrentSelection(), 1);
        KillAndStart();
    }
}

TEST_F(OptionsMenu, AKeyFillsTheScreenWhichIsRemembered) {
    LogIn();
    Open();
    const Ref<Toggle> toggle = RowOf("FULL_SCREEN")->InChildren<Toggle>();
    for (const bool full : {true, false, true}) {
        Display::Press(Key::F11);
        EXPECT_EQ(Screen::IsFull(), full);
        EXPECT_EQ(toggle->IsOn(), full);
    }
    KillAndStart();
    EXPECT_TRUE(Screen::IsFull());
}

TEST_F(OptionsMenu, TiltNeedsAGyroscopeAndBringsItsOwnRow) {
    LogIn();
    Open();
    std::vector<std::string> changed;
    SettingsManager::OnSettingChanged.Add(this, [&](const std::string& id) { changed.push_back(id); });
    Step("CONTROL_TYPE", "Less");
    Step("CONTROL_TYPE", "More");
    Frames(20);
    EXPECT_THAT(changed, ElementsAre());
    EXPECT_THAT(Display::Words(), testing::Contains(HasSubstr("work without:\na gyroscope.")));
    EXPECT_FALSE(RowOf("CONTROL_TILT_SENSITIVITY")->ActiveSelf());

    Input::FeedGravity({0, -1, 0});
    Frames();
    Step("CONTROL_TYPE", "More");
    EXPECT_THAT(changed, ElementsAre("CONTROL_TYPE"));
    EXPECT_TRUE(RowOf("CONTROL_TILT_SENSITIVITY")->ActiveSelf());
    EXPECT_TRUE(RowOf("CONTROL_PICTURE")->Find("Tilt")->ActiveSelf());
}

TEST_F(OptionsMenu, OffersOnlyTheLinksOfTheGameDataAndStoresEveryEntryAtClosing) {
    ChangeGameData([](Json& data) {
        data.Set("Links", Json::Object({{"SupportEmail", "help@vantor.test"}, {"Twitter", "https://vantor.test"}}));
    });
    LogIn();
    Open();
    EXPECT_TRUE(RowOf("SUPPORT"));
    EXPECT_FALSE(RowOf("PRIVACY_POLICY"));
    EXPECT_EQ(RowOf("SOCIAL")->ChildCount(), 1);
    EXPECT_THAT(SettingsItemController::GetSupportMailContent(),
                testing::StartsWith(fmt::format(
                    "mailto:help@vantor.test?subject=Vantor%20Support%20Request%20%23{}&body=Write", User::Me()->Id)));

    PopupManager::Instance()->ClosePopup(true);
    Frames(30);
    EXPECT_THAT(Settings::Text("GameSettings"),
                testing::AllOf(HasSubstr(R"("HAPTICS":{"toggleValue":true})"), HasSubstr(R"("SUPPORT":{})")));
}

using SettingRows = GameTest;

TEST_F(SettingRows, SelectionsLoopAndSlidersSnap) {
    const Ref<SceneObject> rows = CreateFromJson(
        R"({"use": "Ui/Screen", "children": [{"use": "Ui/SelectionSetting"}, {"use": "Ui/SliderSetting"}]})");
    const Ref<SelectionSettingController> selection = rows->InChildren<SelectionSettingController>();
    selection->Init("Mode", {"a", "b", "c"}, 2);
    selection->OnNextButton();
    EXPECT_EQ(selection->GetSelection(), "a");
    selection->Select("absent");
    EXPECT_EQ(selection->GetSelection(), "c");

    rows->InChildren<SliderSettingController>()->Init("Laps", 1, 5, 2, true);
    rows->InChildren<Slider>()->SetValue(3.6f);
    EXPECT_EQ(rows->InChildren<Slider>()->Value(), 4);
    EXPECT_TRUE(Display::Shows("4"));
}

TEST_F(SettingRows, APictureCanTakeThePlaceOfTheText) {
    const Ref<SceneObject> row = CreateFromJson(R"({"use": "Ui/Screen", "children": [{"use": "Ui/SelectionSetting",
        "set": {"SelectionSettingController.image": "Picture"}, "children": [{"name": "Picture", "rect": {}}]}]})");
    const Ref<SelectionSettingController> selection = row->InChildren<SelectionSettingController>();
    selection->Init("Mode", {"a"}, 0);
    for (const bool pictured : {true, false}) {
        selection->ToggleImage(pictured);
        EXPECT_EQ(row->Find("Picture")->ActiveSelf(), pictured);
        EXPECT_EQ(Display::Shows("a"), !pictured);
    }
}

using StoredSettings = GameTest;

TEST_F(StoredSettings, KeepTheirDefaultsAndTellOfEveryChangeOnceItIsInForce) {
    std::vector<std::string> applied;
    SettingsApplyController::OnSettingsApplied.Add(
        this, [&](const std::string& id) { applied.push_back(id + " " + Texts::Language()); });
    ASSERT_TRUE(SettingsManager::Instance()->SettingsLoaded());
    Setting& music = *SettingsManager::GetSetting("MUSIC_VOLUME");
    Setting& language = *SettingsManager::GetSetting("LANGUAGE");
    Setting& emotes = *SettingsManager::GetSetting("SHOW_EMOTES");
    music.SetSliderValue(0.1f);
    language.SetCurrentSelection(1);
    emotes.SetToggleValue(false);
    for (const Setting* setting : {&music, &language, &emotes})
        SettingsManager::UpdateSetting(*setting);
    EXPECT_THAT(applied, ElementsAre("MUSIC_VOLUME en", "LANGUAGE ru", "SHOW_EMOTES ru"));

    EXPECT_EQ(music.SliderDefaultValue(), 0.6f);
    EXPECT_EQ(music.SlidersType(), Setting::SliderType::FLOAT);
    EXPECT_EQ(music.SliderDecimalCount(), 0);
    EXPECT_EQ(music.SelectionDefaultValue(), -1);
    EXPECT_EQ(language.SelectionDefaultValue(), 0);
    EXPECT_TRUE(emotes.ToggleDefaultValue());
    ASSERT_TRUE(Texts::SetLanguage("en"));
}

struct CountingHaptics : Haptics {
    void PlayPreset(Device::Haptic) override { ++presets; }
    void PlayContinuous(Device::Vibration, Device::Haptic) override { ++continuous; }

    int presets = 0, continuous = 0;
};

using Vibration = GameTest;

TEST_F(Vibration, IsFeltOnlyInARaceAndWhileItIsWanted) {
    const auto motor = std::make_shared<CountingHaptics>();
    Services::haptics = motor;
    HapticsManager::PlayHaptic(ZestHapticType::OpenChest);
    TestRace::Load(TestRace::Short(0));
    HapticsManager::PlayHaptic(ZestHapticType::Shoot);
    TestRace::Start();
    HapticsManager::PlayHaptic(ZestHapticType::Boost);
    HapticsManager::PlayHaptic(ZestHapticType::Hazard);
    SettingsManager::GetSetting("HAPTICS")->SetToggleValue(false);
    HapticsManager::PlayHaptic(ZestHapticType::Hazard);
    EXPECT_EQ(motor->presets, 1);
    EXPECT_EQ(motor->continuous, 1);
}

} // namespace
