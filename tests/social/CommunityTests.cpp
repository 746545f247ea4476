#include "engine/device/Device.h"
#include "engine/documents/Texts.h"
#include "engine/interface/controls/Button.h"
#include "engine/interface/text/Text.h"
#include "services/platform/LocalSignIn.h"
#include "services/platform/Services.h"
#include "social/profile/ProfileMenuController.h"
#include "startup/guards/GameReloadHandler.h"
#include "support/Display.h"
#include "support/MenuTest.h"
#include "ui/menu/MenuStateController.h"
#include "ui/popups/PopupManager.h"

namespace {

using testing::HasSubstr;

class Community : public MenuTest {
protected:
    static void OfferLink(Json& data) {
        data.Find("Rank")->Set("DiscordPopup", 621);
        data.Set("Links", Json::Object({{"Discord", "https://vantor.example/talk"}}));
    }

    bool HasClaimed() { return std::ranges::count(StoredPlayer().ClaimedChests, "discordJoin") > 0; }

    static std::string PopupText() { return PopupManager::Instance()->CurrentOpenPopup()->content->GetText(); }
};

} // namespace

TEST_F(Community, InvitesAPlayerOnceAndGivesAChestToWhoComesBack) {
    ChangeGameData(OfferLink);
    EnterMenu([](Account& player) { player.SkillRating = 620; });
    const auto comeHome = [] {
        Open("GARAGE");
        Open("MULTIPLAYER");
        Frames(150);
        return OpenPopupName();
    };
    EXPECT_EQ(comeHome(), "");
    ChangePlayer([](Account& player) { player.SkillRating = 621; });
    Refresh();
    EXPECT_EQ(comeHome(), "TextPopup");
    EXPECT_THAT(PopupText(), HasSubstr("240 <sprite=\"coins\""));
    Display::Press(Key::Escape);
    Frames(20);
    EXPECT_EQ(comeHome(), "");

    // From the settings it can be had later.
    Tap(Shown("People/Settings"));
    Frames(20);
    Shown("COMMUNITY")->Get<Button>()->clicked.Raise();
    Frames(20);
    ASSERT_EQ(OpenPopupName(), "TextPopup");
    Display::Answer(Key::Enter);
    EXPECT_FALSE(HasClaimed());
    Device::focusRegained.Raise();
    ASSERT_TRUE(RunUntilReally([&] { return HasClaimed(); }));
    EXPECT_EQ(Settle(), "CHEST_OPEN");
    GameReloadHandler::OnGameForegrounded.Raise();
    ASSERT_TRUE(RunUntilReally([] { return !Backend::Instance()->IsRequesting; }));
}

TEST_F(Community, IsNotOfferedWithoutALink) {
    EnterMenu([](Account& player) { player.SkillRating = 5000; });
    Open("GARAGE");
    Open("MULTIPLAYER");
    EXPECT_EQ(OpenPopupName(), "");
    Tap(Shown("People/Settings"));
    EXPECT_FALSE(Shown("COMMUNITY"));
}

TEST_F(Community, TheProfileOffersTheSignInOnlyWhereThereIsOne) {
    EnterMenu();
    ProfileMenuController::SetUser(User::Me());
    EXPECT_FALSE(Shown("SignIn"));
    PopupManager::Instance()->DestroyPopups();

    WriteContent("sign-in.json", R"({"id": "ada"})");
    Services::signIn = std::make_shared<LocalSignIn>(ScratchFolder() + "/content/sign-in.json");
    ProfileMenuController::SetUser(User::Me());
    Frames(60);
    EXPECT_EQ(TextOf("SignIn"), Texts::Of("BUTTON_LOGIN"));
    Tap(Shown("SignIn"));
    ASSERT_TRUE(RunUntilReally([] { return Services::signIn->IsAuthenticated(); }));
    ASSERT_TRUE(RunUntilReally([] { return Shown("SignIn") && TextOf("SignIn") == Texts::Of("BUTTON_LOGOUT"); }));
    Tap(Shown("SignIn"));
    EXPECT_FALSE(Services::signIn->IsAuthenticated());
}
