#include "engine/base/Files.h"
#include "engine/time/Time.h"
#include "reminders/Desktop.h"
#include "services/notifications/LocalNotificationSender.h"
#include "services/platform/LocalNotifications.h"
#include "services/platform/Services.h"
#include "support/HubTest.h"

#include <dbus/dbus.h>
#include <sys/wait.h>

namespace {

namespace fs = std::filesystem;

class Reminders : public HubTest {
protected:
    static std::map<int, Reminder> Scheduled() {
        return std::static_pointer_cast<LocalNotifications>(Services::notifications)->Scheduled();
    }
    static std::int64_t SecondsUntil(const Reminder& reminder) {
        return reminder.due - Time::UtcNow().UnixMilliseconds() / 1000;
    }
    static LocalNotificationSender& Sender() { return *LocalNotificationSender::Instance(); }
};

TEST_F(Reminders, FollowTheChestThatIsReadyNextAndOutliveTheGame) {
    constexpr int chestReady = 0, comeBack = 300;
    EnterMenu([](Account& player) {
        GiveChest(player, "raceChestSmall", ChestState::OPENING, 3600);
        GiveChest(player, "raceChestLarge");
    });
    ASSERT_TRUE(Scheduled().contains(chestReady));
    EXPECT_NEAR(SecondsUntil(Scheduled().at(chestReady)), 3600, 5);
    EXPECT_EQ(Scheduled().at(chestReady).title, "Your chest is ready!");
    EXPECT_NEAR(SecondsUntil(Scheduled().at(comeBack)), 3 * 24 * 3600, 60);
    EXPECT_EQ(LocalNotifications(Program::Options().dataFolder).Scheduled().size(), Scheduled().size());

    PassTime(3700);
    Refresh();
    EXPECT_FALSE(Scheduled().contains(chestReady));
}

TEST_F(Reminders, OfAForgottenChestNameWhatItWaitsFor) {
    constexpr int unlock = 1, claim = 2;
    using enum ChestState;
    const auto chest = [](const char* source, ChestState state, int secondsLeft = 0) {
        BackendChest made;
        made.Source = source;
        made.State = state;
        made.SecondsLeft = secondsLeft;
        made.CanOpen = state == OPENING && secondsLeft == 0;
        return made;
    };
    const BackendChest waiting = chest("matchmaking", CLOSED);
    const std::pair<std::vector<BackendChest>, std::vector<int>> cases[] = {
        {{waiting}, {unlock}},
        {{waiting, chest("matchmaking", OPENING)}, {claim}},
        {{waiting, chest("matchmaking", OPENING, 60)}, {}},
        {{chest("shop", CLOSED)}, {}}};
    EnterMenu();
    for (const auto& [chests, reminders] : cases) {
        User::Me()->Chests = chests;
        EXPECT_EQ(Sender().ScheduleLeagueChestForgottenNotification(), !reminders.empty());
        std::vector<int> found;
        for (const int id : {unlock, claim})
            if (Scheduled().contains(id))
                found.push_back(id);
        EXPECT_EQ(found, reminders);
    }
}

TEST_F(Reminders, OfTheAllowanceOfTokensTellWhenItGrowsAndWhenItIsFull) {
    constexpr int available = 30, full = 31;
    EnterMenu([](Account& player) { player.Balance("zestPassFreeToken") = 0; });
    const BackendBalance tokens = *User::Me()->GetBalanceDef("zestPassFreeToken");
    const int refills = (tokens.MaxAmount + tokens.AmountPerUnit - 1) / tokens.AmountPerUnit;
    const auto plan = [] {
        Sender().ScheduleZestPassTokensAvailableNotification();
        Sender().ScheduleZestPassTokensFullNotification();
    };
    plan();
    const int period = tokens.HoursPerUnit * 3600;
    EXPECT_NEAR(SecondsUntil(Scheduled().at(available)), period, 60);
    EXPECT_NEAR(SecondsUntil(Scheduled().at(full)), refills * period, 60);
    User::Me()->ZestPassActive = true;
    plan();
    EXPECT_FALSE(Scheduled().contains(available) || Scheduled().contains(full));
}

TEST_F(Reminders, OfASeasonDependOnHowMuchOfItIsLeft) {
    constexpr int ending = 9, ended = 11, started = 12, fastChests = 5, extraCoins = 6;
    EnterMenu();
    // The weekend after the tests' first day, and the one after the next.
    ASSERT_TRUE(RunUntil([&] { return Scheduled().contains(fastChests) && Scheduled().contains(extraCoins); }));
    EXPECT_NEAR(SecondsUntil(Scheduled().at(fastChests)), 36 * 3600, 60);
    Sender().CancelNotification(extraCoins);
    for (const int id : {ending, ended, started})
        Sender().CancelNotification(id);
    Sender().ScheduleSeasonNotifications(Time::UtcNow().AddSeconds(10 * 3600), 4);
    EXPECT_FALSE(Scheduled().contains(ending));
    EXPECT_NEAR(SecondsUntil(Scheduled().at(ended)), 12 * 3600, 2);
    EXPECT_NEAR(SecondsUntil(Scheduled().at(started)), 34 * 3600, 2);
    EXPECT_EQ(Scheduled().at(started).title, "Season 5 has started!");
    Sender().ScheduleEventNotification("None", 60);
    Sender().ScheduleEventNotification("ExtraCoins", 60);
    EXPECT_TRUE(Scheduled().contains(extraCoins));
}

TEST_F(Reminders, TheOneThatWasClickedIsToldOnce) {
    std::vector<std::string> told;
    LocalNotificationSender::OnOpenedAppFromLocalNotification.Add(this, [&](std::string id) { told.push_back(id); });
    LocalNotifications::openedFrom = 7;
    EnterMenu();
    Open("GARAGE");
    EXPECT_THAT(told, testing::ElementsAre("7"));
}

/// A session bus of its own, and on it a desktop whose player clicks each notification at once.
class ClickingDesktop {
public:
    ClickingDesktop() {
        FILE* start = popen("dbus-daemon --session --fork --nopidfile --print-address=1 --print-pid=1", "r");
        char address[512] = {};
        if (start && fscanf(start, "%511s %d", address, &daemon) == 2)
            setenv("DBUS_SESSION_BUS_ADDRESS", address, 1);
        if (start)
            pclose(start);
        bus = dbus_bus_get_private(DBUS_BUS_SESSION, nullptr);
        if (bus)
            dbus_bus_request_name(bus, "org.freedesktop.Notifications", 0, nullptr);
    }
    ~ClickingDesktop() {
        if (bus) {
            dbus_connection_close(bus);
            dbus_connection_unref(bus);
        }
        unsetenv("DBUS_SESSION_BUS_ADDRESS");
        if (daemon)
            kill(daemon, SIGTERM);
    }

    bool IsThere() const { return bus != nullptr; }

    /// The title and body of what comes, until the condition holds.
    std::vector<std::string> ServeUntil(const std::function<bool()>& isDone) {
        std::vector<std::string> told;
        while (!isDone()) {
            dbus_connection_read_write(bus, 20);
            while (DBusMessage* message = dbus_connection_pop_message(bus)) {
                if (dbus_message_is_method_call(message, "org.freedesktop.Notifications", "Notify"))
                    Answer(message, told);
                dbus_message_unref(message);
            }
        }
        return told;
    }

private:
    void Answer(DBusMessage* call, std::vector<std::string>& told) {
        const char *name = "", *icon = "", *title = "", *body = "";
        dbus_uint32_t replaced = 0;
        const dbus_uint32_t number = 7;
        dbus_message_get_args(call, nullptr, DBUS_TYPE_STRING, &name, DBUS_TYPE_UINT32, &replaced, DBUS_TYPE_STRING,
                              &icon, DBUS_TYPE_STRING, &title, DBUS_TYPE_STRING, &body, DBUS_TYPE_INVALID);
        told.push_back(fmt::format("{}: {}", title, body));
        DBusMessage* reply = dbus_message_new_method_return(call);
        dbus_message_append_args(reply, DBUS_TYPE_UINT32, &number, DBUS_TYPE_INVALID);
        DBusMessage* click =
            dbus_message_new_signal("/org/freedesktop/Notifications", "org.freedesktop.Notifications", "ActionInvoked");
        const char* action = "default";
        dbus_message_append_args(click, DBUS_TYPE_UINT32, &number, DBUS_TYPE_STRING, &action, DBUS_TYPE_INVALID);
        for (DBusMessage* message : {reply, click}) {
            dbus_connection_send(bus, message, nullptr);
            dbus_message_unref(message);
        }
        dbus_connection_flush(bus);
    }

    int daemon = 0;
    DBusConnection* bus = nullptr;
};

TEST(WaitingProgram, TellsWhatFallsDueWhileTheGameIsClosedAndStartsItOnAClick) {
    const fs::path folder = fs::temp_directory_path() / fmt::format("reminders-{}", getpid());
    fs::create_directories(folder);
    ClickingDesktop desktop;
    ASSERT_TRUE(desktop.IsThere());
    const std::int64_t now = std::time(nullptr);
    Files::Write(folder / Reminder::fileName,
                 Reminder::Write({{.id = 3, .title = "Later", .due = now + 3 * 24 * 3600},
                                  {.id = 7, .title = "Chest", .body = "1 < 2", .due = now + 1}}));

    const std::string started = folder / "started";
    const std::string program = fs::canonical("/proc/self/exe").parent_path() / "vantor-reminders";
    const pid_t child = fork();
    if (child == 0) {
        execl(program.c_str(), program.c_str(), folder.c_str(), "/bin/sh", "-c", "echo \"$@\" > \"$0\"",
              started.c_str(), "--track", "Moon_Base", nullptr);
        _exit(1);
    }
    const auto told = desktop.ServeUntil([&] { return waitpid(child, nullptr, WNOHANG) == child; });
    EXPECT_THAT(told, testing::ElementsAre("Chest: 1 &lt; 2"));
    EXPECT_EQ(Files::ReadText(started), "--track Moon_Base --opened-from 7\n");
    fs::remove_all(folder);
}

} // namespace
