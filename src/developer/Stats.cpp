/*
 * Feeds sliding windows with message sizes and frame rates, and keeps a short coloured list of
 * what happens in the room. OnAwake subscribes to the socket and GameHelper events, whose handlers
 * fill the windows or call AddLine. OnFrame adds the frame rate and now and then rebuilds the text
 * in info, which Draw shows above the controls with the list over it. Whatever reads the ping has
 * to ask IsOnline first.
 */
#include "developer/Stats.h"

#include "engine/render/Debug.h"
#include "engine/time/Time.h"
#include "matchmaking/MatchmakingHelper.h"
#include "matchmaking/custom/CustomRaceChatHelper.h"
#include "net/game/GameHelper.h"
#include "net/room/RoomKeys.h"
#include "net/transport/PingData.h"
#include "net/transport/TcpConnection.h"

namespace {

// With info at height 50, the 23rd row comes to 50 + 23 * 27 = 671.
constexpr std::size_t mostRows = 23;
constexpr float logRowHeight = 27;

std::string NameOf(const std::shared_ptr<Player>& player) {
    return player ? fmt::format("Player #{} ({})", player->ID, player->User->Username) : "nobody";
}

/// In milliseconds, while there is a connection.
double Latency() {
    // The ping is used unchecked, so IsOnline must have been true. A latency of 0.085 seconds
    // gives 85.
    return Extensions::GetPing(&GameHelper::Instance()->netClient)->RealLatency() * 1000;
}

template<class F>
void ForEachRoomClient(F act) {
    // The three helpers must exist, since their instances are used unchecked.
    act(GameHelper::Instance()->netClient);
    act(CustomRaceChatHelper::Instance()->netClient);
    act(MatchmakingHelper::Instance()->netClient);
}

} // namespace

void Stats::OnAwake() {
    // Counts the bytes of message.Data; the number of entries in the window gives the packets per
    // second.
    SocketConnection::OnDataReceived.Add(
        this, [this](SocketConnection&, const Message& message) { netIn.AddValue(double(message.Data.size())); });
    SocketConnection::OnDataSent.Add(
        this, [this](SocketConnection&, const Message& message) { netOut.AddValue(double(message.Data.size())); });
    HearOfRoom();
}

void Stats::HearOfRoom() {
    constexpr Color blue{0, 0.38f, 1}, lightBlue{0, 0.82f, 1}, violet{0.76f, 0, 1}, green{0, 1, 0.56f};
    using Member = std::shared_ptr<Player>;
    GameHelper::OnMasterChanged.Add(
        this, [=, this](const Member& master) { AddLine("GameHelper master changed to " + NameOf(master), violet); });
    GameHelper::OnPlayerLeft.Add(
        this, [=, this](const Member& player) { AddLine("GameHelper " + NameOf(player) + " left", lightBlue); });
    GameHelper::OnPlayerJoined.Add(
        this, [=, this](const Member& player) { AddLine("GameHelper " + NameOf(player) + " joined", lightBlue); });
    GameHelper::OnRoomDataChanged.Add(this, [=, this] {
        // A missing start time reads as 0 and adds no line. Room data may change often with the
        // same start, so the line is collapsed; a new start makes a new text and is shown.
        if (const double start = GameHelper::Instance()->GetRoom()->DataNumber("startTime", 0); start > 0)
            AddLine(fmt::format("StartTime: {}", start), blue, true);
    });
    GameHelper::OnPlayerDataChanged.Add(this, [=, this](const Member& player) {
        if (player->ClientData[RoomKeys::isReady] == Json(true))
            AddLine(NameOf(player) + " = isReady", green, true);
    });
    GameHelper::OnDisconnected.Add(this, [this](DisconnectReason reason) {
        AddLine("GameHelper Disconnected", reason == DisconnectReason::GRACEFUL ? Color::white : Color::red);
    });
    GameHelper::OnConnectionFailed.Add(this, [this] { AddLine("GameHelper Connection Failed TCP", Color::red); });
    GameHelper::OnConnected.Add(this, [this] { AddLine("GameHelper OnConnected TCP"); });
}

void Stats::AddLine(const std::string& line, Color color, bool collapse) {
    // The insertion comes first, so a text is remembered whether or not it is collapsed. It stays
    // in the set even after its row has dropped off the list, and a collapsed line is therefore
    // held back until Clear.
    if (!rows.insert(line).second && collapse)
        return;
    // The time goes into the row alone. Were it part of the remembered text, hardly two lines
    // would be equal and nothing would collapse.
    log.push_back({fmt::format("{:.3f}  {}", Time::RealNow(), line), color});
    if (log.size() > mostRows)
        log.pop_front();
    Log::Info(line);
}

void Stats::Clear() {
    log.clear();
    rows.clear();
}

bool Stats::IsOnline() {
    const PingData* ping = Extensions::GetPing(&GameHelper::Instance()->netClient);
    // A fresh connection still counts as offline until the ping has its first sample.
    return GameHelper::Instance()->IsConnected() && ping && ping->HasSamples();
}

void Stats::DebugDisconnect() {
    ForEachRoomClient([](NetClient& client) { client.DebugDropConnection(); });
}

void Stats::DebugConnectionFailed() {
    ForEachRoomClient([](NetClient& client) { client.DebugFailConnection(); });
}

/// Lessons slow the game's time, but not the screen.
void Stats::OnFrame() {
    constexpr float refreshes = 30;
    const float frame = Time::RealDelta();
    // A frame without length would divide by zero. One of 0.02 seconds counts as 50.
    if (frame > 0) {
        fps.AddValue(1 / frame);
        fps15SecAvg.AddValue(1 / frame);
    }
    miniTimer += frame;
    // At 100 frames a second the timer passes 1/30 with the fourth frame, at 0.04. It then starts
    // from zero without the remainder, so the text is renewed 25 times a second, never more than
    // 30.
    if (miniTimer < 1 / refreshes)
        return;
    miniTimer = 0;
    // DescribeConnection uses Me and the ping unchecked, so it is called only when online.
    info = IsOnline() ? fmt::format("FPS: {:.0f} {}", fps.Average(), DescribeConnection()) : "OFFLINE";
}

std::string Stats::Brief() {
    std::string brief;
    if (IsFpsActive)
        brief = fmt::format("FPS: {:.0f} Avg FPS (15s): {:.0f} ", fps.Average(), fps15SecAvg.Average());
    // With both flags off the text stays empty; without a connection dashes stand in for the ping.
    if (IsPingActive)
        brief += IsOnline() ? fmt::format("Ping: {:.0f}", Latency()) : "Ping: ---";
    return brief;
}

std::string Stats::DescribeConnection() {
    const GameHelper& room = *GameHelper::Instance();
    const Player& me = *room.netClient.Me;
    // A connection that is missing or of another type gives a null pointer here, and the queue is
    // shown as 0.
    const auto tcp = std::dynamic_pointer_cast<TcpConnection>(room.netClient.Tcp);
    std::string queue = std::to_string(tcp ? tcp->QueueSize() : 0);
    if (const auto kart = me.PlayerItems.find(Player::kartItem); kart != me.PlayerItems.end())
        queue += fmt::format(" ({:.2f})", kart->second.interval);
    // The arguments must keep the order of the placeholders. The rates are averages over 3
    // seconds: 6144 bytes in the window make 2.0 kB/s.
    return fmt::format(
        "Ping: {:.0f} Master: {} Data in: {:.1f} kB/s ({:.1f} pak/s) Data out: {:.1f} kB/s ({:.1f} pak/s) "
        "Queue: {} Time: {:.2f}",
        Latency(), me.IsMaster(), netIn.SumPerSecond() / 1024, netIn.CountPerSecond(), netOut.SumPerSecond() / 1024,
        netOut.CountPerSecond(), queue, room.ServerTimeTcpFixedTime());
}

void Stats::Draw() const {
    Vec2 corner(20, 50);
    Debug::Label(corner, info);
    // Goes from the newest row to the oldest, so the newest stands right above info.
    for (auto row = log.rbegin(); row != log.rend(); ++row) {
        corner.y += logRowHeight;
        Debug::Label(corner, row->text, row->color);
    }
}
