// Waits while the game is closed, hands its reminders to the desktop, and starts the game again when one is clicked.

#include "reminders/Desktop.h"
#include "reminders/Waiting.h"

#include <algorithm>
#include <csignal>
#include <ctime>
#include <fstream>
#include <iterator>

namespace {

/// What is due later waits for the game's next start.
constexpr std::int64_t longestAhead = 24 * 60 * 60;
/// How long the last one can be clicked.
constexpr std::int64_t longestOpen = 60 * 60;
/// A machine that was asleep is noticed after that many seconds.
constexpr std::int64_t longestSleep = 60;

volatile std::sig_atomic_t isEndWanted = 0;

/// Those of the next day, the first one last.
std::vector<Reminder> ReadDue(const std::filesystem::path& dataFolder) {
    std::ifstream file(dataFolder / Reminder::fileName);
    std::vector<Reminder> reminders =
        Reminder::Read(std::string(std::istreambuf_iterator<char>(file), std::istreambuf_iterator<char>()));
    const std::int64_t now = std::time(nullptr);
    std::erase_if(reminders, [=](const Reminder& each) { return each.due < now || each.due > now + longestAhead; });
    std::ranges::sort(reminders, std::greater(), &Reminder::due);
    return reminders;
}

/// The id of the reminder that was clicked, if any was.
std::optional<int> Remind(std::vector<Reminder> reminders) {
    Desktop desktop;
    const std::int64_t end = reminders.front().due + longestOpen;
    while (!isEndWanted && std::time(nullptr) < end && (!reminders.empty() || desktop.IsAnyOpen())) {
        for (; !reminders.empty() && reminders.back().due <= std::time(nullptr); reminders.pop_back())
            if (!desktop.Show(reminders.back()))
                return std::nullopt;
        const std::int64_t next = reminders.empty() ? end : reminders.back().due;
        const std::int64_t wait = std::clamp<std::int64_t>(next - std::time(nullptr), 0, longestSleep);
        if (const std::optional<int> clicked = desktop.AwaitClick(std::chrono::seconds(wait)))
            return clicked;
    }
    desktop.CloseAll();
    return std::nullopt;
}

} // namespace

/// Takes the data folder, then the command that starts the game.
int main(int count, char** values) {
    if (count < 3)
        return 2;
    // It is only let through while the program waits for a click.
    sigset_t ending;
    sigemptyset(&ending);
    sigaddset(&ending, SIGTERM);
    sigprocmask(SIG_BLOCK, &ending, nullptr);
    std::signal(SIGTERM, [](int) { isEndWanted = 1; });

    const std::filesystem::path dataFolder = values[1];
    std::vector<Reminder> reminders = ReadDue(dataFolder);
    std::optional<Waiting> waiting = reminders.empty() ? std::nullopt : Waiting::Begin(dataFolder);
    const std::optional<int> clicked = waiting ? Remind(std::move(reminders)) : std::nullopt;
    if (!clicked)
        return 0;

    // The game is about to end whoever still waits.
    waiting.reset();
    sigprocmask(SIG_UNBLOCK, &ending, nullptr);
    std::string id = std::to_string(*clicked);
    std::vector<char*> command(values + 2, values + count);
    char option[] = "--opened-from";
    command.insert(command.end(), {option, id.data(), nullptr});
    execvp(command[0], command.data());
    return 1;
}
