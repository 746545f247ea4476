/*
 * Runs the real script in a temporary folder with two small bash programs in the places of the
 * game and the server. Start returns once the script is ready for signals; a test then signals it
 * and reads from the file ended which programs have finished, in order.
 */
#include "engine/base/Files.h"

#include <csignal>
#include <filesystem>
#include <fmt/core.h>
#include <fstream>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace {

namespace fs = std::filesystem;

/// The script `play` beside a game and a server that only note their end.
class PlayScript : public testing::Test {
protected:
    PlayScript() {
        // Resolving content beside the test program leads to the checkout even where content is a
        // link.
        const fs::path checkout =
            fs::canonical(fs::canonical("/proc/self/exe").parent_path() / "content").parent_path();
        fs::create_directories(folder / "tools");
        fs::create_directories(folder / "build");
        fs::copy_file(checkout / "play", folder / "play");
        // Both functions do nothing, so calling them neither installs nor builds.
        Files::Write(folder / "tools/setup.sh", "install_packages() { :; }\nbuild() { :; }\n");
        for (const fs::path& program : {game, server}) {
            // The trap is set before the -runs file appears, so a program that is seen to run can
            // already note its end. Bash runs a trap only after the current command returns, hence
            // the short sleep. INT isn't trapped: a program that it ended would leave no line.
            Files::Write(program, "#!/usr/bin/env bash\n"
                                  "trap 'echo \"${0##*/}\" >>\"${0%/*}/../ended\"; exit' TERM HUP\n"
                                  "echo 127.0.0.1:1\n"
                                  "touch \"$0-runs\"\n"
                                  "while [[ -f $0 ]]; do sleep 0.01; done\n");
            fs::permissions(program, fs::perms::owner_all);
        }
    }
    // This also ends programs that a failed test left running, since they loop only while their
    // own file exists.
    ~PlayScript() override { fs::remove_all(folder); }

    /// False if it takes far too long.
    static bool Await(const std::function<bool()>& condition) {
        constexpr std::chrono::milliseconds pace(5);
        for (auto waited = pace; !condition(); waited += pace) {
            if (waited > std::chrono::minutes(1))
                return false;
            std::this_thread::sleep_for(pace);
        }
        return true;
    }

    /// In a group of its own, as a terminal starts it.
    pid_t Start() const {
        const pid_t script = fork();
        if (script == 0) {
            // The group takes the script's process id, so a signal to the group reaches the script
            // and its children but not the test.
            setpgid(0, 0);
            const std::string path = folder / "play", data = folder / "data";
            execl(path.c_str(), path.c_str(), "--data", data.c_str(), "--no-reminders", nullptr);
            // Reached only if execl fails. Unlike exit, _exit doesn't run the exit handlers that
            // the child has inherited from the test program.
            _exit(1);
        }
        // Once the game runs, the script sleeps as soon as it is ready for signals.
        Await([&] {
            // In this file the state follows the name in brackets, and S means sleeping.
            return fs::exists(game.string() + "-runs") && Read(fmt::format("/proc/{}/stat", script)).contains(") S ");
        });
        return script;
    }

    static std::string Read(const fs::path& path) {
        std::ifstream file(path);
        return {std::istreambuf_iterator(file), {}};
    }

    // The process id keeps test programs that run at the same time out of each other's folders.
    const fs::path folder = fs::temp_directory_path() / fmt::format("play-{}", getpid());
    const fs::path game = folder / "build/vantor", server = folder / "build/vantor-server";
    const fs::path ended = folder / "ended";
};

TEST_F(PlayScript, EndsTheGameBeforeTheServerThatItSavesTo) {
    struct Case {
        const char* name;
        int signal;
        bool reachesAll;
    };
    for (const Case& each :
         {Case{"kill", SIGTERM, false}, {"Ctrl+C", SIGINT, true}, {"a closed terminal", SIGHUP, true}}) {
        const pid_t script = Start();
        // A negative id sends the signal to the whole group, as a terminal does; a plain kill
        // reaches the script alone.
        kill(each.reachesAll ? -script : script, each.signal);
        waitpid(script, nullptr, 0);
        // There is no waiting here: both lines must be written by the time the script itself has
        // ended.
        EXPECT_EQ(Read(ended), "vantor\nvantor-server\n") << each.name;
        // A -runs file left from this case would let the next Start return too early, and old
        // lines in ended would spoil the comparison.
        fs::remove(ended);
        fs::remove(game.string() + "-runs");
    }
}

TEST_F(PlayScript, LeavesNothingBehindWhenItIsKilled) {
    const pid_t script = Start();
    kill(script, SIGKILL);
    waitpid(script, nullptr, 0);
    // SIGKILL can't be caught, so the script has no chance to keep an order. Only the length is
    // compared, 7 + 14 = 21 bytes, which either order gives, and the programs may end after the
    // script.
    EXPECT_TRUE(Await([&] { return Read(ended).size() == std::string_view("vantor\nvantor-server\n").size(); }));
}

} // namespace
