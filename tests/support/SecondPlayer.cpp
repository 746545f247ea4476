/*
 * Forks a copy of the test process and drives it over a socket pair, one JSON letter at a time.
 * `Run` turns a callable without captures into a plain function, `Call` sends its address with the
 * argument, and `Serve` runs it in the child and answers with a result or an error. `Call` blocks
 * until that answer comes, so the two processes take turns. `Begin` creates the child's engine, so
 * `TakeErrors` may only follow it.
 */
#include "support/SecondPlayer.h"

#include "app/Game.h"
#include "economy/offers/OfferController.h"
#include "engine/describe/Description.h"
#include "engine/transport/Net.h"
#include "net/servers/Hosts.h"
#include "support/EngineTest.h"
#include "support/Tutorials.h"

#include <csignal>
#include <sys/socket.h>
#include <sys/wait.h>

namespace {

/// In the second player's process.
std::optional<TestEngine> ownEngine;

void Tell(const Descriptor& line, const Json& letter) {
    const std::string text = letter.Text();
    send(line.Number(), text.data(), text.size(), MSG_NOSIGNAL);
}

/// Null when the other end is gone.
Json Listen(const Descriptor& line) {
    // Peeking with `MSG_TRUNC` gives the full length of the waiting packet and leaves it in the
    // queue, so the text below can be made to fit. This needs `SOCK_SEQPACKET`, which keeps each
    // letter a packet of its own.
    const ssize_t size = recv(line.Number(), nullptr, 0, MSG_PEEK | MSG_TRUNC);
    if (size <= 0)
        return {};
    std::string text(size, '\0');
    recv(line.Number(), text.data(), text.size(), 0);
    return Json::ParseOrThrow(text);
}

} // namespace

SecondPlayer::SecondPlayer() {
    int ends[2];
    if (socketpair(AF_UNIX, SOCK_SEQPACKET | SOCK_CLOEXEC, 0, ends) != 0 || (process = fork()) < 0)
        throw std::runtime_error("can't start a second player");
    // The child closes `ends[1]` and keeps `ends[0]`, the parent the reverse. If the child held
    // both, it would never see the end of the line when the parent goes.
    close(ends[process == 0]);
    line = Descriptor(ends[process != 0]);
    if (process == 0)
        Serve();
}

SecondPlayer::~SecondPlayer() {
    Kill();
}

void SecondPlayer::Kill() {
    isPlaying = false;
    // The exchange lets the destructor follow an explicit `Kill` without signalling a number that
    // may by then belong to another process. `waitpid` keeps the child from staying behind as a
    // zombie.
    if (const int child = std::exchange(process, 0)) {
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
    }
}

void SecondPlayer::Begin(const std::string& folder, int port) {
    const auto begin = [](const Json& given) {
        setenv("TMPDIR", given["folder"].AsText().c_str(), true);
        setenv("XDG_DATA_HOME", given["folder"].AsText().c_str(), true);
        ownEngine.emplace(ProgramOptions{.step = 0.02, .seed = 2});
        Net::patience = Net::lockstepPatience;
        Hosts::testHost = "localhost";
        Hosts::BackendPort = given["port"].As<int>();
        Game::Begin();
        MarkTutorialsSeen();
        // They would cover what a test presses.
        OfferController::Instance()->secondsToSettle = std::numeric_limits<float>::infinity();
    };
    Run(begin, Json::Object({{"folder", folder}, {"port", port}}));
    isPlaying = true;
}

std::vector<std::string> SecondPlayer::TakeErrors() {
    return Read<std::vector<std::string>>(Run([] { return Write(ownEngine->TakeErrors()); }));
}

// Both processes are the same program at the same addresses, so a function can be named by its address.
Json SecondPlayer::Call(Task task, const Json& argument) {
    Tell(line, Json::Object({{"task", reinterpret_cast<std::intptr_t>(task)}, {"argument", argument}}));
    const Json answer = Listen(line);
    if (!answer.Has("result"))
        throw std::runtime_error("the second player: " + answer.Get<std::string>("error", "its process has ended"));
    return answer["result"];
}

void SecondPlayer::Serve() {
    for (Json letter; !(letter = Listen(line)).IsNull();) {
        try {
            const auto task = reinterpret_cast<Task>(letter["task"].As<std::intptr_t>());
            Tell(line, Json::Object({{"result", task(letter["argument"])}}));
        } catch (const std::exception& error) {
            Tell(line, Json::Object({{"error", error.what()}}));
        }
    }
    // Leaves without the exit handlers and static destructors that the child has copied from the
    // parent's test run.
    _exit(EXIT_SUCCESS);
}
