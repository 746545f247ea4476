/*
 * Opens screens by name and checks how each looks in the languages that ScreenLook gives, then
 * tries the flaw finder itself on a screen built to have flaws. The constructor looks up a sample
 * for the name; the test applies its player part at login, then its world part on the server, and
 * then its open part, once for each language. Each language starts from a new menu, since the
 * checks click through choices and tabs and leave them changed.
 */
#include "engine/device/Screen.h"
#include "engine/documents/Texts.h"
#include "engine/interface/controls/Toggle.h"
#include "garage/panels/GarageTabGroup.h"
#include "screens/ScreenSamples.h"
#include "support/GameTest.h"
#include "support/PlayerTest.h"
#include "support/ScreenFlaws.h"
#include "support/ScreenLook.h"
#include "ui/keys/KeyPointer.h"
#include "ui/menu/MenuStateController.h"
#include "ui/menu/TabController.h"
#include "ui/popups/PopupManager.h"
#include "ui/popups/TopLayer.h"
#include "ui/settings/SettingRows.h"

namespace {

/// Long frames, since only where things come to rest matters.
constexpr double frameSeconds = 0.1;
// Twelve frames of 0.1 seconds give animations 1.2 seconds of game time to end.
constexpr int settlingFrames = 12;

class EveryScreen : public PlayerTest, public testing::WithParamInterface<std::string> {
protected:
    EveryScreen() : PlayerTest(Options()) {
        // A name without a sample keeps an empty one, whose parts are then skipped, so that the
        // name alone decides what opens.
        if (const auto found = ScreenSamples().find(GetParam()); found != ScreenSamples().end())
            sample = found->second;
    }

    static ProgramOptions Options() {
        ProgramOptions options = ScreenLook::Options();
        options.step = frameSeconds;
        return options;
    }

    static void Settle() {
        ScreenLook::Shrink();
        Frames(settlingFrames);
    }

    /// A new menu, or what code has written would stay in the last language.
    static void GoHome() {
        TopLayer::Instance()->Close();
        PopupManager::Instance()->DestroyPopups();
        MenuStateController::startMenuState = MenuStateController::defaultMenuState;
        ASSERT_TRUE(OpenScene("mainmenu"));
        Settle();
        PopupManager::Instance()->ClosePopup(true);
    }

    // The sample's own way goes first, then a popup of that name, then a menu state; the default
    // state needs nothing, as GoHome has just loaded it. A name with neither a popup nor a menu
    // template passes without a check that the right thing is open.
    void Open() const {
        const std::string& name = GetParam();
        const bool isPopup = PopupManager::HasTemplate(name);
        if (sample.open)
            sample.open();
        else if (isPopup)
            PopupManager::Instance()->OpenPopup(name);
        else if (name != MenuStateController::defaultMenuState)
            MenuStateController::OpenMenu(name);
        Settle();
        if (isPopup)
            ASSERT_TRUE(PopupManager::Instance()->IsPopupActiveWithName(name)) << "it needs a ScreenSample";
        else if (MenuStateController::HasTemplate(name))
            ASSERT_EQ(MenuStateController::Instance()->CurrentMenuState(), name) << "it needs a ScreenSample";
    }

    /// A popup is meant to cover what is behind it.
    static Ref<SceneObject> Foremost() {
        if (TopLayer::IsOpen())
            return TopLayer::Instance()->object;
        const PopupManager& popups = *PopupManager::Instance();
        return popups.IsPopupActive() ? popups.CurrentOpenPopup()->object
                                      : MenuStateController::Instance()->object->Root();
    }

    /// The names of buttons that lie free, but that a pad finds no way to.
    static std::set<std::string> OutOfPadsReach() {
        const auto next = [](const Ref<Control>& from, Vec2 way) {
            return KeyPointer::NextTo(from, way, Screen::Size() / 2);
        };
        // Without a control to start from, this asks where a pad begins. If there is no such
        // place, the loop stops at once and every button that can be pressed counts as missed.
        std::vector<Ref<Control>> found{next({}, {})};
        // The list grows while it is walked, which is why it goes by index: push_back may move the
        // elements. Each control enters once, so the search ends.
        for (std::size_t i = 0; i < found.size() && found[i]; ++i)
            for (const Vec2 way : {Vec2::right, Vec2::up, -Vec2::right, -Vec2::up})
                if (const Ref<Control> control = next(found[i], way);
                    control && std::ranges::count(found, control) == 0)
                    found.push_back(control);
        std::set<std::string> missed;
        for (const Ref<Control>& control : Scenes::FindAll<Control>())
            if (KeyPointer::CanPress(*control) && std::ranges::count(found, control) == 0)
                missed.insert(control->object->name);
        return missed;
    }

    // All rows step on together, so not every combination is seen. The test has already checked
    // the choices as they were at first; with any rows at all, steps 1 to 9 follow.
    static void LookAtOtherChoices() {
        constexpr int mostChoices = 10;
        const std::vector<Ref<SelectionSettingController>> rows =
            Foremost()->AllInChildren<SelectionSettingController>();
        for (int choice = 1; !rows.empty() && choice < mostChoices; ++choice) {
            for (const Ref<SelectionSettingController>& row : rows)
                row->OnNextButton();
            ScreenLook::Check(*Foremost(), fmt::format("{}-choice{}", GetParam(), choice));
        }
    }

    static void LookAtOtherTabs() {
        for (const Ref<Toggle>& tab : Foremost()->AllInChildren<Toggle>()) {
            // A tab switched on earlier may have changed the others, so each is asked just before
            // its turn. One that is on already is left out.
            if (!tab || !tab->Group() || tab->IsOn() || !tab->IsActiveAndEnabled() || !tab->IsInteractable())
                continue;
            tab->SetOn(true);
            Settle();
            ScreenLook::Check(*Foremost(), fmt::format("{}-tab{}", GetParam(), tab->object->SiblingIndex()));
        }
        // Not the garage's other views: a locked kart has no other tabs.
        if (GetParam() == "GARAGE") {
            const Ref<GarageTabGroup> tabs = Foremost()->InChildren<GarageTabGroup>();
            for (int index = 1; index < std::ssize(tabs->buttons); ++index) {
                tabs->SelectTab(index);
                Settle();
                ScreenLook::Check(*Foremost(), fmt::format("{}-tab{}", GetParam(), index));
            }
        }
        for (const Ref<TabItemController>& tab : Foremost()->AllInChildren<TabItemController>()) {
            tab->OnButtonPressed();
            Settle();
            ScreenLook::Check(*Foremost(), fmt::format("{}-tab{}", GetParam(), tab->object->SiblingIndex()));
        }
    }

    ScreenSample sample;
};

TEST_P(EveryScreen, IsWholeInEveryLanguageAndSize) {
    LogIn([this](Account& player) {
        player.SkillRating = 1240;
        player.Balance("coins") = 18'650;
        player.Balance("diamonds") = 320;
        // The sample comes last, so it can override the amounts above.
        if (sample.player)
            sample.player(player);
    });
    // The change is made on the server, and Refresh fetches it before any screen opens.
    if (sample.world) {
        server->Run([&, id = User::Me()->Id](ServerWorld& world) { sample.world(world, id); });
        Refresh();
    }
    for (const std::string& language : ScreenLook::Languages()) {
        Texts::SetLanguage(language);
        // A failed ASSERT only leaves the function it stands in; without this wrapper the test
        // would go on with the wrong screen.
        ASSERT_NO_FATAL_FAILURE(GoHome());
        ASSERT_NO_FATAL_FAILURE(Open());
        ScreenLook::Check(*Foremost(), GetParam());
        if (language == "en")
            EXPECT_THAT(OutOfPadsReach(), testing::IsEmpty());
        LookAtOtherChoices();
        LookAtOtherTabs();
    }
}

// The screen's name becomes part of the test's name, so GoogleTest needs it to be unique and made
// of letters, digits and underscores.
INSTANTIATE_TEST_SUITE_P(Screens, EveryScreen, testing::ValuesIn(NamesOfScreens()),
                         [](const auto& test) { return test.param; });

using ScreenFlaws = GameTest;

// The matcher allows exactly these five flaws, so Sound and Over must cause none. Under and Over
// have the same default place, and the later one covers the earlier. Full is 30 wide and reported
// as 10 too narrow, which means that its content needs 40.
TEST_F(ScreenFlaws, AreFoundEachByItsName) {
    const Ref<SceneObject> screen = CreateFromJson(R"({"name": "S", "use": "Ui/Screen", "children": [
        {"name": "Sound", "use": "Ui/Button", "text": "Sound", "rect": {"anchor": [0, 0]}},
        {"name": "Long", "use": "Ui/Label", "text": "Far too many words for it", "size": [60, 30]},
        {"name": "Edge", "use": "Ui/Label", "text": "Half out", "rect": {"anchoredPosition": [640, 0]}},
        {"name": "Away", "use": "Ui/IconButton", "rect": {"anchoredPosition": [0, 350]}},
        {"name": "Under", "use": "Ui/IconButton"}, {"name": "Over", "use": "Ui/IconButton"},
        {"name": "Full", "use": "Ui/Row", "size": [30, 40], "children": [{"use": "Ui/Icon"}]}]})");
    Frames();
    using testing::HasSubstr;
    EXPECT_THAT(FindFlaws(*screen), testing::UnorderedElementsAre(
                                        HasSubstr("Long runs out"), HasSubstr("Edge is cut"), HasSubstr("Away is off"),
                                        HasSubstr("Under is covered"), HasSubstr("Full is 10 too narrow")));
}

} // namespace
