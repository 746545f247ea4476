/*
 * Measures how long a relayed message takes through a local server over real sockets, and how much
 * processor time the server needs. Race sends kart states at an even pace, each carrying its
 * sending time, and collects the delays of those that arrive. Measure turns them into percentiles
 * and reads the server's CPU clock before and after. One benchmark fills many rooms, the other
 * runs a single race while a second thread keeps a team chatting.
 */
#include "localserver/LocalServer.h"
#include "net/transport/MultiplayerHelper.h"
#include "support/EngineTest.h"
#include "support/RoomPeer.h"
#include "support/SocketPeer.h"

#include <benchmark/benchmark.h>
#include <poll.h>
#include <thread>

namespace {

constexpr int roomCount = 20, roomSize = 8, statesASecond = 20, seconds = 10;

/// As long as a kart's state, and with the time of its sending.
Message TimedKartState(uint32_t owner, double now) {
    // The time must stay at byte 12, behind the 4 bytes of the owner and 8 of the long, since
    // SendingTimeOf reads it there. Zeros then fill up to 70 bytes.
    Bytes payload;
    MultiplayerHelper::BufferAddUInt(payload, owner);
    MultiplayerHelper::BufferAddLong(payload, 0);
    MultiplayerHelper::BufferAddDouble(payload, now);
    payload.resize(70);
    MultiplayerHelper::BufferAddBuffer(payload, ToBytes("ITEM_"));
    return Message::Relay(payload);
}

double SendingTimeOf(const Message& state) {
    int position = sizeof(uint32_t) + sizeof(int64_t);
    return MultiplayerHelper::BufferReadDouble(state.Data, position);
}

double CpuSecondsOf(LocalServer& server) {
    timespec time{};
    // This clock counts the thread that reads it, so it has to be read inside Run and not here.
    server.Run([&](ServerWorld&) { clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time); });
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
}

/// The peers send in turn. Gives the seconds from each sending to each arrival.
std::vector<double> Race(std::vector<SocketPeer>& peers, const ServerClock& clock) {
    std::vector<pollfd> sockets;
    for (const SocketPeer& peer : peers)
        sockets.push_back({peer.socket.Number(), POLLIN});
    const size_t states = peers.size() * statesASecond * seconds;
    // 160 peers make 160 * 20 * 10 = 32,000 states, one every 0.3125 ms.
    const double start = clock.Seconds(), interval = seconds / static_cast<double>(states);
    std::vector<double> delays;
    // Each state should reach the seven others of its room. If some never arrive, the loop gives
    // up after twice the sending time.
    for (size_t sent = 0; delays.size() < states * (roomSize - 1) && clock.Seconds() < start + 2 * seconds;) {
        // Sends all that has come due, so a wait of 1 ms is made up for by about three states at
        // once.
        for (; sent < states && start + static_cast<double>(sent) * interval <= clock.Seconds(); ++sent) {
            const SocketPeer& peer = peers[sent % peers.size()];
            peer.Send(TimedKartState(peer.id, clock.Seconds()));
        }
        // The short limit keeps the next sending from being held up when nothing arrives.
        poll(sockets.data(), sockets.size(), 1);
        for (size_t i = 0; i < peers.size(); ++i)
            if (sockets[i].revents != 0)
                for (const Message& message : peers[i].Receive())
                    if (message.IsRelay())
                        delays.push_back(clock.Seconds() - SendingTimeOf(message));
    }
    return delays;
}

void Measure(benchmark::State& state, LocalServer& server, std::vector<SocketPeer>& peers) {
    const double cpuBefore = CpuSecondsOf(server);
    std::vector<double> delays = Race(peers, server.Clock());
    std::ranges::sort(delays);
    state.counters["relays"] = static_cast<double>(delays.size());
    state.counters["medianMs"] = 1000 * delays.at(delays.size() / 2);
    state.counters["p99Ms"] = 1000 * delays.at(delays.size() * 99 / 100);
    state.counters["worstMs"] = 1000 * delays.back();
    // The share of one core over the sending time: 5 s of processor time give 0.5.
    state.counters["serverCore"] = (CpuSecondsOf(server) - cpuBefore) / seconds;
}

/// Over the loopback. 99 % of the relays should arrive within 5 ms.
void TwentyRoomsOfEight(benchmark::State& state) {
    const TestEngine engine;
    setenv("XDG_DATA_HOME", engine.ScratchFolder().c_str(), true);
    LocalServer server({engine.ScratchFolder()});
    std::vector<SocketPeer> peers;
    for (int i = 0; i < roomCount * roomSize; ++i) {
        Account player;
        server.Run([&](ServerWorld& world) { player = RoomPeer::NewPlayer(world); });
        // The remainder deals players out to the rooms: 0, 20, 40 and so on to 140 meet in room
        // "0", eight in all.
        peers.emplace_back(server, player, std::to_string(i % roomCount));
    }
    for (auto _ : state)
        Measure(state, server, peers);
}
BENCHMARK(TwentyRoomsOfEight)->Iterations(1)->Unit(benchmark::kSecond);

/// All members of a full team, each of whom says so many things a second; every tenth tells of a new record.
void Chat(const std::stop_token& isOver, std::vector<SocketPeer>& members, const std::vector<Account>& players,
          int64_t linesASecond) {
    std::vector<pollfd> sockets;
    for (const SocketPeer& member : members)
        sockets.push_back({member.socket.Number(), POLLIN});
    // The pace is shared by the whole team: five lines a second from each of 30 members mean one
    // every 6,666 microseconds.
    const auto interval = std::chrono::microseconds(1'000'000 / linesASecond / std::ssize(members));
    auto next = std::chrono::steady_clock::now();
    for (size_t sent = 0; !isOver.stop_requested(); ++sent) {
        const size_t index = sent % members.size();
        const std::string line =
            fmt::format(R"({{"UserId":{},"Content":"Well raced, see you tomorrow!"}})", players[index].Id);
        members[index].Send(Message::Relay(ToBytes(sent % 10 == 0 ? "ig_update_economy" : line)));
        // Counting on from the planned time, not from now, keeps delays from adding up.
        std::this_thread::sleep_until(next += interval);
        // Does not wait. What has arrived is read and dropped, so that it does not pile up in the
        // sockets.
        poll(sockets.data(), sockets.size(), 0);
        for (size_t i = 0; i < members.size(); ++i)
            if (sockets[i].revents != 0)
                members[i].Receive();
    }
}

/// The race should not feel the others: its relays, too, should arrive within 5 ms.
void ARaceBesideATeamThatChats(benchmark::State& state) {
    constexpr int teamSize = 30;
    const TestEngine engine;
    setenv("XDG_DATA_HOME", engine.ScratchFolder().c_str(), true);
    LocalServer server({engine.ScratchFolder()});
    // The first 30 are the team, the last eight the racers.
    std::vector<Account> players(teamSize + roomSize);
    server.Run([&](ServerWorld& world) {
        for (Account& player : players)
            player = RoomPeer::NewPlayer(world);
        world.database.Run("INSERT INTO clans VALUES (1, 'Team', 0, 0, '', '', '[0,0,0]', '', 0)");
        for (int index = 0; index < teamSize; ++index)
            world.database.Run("INSERT INTO clanMembers VALUES (?, 1, ?, 0)", {players[index].Id, index == 0 ? 10 : 1});
    });
    std::vector<SocketPeer> members, racers;
    for (int index = 0; index < teamSize; ++index) {
        members.emplace_back(server.Ports().chat)
            .Send(Message::Command(RoomPeer::JoinCommand(players[index], "clan_1")));
        // Waits for the answer to each join, so the chat starts with all members answered.
        members.back().Await(Message::Type::CommandPacket);
    }
    for (int index = teamSize; index < teamSize + roomSize; ++index)
        racers.emplace_back(server, players[index], "race");
    // Declared after the members and players it uses, so it is stopped and joined before they are
    // destroyed. Until then the member sockets belong to this thread.
    const std::jthread chat([&](const std::stop_token& isOver) { Chat(isOver, members, players, state.range(0)); });
    for (auto _ : state)
        Measure(state, server, racers);
}
// The argument is the lines a second of each member, so the team sends 30 or 150. One iteration
// already lasts about ten seconds.
BENCHMARK(ARaceBesideATeamThatChats)->Arg(1)->Arg(5)->Iterations(1)->Unit(benchmark::kSecond);

} // namespace
