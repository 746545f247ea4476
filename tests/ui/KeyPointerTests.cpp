#include "backend/player/User.h"
#include "engine/assets/Assets.h"
#include "engine/device/Screen.h"
#include "engine/input/InputFeed.h"
#include "engine/interface/Ui.h"
#include "engine/interface/controls/Button.h"
#include "engine/interface/controls/Slider.h"
#include "engine/interface/controls/TextInput.h"
#include "garage/drivers/CharacterSelectionController.h"
#include "support/Display.h"
#include "support/Finger.h"
#include "support/GameTest.h"
#include "support/Goods.h"
#include "support/MenuTest.h"
#include "support/Pad.h"
#include "ui/keys/KeyPointer.h"
#include "ui/popups/PopupManager.h"

namespace {

using testing::ElementsAre;

std::string ChosenName() {
    const Ref<Control>& chosen = KeyPointer::Instance()->Chosen();
    return chosen ? chosen->object->name : "";
}

class PadInMenus : public MenuTest {
protected:
    /// As players do: they push towards what they want until it is framed.
    static void WalkTo(const Ref<SceneObject>& wanted) {
        for (int steps = 0;; ++steps) {
            const Ref<Control>& chosen = KeyPointer::Instance()->Chosen();
            if (chosen && chosen->object == wanted)
                return;
            ASSERT_LT(steps, 15) << wanted->name << " isn't found; now at " << ChosenName();
            const Vec2 way = Finger::On(wanted) - (chosen ? Finger::On(chosen->object) : Screen::Size() / 2);
            const bool isSideways = std::abs(way.x) > std::abs(way.y);
            Pad::PushStick(isSideways ? Vec2{Sign(way.x), 0} : Vec2{0, Sign(way.y)});
            Frames();
            Pad::PushStick({});
            Frames();
        }
    }

    static std::string Press(SDL_GameControllerButton button) {
        Pad::Press(button);
        Frames(15);
        return Settle();
    }
};

TEST_F(PadInMenus, FindsScreensPopupsAndTheWayBack) {
    EnterMenu();
    WalkTo(Shown("Garage"));
    EXPECT_EQ(Press(SDL_CONTROLLER_BUTTON_A), "GARAGE");
    EXPECT_EQ(Press(SDL_CONTROLLER_BUTTON_B), "MULTIPLAYER");
    WalkTo(Shown("People/Settings"));
    Press(SDL_CONTROLLER_BUTTON_A);
    EXPECT_EQ(OpenPopupName(), "Settings");

    const Ref<Slider> volume = Shown("MUSIC_VOLUME")->InChildren<Slider>();
    const float before = volume->Value();
    WalkTo(volume->object);
    Pad::Press(SDL_CONTROLLER_BUTTON_DPAD_LEFT);
    EXPECT_NEAR(volume->Value(), before - 0.1f, 0.001f);
    Press(SDL_CONTROLLER_BUTTON_B);
    EXPECT_EQ(OpenPopupName(), "");
}

TEST_F(PadInMenus, LeadsOnThroughTheFirstScreens) {
    constexpr auto a = SDL_CONTROLLER_BUTTON_A, up = SDL_CONTROLLER_BUTTON_DPAD_UP,
                   down = SDL_CONTROLLER_BUTTON_DPAD_DOWN, left = SDL_CONTROLLER_BUTTON_DPAD_LEFT;
    const struct {
        const char* popup;
        std::vector<SDL_GameControllerButton> presses;
    } cases[] = {{"ConsentPopup", {a, a}}, {"CharacterSelectionPopup", {up, up, a, down, left, a, down, a}}};
    std::vector<std::string> choices;
    CharacterSelectionController::CharacterAppearanceChanged.Add(this, [&](std::string id) { choices.push_back(id); });
    entry = Game::Entry::FromTheStart;
    EnterMenu([](Account& player) {
        player.Career = {{.CupId = 4, .TrackId = 0, .RewardBits = 7}};
        player.ClaimedChests = {"ftueLeagueChest1"};
        GiveChest(player, "ftueLeagueChest1");
    });
    for (const auto& [popup, presses] : cases) {
        PopupManager::Instance()->OpenPopup(popup);
        Frames(25);
        for (const SDL_GameControllerButton button : presses)
            Press(button);
        EXPECT_TRUE(RunUntil([&] { return OpenPopupName() != popup; }));
        PopupManager::Instance()->ClosePopup(true);
    }
    EXPECT_THAT(choices, ElementsAre("male", "female", "skin2"));

    ASSERT_TRUE(RunUntil([] { return ChosenName() == "ChestSlot0"; })) << "the lesson points at the chest";
    Finger().Tap(Shown("Garage"));
    Press(a);
    EXPECT_EQ(ChosenName(), "ChestSlot0") << "for who has touched the mouse meanwhile, too";
    Press(a);
    EXPECT_EQ(User::Me()->Chests.at(0).State, ChestState::OPENING);
}

TEST_F(PadInMenus, EscapeCancelsWhatIsTypedAndOnlyThenGoesBack) {
    EnterMenu();
    Open("CUSTOM_RACE_SETTINGS");
    const Ref<TextInput> name = Shown("RoomName")->InChildren<TextInput>();
    const std::string before = name->GetText();
    Finger().Tap(name->object);
    Input::FeedText("Hal");
    Frames();
    Display::Press(Key::Escape);
    EXPECT_EQ(name->GetText(), before);
    EXPECT_EQ(Settle(), "CUSTOM_RACE_SETTINGS");
    Display::Press(Key::Escape);
    EXPECT_NE(Settle(), "CUSTOM_RACE_SETTINGS");
}

using KeysInLists = GameTest;

TEST_F(KeysInLists, ScrollToTheEndBeforeTheyLeave) {
    const Ref<SceneObject> screen = CreateFromJson(R"({"use": "Ui/Screen", "children": [
        {"name": "Below", "use": "Ui/Button", "rect": {"anchoredPosition": [0, -300]}},
        {"name": "List", "use": "Ui/List", "rect": {"sizeDelta": [400, 300]}}]})");
    const Ref<SceneObject> content = screen->Find("List")->Find("Content");
    std::vector<std::string> pressed;
    for (int i = 0; i < 12; ++i) {
        const Ref<SceneObject> row = SceneObject::Create(Assets::Load<SceneObject>("Ui/Button"), content);
        row->name = std::to_string(i);
        row->Get<Button>()->clicked.Add(this, [&pressed, i] { pressed.push_back(std::to_string(i)); });
    }
    Frames(2);
    Input::FeedKey(Key::Up, true);
    ASSERT_TRUE(RunUntil([] { return ChosenName() == "0"; }));
    Input::FeedKey(Key::Up, false);
    std::vector<std::string> way;
    Input::FeedKey(Key::Down, true);
    ASSERT_TRUE(RunUntil([&] {
        if (way.empty() || way.back() != ChosenName())
            way.push_back(ChosenName());
        return ChosenName() == "Below";
    }));
    Input::FeedKey(Key::Down, false);
    EXPECT_THAT(way, ElementsAre("0", "1", "2", "3", "4", "5", "6", "7", "8", "9", "10", "11", "Below"));

    Display::Press(Key::Up);
    Display::Press(Key::Enter);
    Frames(2);
    EXPECT_THAT(pressed, ElementsAre("11"));
    Input::BeginTouch(0, {5, 5});
    Frames();
    EXPECT_EQ(ChosenName(), "");
}

} // namespace
