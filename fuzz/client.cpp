// Feeds mangled frames to a game that is in the middle of an online race. Each line of an input is one frame, and its
// first letter says of which kind: see `Feed`. The folder of the same name holds sound ones to begin with.

#include "app/Game.h"
#include "engine/base/Random.h"
#include "engine/base/Strings.h"
#include "net/game/GameHelper.h"
#include "net/transport/MultiplayerHelper.h"
#include "race/core/LevelManager.h"
#include "support/EngineTest.h"
#include "support/ScriptedConnection.h"

#include <ranges>

namespace {

/// Mangled commands wear a race out: they empty its room or end it.
constexpr int inputsInOneRace = 300;

class RacingClient {
public:
    RacingClient() {
        Log::leastPrinted = static_cast<LogKind>(std::to_underlying(LogKind::Exception) + 1);
        Game::Begin();
    }

    void Take(std::string_view input) {
        if (inputs++ % inputsInOneRace == 0 || !server->IsConnected())
            BeginRace();
        for (const auto line : std::views::split(input, '\n'))
            if (!line.empty())
                Feed(line.front(), ToBytes(std::string_view(line).substr(1)));
        TestEngine::Frames();
        server->TakeSent();
        engine.TakeErrors();
    }

    long frames = 0;

private:
    void BeginRace() {
        GameHelper::Instance()->Disconnect(DisconnectReason::GRACEFUL);
        TestEngine::RunUntil([] { return !LevelManager::Instance()->IsLoading(); });
        TestEngine::OpenScene("mainmenu");
        server = ScriptedConnection::EnterRace();
    }

    void Feed(char kind, Bytes payload) {
        ++frames;
        if (kind == 'C')
            server->Receive({std::move(payload), Message::Type::CommandPacket});
        else if (kind == 'P')
            server->Receive({std::move(payload), Message::Type::PingPacket});
        else if (kind == 'R')
            server->Receive(Message::Relay(std::move(payload)));
        else if (kind == 'K')
            server->Receive(Message::Relay(WithPresentTime(std::move(payload))));
        else
            server->DataReceived(payload);
        // At once, since a listener that throws would leave the rest for later frames.
        try {
            server->HandleEvents();
        } catch (const std::exception&) {
        }
    }

    /// A kart's state is only predicted from if it is newer than the last.
    static Bytes WithPresentTime(Bytes state) {
        MultiplayerHelper::BufferAddDouble(state, GameHelper::Instance()->ServerTimeTcpFixedTime());
        return state;
    }

    TestEngine engine;
    std::shared_ptr<ScriptedConnection> server;
    int inputs = 0;
};

std::optional<RacingClient> client;

} // namespace

extern "C" std::size_t LLVMFuzzerMutate(std::uint8_t* data, std::size_t size, std::size_t room);

// A frame of the game costs far more than a frame from the wire, so each input gets many manglings of its lines.
extern "C" std::size_t LLVMFuzzerCustomMutator(std::uint8_t* data, std::size_t size, std::size_t room, unsigned seed) {
    constexpr int linesInAnInput = 50;
    constexpr std::size_t growth = 16;
    Random random(seed);
    const std::vector<std::string_view> lines = Split(AsText({data, size}), '\n');
    std::string mangled;
    for (int count = 0; count < linesInAnInput && !lines.empty(); ++count) {
        Bytes line = ToBytes(lines[random.Int(0, static_cast<int>(lines.size()))]);
        const std::size_t length = line.size();
        line.resize(length + growth);
        // Some stay sound, or no mangled one would find a weapon in the world or a member in the room.
        line.resize(random.Int(0, 4) == 0 ? length : LLVMFuzzerMutate(line.data(), length, line.size()));
        mangled.append(AsText(line)).push_back('\n');
    }
    return mangled.copy(reinterpret_cast<char*>(data), room);
}

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    if (!client) {
        client.emplace();
        // Before the game's own statics go.
        std::atexit([] {
            fmt::print("{} frames\n", client->frames);
            client.reset();
        });
    }
    // A kick ends the race, and the fuzzer would spend its time on loading the next one.
    const std::string_view input = AsText({data, size});
    if (!input.contains("Kicked"))
        client->Take(input);
    return 0;
}
