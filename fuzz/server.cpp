// Plays eight peers against the server's rules. Run it with: tools/fuzz.sh server
//
// An input is a script. Each line is a peer's digit, a letter for what it does, and the bytes that go with that. Peers
// 0 to 2 belong to a custom room, 3 and 4 to a league race, 5 to matchmaking, 6 to their team's chat and 7 to the
// backend.

#include "backend/client/Authorization.h"
#include "engine/assets/Content.h"
#include "engine/base/Log.h"
#include "engine/base/Strings.h"
#include "engine/describe/Description.h"
#include "localserver/league/Match.h"
#include "support/RoomPeer.h"

#include <cstdlib>

namespace {

using enum ServicePort;

constexpr ServicePort portOfPeer[] = {Game, Game, Game, Game, Game, Matchmaking, Chat, Backend};
constexpr size_t peerCount = std::size(portOfPeer);

/// A folder for the database and the salt. In memory, since the disk would set the pace.
struct Scratch {
    Scratch() {
        if (!mkdtemp(path.data()))
            std::abort();
        setenv("XDG_DATA_HOME", path.c_str(), true);
        Content::SetFolders({Content::FolderBesideProgram()});
        Log::leastPrinted = LogKind::Exception;
    }
    ~Scratch() { std::filesystem::remove_all(path); }

    std::string path = "/dev/shm/vantor-fuzz-XXXXXX";
};

class Stage {
public:
    Stage() {
        for (size_t peer = 0; peer < peerCount; ++peer) {
            Account& player = players.emplace_back(rules.world.newPlayer);
            player.UserGuid = fmt::format("guid{}", peer);
            player.Id = rules.world.players.Create(player, player.UserGuid);
        }
        match.playerIds = {players[3].Id, players[4].Id};
    }
    ~Stage() { fmt::print(stderr, "{} frames and requests were fed to the server\n", fed); }

    void Play(std::string_view script) {
        rules.gameRooms.OpenFor(match);
        rules.world.database.Run("INSERT OR REPLACE INTO clans VALUES (1, 'Team', 0, 0, '', '', '[0,0,0]', '', 0)");
        for (const size_t member : {6, 7})
            rules.world.database.Run("INSERT OR REPLACE INTO clanMembers VALUES (?, 1, 10, 0)", {players[member].Id});
        for (const std::string_view line : Split(script, '\n'))
            if (line.size() >= 2)
                Step(static_cast<uint8_t>(line[0]) % peerCount, line[1], line.substr(2));
        for (size_t peer = 0; peer < peerCount; ++peer)
            Leave(peer);
        Wait(60);
        if (rules.gameRooms.Count() + rules.chatRooms.Count() + rules.matchmaker.SearchCount() > 0)
            throw std::logic_error("something outlasts the last peer");
    }

private:
    struct Peer {
        FakeConnection connection;
        std::unique_ptr<Session> session;
    };

    void Step(size_t peer, char action, std::string_view bytes) {
        switch (action) {
        case 'j':
            return Send(peer, Message::Command(JoinOf(peer)));
        case 'r':
            return Send(peer, Message::Relay(ToBytes(bytes)));
        case 'p':
            return Send(peer, {ToBytes(bytes), Message::Type::PingPacket});
        case 'b':
            return Feed(peer, bytes);
        case 'h':
            return Feed(peer, SignedRequest(bytes));
        case 'w':
            return Wait(static_cast<double>(bytes.size()));
        case 'x':
            return Leave(peer);
        default:
            return Send(peer, {ToBytes(bytes), Message::Type::CommandPacket});
        }
    }

    Json JoinOf(size_t peer) const {
        const std::string room = peer == 3 || peer == 4 ? match.RoomName() : peer == 6 ? "clan_1" : "den";
        return RoomPeer::JoinCommand(players[peer], room, Json::Object(), Json::Object({{"Queue", "Ranked"}}));
    }

    /// From "METHOD PATH BODY".
    std::string SignedRequest(std::string_view line) {
        std::vector<std::string_view> words = Split(line, ' ');
        words.resize(3, "");
        Authorization header{players.back().UserGuid, "", rules.world.players.BeginSession(players.back().Id)};
        header.Hash = header.SignatureOf(Authorization::ReadSalt(), words[1], words[2]);
        return fmt::format("{} {} HTTP/1.1\r\nAuthorization: {}\r\nContent-Length: {}\r\n\r\n{}", words[0], words[1],
                           Write(header).Text(), words[2].size(), words[2]);
    }

    void Send(size_t peer, const Message& message) { Feed(peer, AsText(message.Frame())); }

    void Feed(size_t index, std::string_view bytes) {
        Peer& peer = peers[index];
        if (peer.connection.isClosed)
            Leave(index);
        if (!peer.session)
            peer.session = rules.Accept(portOfPeer[index], peer.connection);
        ++fed;
        try {
            peer.session->Receive(bytes);
        } catch (const std::runtime_error&) {
            // That is how a peer is dropped. Any other exception is a finding.
            Leave(index);
        }
    }

    void Leave(size_t index) {
        Peer& peer = peers[index];
        peer.session.reset();
        // Whatever one peer did, the others must be able to read what they were sent.
        Bytes unfinished;
        if (portOfPeer[index] != Backend)
            for (const Message& message : Message::GetMultiplayerPackets(unfinished, ToBytes(peer.connection.sent)))
                if (message.IsCompressed || (message.IsCommand() && !message.Json()))
                    std::abort();
        peer.connection = {};
    }

    void Wait(double seconds) {
        rules.world.clock.Advance(seconds);
        rules.Update();
    }

    Scratch scratch;
    ServerRules rules{scratch.path, 1};
    Match match{.id = "1", .queue = "Ranked", .seats = 3};
    std::vector<Account> players;
    std::array<Peer, peerCount> peers;
    size_t fed = 0;
};

} // namespace

extern "C" size_t LLVMFuzzerMutate(uint8_t* data, size_t size, size_t room);

/// A join costs as much as dozens of frames, so mostly one line gets many mangled copies behind it.
extern "C" size_t LLVMFuzzerCustomMutator(uint8_t* data, size_t size, size_t room, unsigned seed) {
    constexpr int copies = 150;
    constexpr size_t prefixLength = 2, growth = 16;
    Random random(seed);
    std::string script(AsText(std::span(data, size)));
    const std::vector<std::string_view> lines = Split(script, '\n');
    const std::string_view line = lines[random.Int(0, static_cast<int>(lines.size()))];
    if (line.size() <= prefixLength || std::string_view("hjwx").contains(line[1]))
        return LLVMFuzzerMutate(data, size, room);

    std::string added;
    for (int i = 0; i < copies; ++i) {
        Bytes copy = ToBytes(line.substr(prefixLength));
        const size_t length = copy.size();
        copy.resize(length + growth);
        copy.resize(LLVMFuzzerMutate(copy.data(), length, copy.size()));
        added += fmt::format("\n{}{}", line.substr(0, prefixLength), AsText(copy));
    }
    script.insert(line.data() - script.data() + line.size(), added);
    return script.copy(reinterpret_cast<char*>(data), room);
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    static Stage stage;
    stage.Play(AsText(std::span(data, size)));
    return 0;
}
