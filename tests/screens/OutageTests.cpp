/*
 * Compares what the menu shows after outages of the server with what it showed before them. The
 * test records a usual look at the listed screens, restarts the game so that the server stops at
 * login, and then lets outages and returns alternate while it wanders through the menu. After each
 * return it looks around again and reports what is missing.
 */
#include "engine/base/Random.h"
#include "engine/interface/controls/Control.h"
#include "engine/scene/Scenes.h"
#include "localserver/store/Transaction.h"
#include "support/Display.h"
#include "support/MenuTest.h"
#include "support/SteppedConnection.h"
#include "ui/menu/MenuStateController.h"
#include "ui/popups/PopupManager.h"

#include <algorithm>
#include <cctype>

namespace {

constexpr int framesPerSecond = 50;
constexpr const char* screens[] = {"ARENA_VIEW",       "CAREER_CUPS", "CHARACTER_MENU", "CLAN_CHAT",   "CLAN_MENU",
                                   "CLAN_MENU_INFO",   "CUSTOM_RACE", "GARAGE",         "INVITES",     "MULTIPLAYER",
                                   "CLAN_MENU_SEARCH", "SHOP",        "TIME_TRIAL",     "SINGLE_RACE", "ZEST_PASS"};

/// The server is away as soon as the player has logged in, and again and again while they look around in the menu. Ten
/// seconds after its return all must be as it would have been.
class Outages : public MenuTest, public testing::WithParamInterface<int> {
protected:
    using Look = std::set<std::string>;

    /// All that is written, but for amounts and times, and each button that is switched on.
    static Look LookAt(const char* screen) {
        // Gives the screen a second to open and another after closing any popup over it. Words
        // with a digit are left out, as amounts and times may rightly differ between two looks.
        EXPECT_EQ(Open(screen), screen);
        Frames(framesPerSecond);
        PopupManager::Instance()->ClosePopup(true);
        Frames(framesPerSecond);
        Look look;
        for (const std::string& words : Display::Words())
            if (std::ranges::none_of(words, [](unsigned char each) { return std::isdigit(each); }))
                look.insert(words);
        for (const Ref<Control>& each : Scenes::FindAll<Control>())
            if (each->IsActiveAndEnabled() && each->IsInteractable())
                look.insert(each->object->Path());
        return look;
    }

    static std::map<std::string, Look> LookAround() {
        std::map<std::string, Look> looks;
        for (const char* screen : screens)
            looks[screen] = LookAt(screen);
        return looks;
    }

    void StartAsTheServerGoes() {
        StartGame(port);
        SteppedConnection::Install(0);
        // The listener stops the server in the very moment of login. It must be removed
        // afterwards, or the next login after the server's return would stop it again.
        const Listener atLogin = Backend::OnLogin.Add([this](bool) { StopServer(); });
        ASSERT_TRUE(AwaitLogin());
        Backend::OnLogin.Remove(atLogin);
        ASSERT_TRUE(OpenScene("mainmenu"));
    }

    void WanderAbout(int frames) {
        while (frames > 0) {
            // A stay lasts less than two seconds, and the last one is cut so that the frames add
            // up exactly. The index relies on Int leaving out its upper end.
            const int stay = random.Int(1, 2 * framesPerSecond);
            MenuStateController::OpenMenu(screens[random.Int(0, std::ssize(screens))]);
            Frames(std::min(stay, frames));
            frames -= stay;
        }
    }

    // Seeded with the test's parameter, so a failing run can be repeated.
    Random random{std::uint64_t(GetParam())};
};

TEST_P(Outages, LeaveNoTrace) {
    EnterMenu([](Account& player) { player.SkillRating = 700; });
    server->Run([id = User::Me()->Id](ServerWorld& world) {
        world.Transact([&](Transaction& transaction) { FoundTeam(transaction, id); });
    });
    Refresh();
    // The first look takes away what is marked as new.
    LookAround();
    const std::map<std::string, Look> usual = LookAround();

    StartAsTheServerGoes();
    for (const int seconds : {2, 6, 30}) {
        WanderAbout(seconds * framesPerSecond);
        StartServer();
        Frames(10 * framesPerSecond);
        for (const auto& [screen, look] : LookAround()) {
            std::vector<std::string> missing;
            // Looks one way only: what was there before and is gone counts, what is new doesn't.
            // Both looks are sets and therefore sorted, as set_difference requires.
            std::ranges::set_difference(usual.at(screen), look, std::back_inserter(missing));
            EXPECT_THAT(missing, testing::IsEmpty()) << screen << " after " << seconds << " seconds";
        }
        // Lets the next outage begin at a random moment on a random screen.
        WanderAbout(random.Int(1, 2 * framesPerSecond));
        StopServer();
    }
    TakeErrors();
}

// Range leaves out its end, so the seeds are 1, 2 and 3.
INSTANTIATE_TEST_SUITE_P(Seeds, Outages, testing::Range(1, 4));

} // namespace
