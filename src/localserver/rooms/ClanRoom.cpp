#include "localserver/rooms/ClanRoom.h"

#include "engine/base/Strings.h"
#include "engine/describe/Description.h"
#include "localserver/clans/ClanRecords.h"
#include "localserver/clans/PartRequests.h"
#include "localserver/rooms/GameRooms.h"
#include "localserver/store/Transaction.h"
#include "net/room/ChatMessage.h"
#include "social/clans/ClanRelays.h"

namespace {

constexpr std::string_view namePrefix = "clan_";

Message Line(std::string_view prefix, const Json& content) {
    return Message::Relay(ToBytes(std::string(prefix) + content.Text()));
}

} // namespace

std::optional<int> ClanRoom::ClanIn(std::string_view roomName) {
    return roomName.starts_with(namePrefix) ? ParseNumber<int>(roomName.substr(namePrefix.size())) : std::nullopt;
}

bool ClanRoom::IsInClan(const RoomMember& member) const {
    return Roster::ClanOf(world.database, member.playerId) == clan;
}

void ClanRoom::Update() {
    const double now = world.clock.Seconds();
    if (now < nextCheck)
        return;
    nextCheck = now + 1;
    SaveHistory();
    const std::set<int> players = Roster::PlayersOf(world.database, clan);
    for (const RoomMember& member : members)
        players.contains(member.playerId) ? void(leavers.erase(member.id)) : void(leavers.try_emplace(member.id, now));
    for (const auto& [id, since] : std::map(leavers))
        if (now >= since + secondsOfFarewell)
            Kick(id);
}

void ClanRoom::SaveHistory() {
    if (!unsaved.empty() && !Roster::PlayersOf(world.database, clan).empty())
        world.database.InTransaction([&] { ClanHistory::Keep(world.database, clan, unsaved); });
    unsaved.clear();
}

void ClanRoom::OnJoined(const RoomMember& member) {
    SaveHistory();
    world.Transact([&](Transaction& transaction) {
        const std::optional<Teammate> teammate = Roster::Find(transaction, member.playerId);
        if (!teammate)
            return;
        for (const std::string& text :
             ClanHistory::Since(transaction.database, clan, teammate->joined, transaction.now))
            SendMessage(*member.connection, Message::Relay(ToBytes(text)));
        for (const Json& request : PartRequests::OpenOnes(transaction, clan))
            SendMessage(*member.connection, Line(ClanRelays::partRequest, request));
    });
}

void ClanRoom::OnLeft(const RoomMember& member) {
    allowances.erase(member.id);
    leavers.erase(member.id);
    if (IsOver())
        SaveHistory();
}

void ClanRoom::OnRelay(const RoomMember& sender, const Message& message) {
    if (!MaySendMore(sender.id))
        return;
    const std::string_view text = message.StringValue();
    if (text.starts_with(ClanRelays::economyUpdate))
        return SendOnRecord(sender);
    // Before it is parsed, which takes longer the longer it is.
    if (text.size() > longestLine)
        return;
    if (text.starts_with(ClanRelays::partRequest))
        SendOnRequest(sender, Json::ParseOrThrow(text.substr(ClanRelays::partRequest.size())));
    else if (text.starts_with(ClanRelays::customRaceInvite))
        SendOnRaceInvite(sender, Json::ParseOrThrow(text.substr(ClanRelays::customRaceInvite.size())));
    else
        SendOnLine(sender, Json::ParseOrThrow(text));
}

bool ClanRoom::MaySendMore(MemberId sender) {
    Allowance& allowance = allowances[sender];
    const double now = world.clock.Seconds();
    const double grown = allowance.relays + (now - std::exchange(allowance.countedAt, now)) * mostRelaysASecond;
    allowance.relays = std::min(grown, double(mostRelaysAtOnce));
    if (allowance.relays < 1)
        return false;
    --allowance.relays;
    return true;
}

void ClanRoom::SendOnLine(const RoomMember& sender, const Json& line) {
    auto written = Read<ChatMessage>(line);
    const bool isFarewell = written.MessageType == ChatMessageType::INFO && !IsInClan(sender) &&
                            Json::ParseOrThrow(written.Content)["Type"] == Json("LEFT");
    if (written.UserId != sender.playerId || !(isFarewell || IsInClan(sender)))
        return;
    // Anybody could write another's name there.
    written.Username = world.players.NameOf(sender.playerId);
    Tell(sender, Write(written).Text());
}

void ClanRoom::SendOnRecord(const RoomMember& sender) {
    world.Transact([&](Transaction& transaction) {
        if (!Roster::MembersOf(transaction, clan).empty())
            Broadcast(Line(ClanRelays::economyUpdate, ClanRecords::Of(transaction, clan)), sender.id);
    });
}

void ClanRoom::SendOnRequest(const RoomMember& sender, const Json& request) {
    world.Transact([&](const Transaction& transaction) {
        if (const auto stored = PartRequests::Find(transaction, clan, request["Id"].As<int>()))
            SendToTeam(sender, Line(ClanRelays::partRequest, *stored));
    });
}

void ClanRoom::SendOnRaceInvite(const RoomMember& sender, const Json& invite) {
    const std::string room = invite["Id"].AsText();
    if (!IsInClan(sender) || !gameRooms.IsIn(room, sender.playerId))
        return;
    const DateTime now = world.clock.Now();
    const Json sentOn = Json::Object({{"UserId", sender.playerId},
                                      {"Username", world.players.NameOf(sender.playerId)},
                                      {"Id", room},
                                      {"Name", invite.Get<std::string>("Name")},
                                      {"TimeStamp", now.Iso()}});
    Tell(sender, std::string(ClanRelays::customRaceInvite) + sentOn.Text(), now.AddSeconds(minutesInviteStands * 60));
}

void ClanRoom::Tell(const RoomMember& sender, const std::string& text, DateTime expires) {
    unsaved.push_back({text, world.clock.Now(), expires});
    SendToTeam(sender, Message::Relay(ToBytes(text)));
}

void ClanRoom::SendToTeam(const RoomMember& sender, const Message& message) const {
    const std::set<int> players = Roster::PlayersOf(world.database, clan);
    for (const RoomMember& member : members)
        if (member.id != sender.id && players.contains(member.playerId))
            SendMessage(*member.connection, message);
}
