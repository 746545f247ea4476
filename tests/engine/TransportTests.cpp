#include "engine/transport/Http.h"
#include "engine/transport/TcpSocket.h"
#include "support/EngineTest.h"
#include "support/Loopback.h"

#include <fmt/core.h>
#include <sys/socket.h>

namespace {

using namespace testing;
using Outcome = HttpAnswer::Outcome;
using Transport = EngineTest;

HttpAnswer Await(HttpCall call) {
    std::optional<HttpAnswer> answer;
    Http::Send(std::move(call), [&](HttpAnswer arrived) { answer = std::move(arrived); });
    EXPECT_TRUE(RunUntilReally([&] { return answer.has_value(); }));
    return answer.value();
}

std::string UrlOf(int port) {
    return fmt::format("http://127.0.0.1:{}/", port);
}

/// Reads on for as long as it can, and notes all that happens to it.
class NotingSocket : public TcpSocket {
public:
    ~NotingSocket() override { Close(); }

    bool Await(std::string_view note) const {
        return RunUntilReally([&] { return Notes().contains(note); });
    }

    std::string Notes() const {
        const std::lock_guard lock(mutex);
        return notes;
    }

private:
    void OnConnected(SocketError error) override {
        Note("connected", error);
        Read();
    }
    void OnRead(Bytes data, SocketError error) override {
        Note(AsText(data), error);
        if (!error)
            Read();
    }
    void OnWritten(SocketError error) override { Note("written", error); }

    void Note(std::string_view success, const SocketError& error) {
        const std::string_view outcomes[] = {success, "connect failed", "closed by peer", "other error"};
        const std::lock_guard lock(mutex);
        notes += fmt::format("{};", outcomes[std::to_underlying(error.kind)]);
    }

    mutable std::mutex mutex;
    std::string notes;
};

} // namespace

TEST_F(Transport, HttpSendsAndReturnsExactlyWhatIsGiven) {
    const ScriptedHttpServer server([](const std::string&) {
        return ScriptedHttpServer::Reply(409, "not inflated", "content-encoding: gzip\r\nX-Twice: 1\r\nx-twice: 2\r\n");
    });
    const std::string body(2'000'000, 'b');
    const HttpAnswer answer =
        Await({"POST", server.Url("/a/../b%2f?c=d"), {{"x-one", "{\"a\": 1}"}, {"x-none", ""}}, ToBytes(body)});

    const std::string head = fmt::format("POST /a/../b%2f?c=d HTTP/1.1\r\nHost: 127.0.0.1:{}\r\nx-one: {{\"a\": 1}}\r\n"
                                         "x-none:\r\nContent-Length: 2000000\r\n\r\n",
                                         server.Port());
    EXPECT_EQ(server.Requests().at(0).substr(0, head.size()), head);
    EXPECT_TRUE(server.Requests().at(0) == head + body);
    EXPECT_EQ(answer.outcome, Outcome::Answered);
    EXPECT_EQ(answer.status, 409);
    EXPECT_EQ(AsText(answer.body), "not inflated");
    EXPECT_EQ(answer.headers.Get("X-TWICE"), "1");
}

TEST_F(Transport, HttpTellsItsFailuresApart) {
    const int closedPort = LoopbackListener().Port();
    EXPECT_EQ(Await({.url = UrlOf(closedPort)}).outcome, Outcome::NoAnswer);
    EXPECT_EQ(Await({.url = "file:///etc/hostname"}).outcome, Outcome::NoAnswer);

    const LoopbackListener silent;
    EXPECT_EQ(Await({.url = UrlOf(silent.Port()), .seconds = 0.05f}).outcome, Outcome::TimedOut);

    const ScriptedHttpServer cutOff(
        [](const std::string&) { return "HTTP/1.1 200 OK\r\nContent-Length: 9\r\n\r\nab"; });
    EXPECT_EQ(Await({.url = cutOff.Url("/")}).outcome, Outcome::Broken);
}

TEST_F(Transport, HttpFollowsRedirectsButKeepsTheAuthorizationFromOtherHosts) {
    const ScriptedHttpServer other([](const std::string&) { return ScriptedHttpServer::Reply(200, "there"); });
    const ScriptedHttpServer first([&](const std::string& request) {
        const std::string target =
            request.contains("/loop") ? "/loop" : fmt::format("http://localhost:{}/", other.Port());
        return ScriptedHttpServer::Reply(302, "moved", "Location: " + target + "\r\n");
    });
    const HttpAnswer answer = Await({.url = first.Url("/"), .headers = {{"authorization", "secret"}}});
    EXPECT_EQ(AsText(answer.body), "there");
    EXPECT_FALSE(answer.headers.Find("Location"));
    EXPECT_THAT(first.Requests(), ElementsAre(HasSubstr("secret")));
    EXPECT_THAT(other.Requests(), ElementsAre(Not(HasSubstr("secret"))));

    EXPECT_NE(Await({.url = first.Url("/loop")}).outcome, Outcome::Answered);
    EXPECT_EQ(first.Requests().size(), 1u + 4u);
}

TEST_F(Transport, HttpKeepsConnectionsAndLetsNoCallWaitForAnother) {
    const LoopbackListener silent;
    Http::Send({.url = UrlOf(silent.Port())}, [](HttpAnswer) { ADD_FAILURE() << "it outlived the engine"; });

    const LoopbackListener listener;
    const std::jthread answering([&] {
        const Descriptor only = listener.Accept();
        for (int count = 0; count < 2 && !LoopbackListener::Receive(only).empty(); ++count)
            LoopbackListener::Send(only, "HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n");
    });
    EXPECT_EQ(Await({.url = UrlOf(listener.Port())}).status, 200);
    EXPECT_EQ(Await({.url = UrlOf(listener.Port())}).status, 200);
}

TEST_F(Transport, TcpWritesInOrderEvenBeforeItIsConnected) {
    const LoopbackListener listener;
    const std::string large(1'000'000, 'x');
    NotingSocket socket;
    socket.Write(ToBytes(large));
    socket.Write(ToBytes("end"));
    socket.Connect("127.0.0.1", listener.Port());

    Descriptor peer = listener.Accept();
    std::string received;
    while (!received.ends_with("end"))
        received += LoopbackListener::Receive(peer);
    EXPECT_TRUE(received == large + "end");
    LoopbackListener::Send(peer, "hello");
    peer = {};
    ASSERT_TRUE(socket.Await("closed by peer"));
    EXPECT_EQ(socket.Notes(), "connected;written;written;hello;closed by peer;");

    // The first write provokes the reset, a later one meets it: an error, and no signal.
    EXPECT_TRUE(RunUntilReally([&] {
        socket.Write(ToBytes("late"));
        return socket.Notes().contains("other error");
    }));
}

TEST_F(Transport, TcpTellsItsEndsApart) {
    NotingSocket refused;
    const int closedPort = LoopbackListener().Port();
    refused.Connect("127.0.0.1", closedPort);
    EXPECT_TRUE(refused.Await("connect failed"));

    const LoopbackListener listener;
    NotingSocket closedHere;
    closedHere.Connect("127.0.0.1", listener.Port());
    const Descriptor watching = listener.Accept();
    ASSERT_TRUE(closedHere.Await("connected"));
    closedHere.Close();
    EXPECT_EQ(LoopbackListener::Receive(watching), "");
    EXPECT_EQ(closedHere.Notes(), "connected;");

    NotingSocket reset;
    reset.Connect("127.0.0.1", listener.Port());
    Descriptor rude = listener.Accept();
    ASSERT_TRUE(reset.Await("connected"));
    const linger abort{1, 0};
    setsockopt(rude.Number(), SOL_SOCKET, SO_LINGER, &abort, sizeof abort);
    rude = {};
    EXPECT_TRUE(reset.Await("other error"));
}

TEST_F(Transport, LooksUpAndEchoes) {
    EXPECT_EQ(Net::LookUp("localhost").address, "127.0.0.1");
    EXPECT_EQ(Net::LookUp("10.0.0.7").address, "10.0.0.7");
    EXPECT_EQ(Net::LookUp("").outcome, Net::Found::Outcome::Error);

    std::optional<float> here, nowhere;
    Net::Echo("127.0.0.1", [&](float milliseconds) { here = milliseconds; });
    Net::Echo("no address", [&](float milliseconds) { nowhere = milliseconds; });
    ASSERT_TRUE(RunUntilReally([&] { return here && nowhere; }));
    EXPECT_GE(*here, 0);
    EXPECT_LT(*nowhere, 0);
}
