#include "social/clans/ClanChatHelper.h"

#include "backend/client/Backend.h"
#include "backend/player/User.h"
#include "core/JsonExtensions.h"
#include "matchmaking/custom/CustomRaceSettings.h"
#include "net/game/SyncedTimeHelper.h"
#include "net/servers/Hosts.h"
#include "social/clans/ClanManager.h"
#include "social/clans/ClanRelays.h"
#include "social/parts/PartRequestPopup.h"

namespace {

bool Begins(const Message& message, std::string_view prefix) {
    return message.IsRelay() && message.StringValue().starts_with(prefix);
}

template<class T>
std::optional<T> ReadBehind(const Message& message, std::string_view prefix) {
    return Begins(message, prefix) ? JsonExtensions::ParseJson<T>(message.StringValue().substr(prefix.size()))
                                   : std::nullopt;
}

Message Prefixed(std::string_view prefix, const Json& json) {
    return Message::Relay(ToBytes(std::string(prefix) + json.Text()));
}

std::string ClanRoom() {
    const std::shared_ptr<User> me = User::Me();
    return me->Clan ? fmt::format("clan_{}", me->Clan->Id) : "";
}

bool HasReachedAQuest(const Clan& before, const Clan& now) {
    return now.QuestData && std::ranges::any_of(now.QuestData->CurrentQuestIDs, [&](const auto& quest) {
               return now.QuestData->IsReached(quest.second) &&
                      !(before.QuestData && before.QuestData->IsReached(quest.second));
           });
}

} // namespace

void ClanCustomRaceInvite::Describe(Description<ClanCustomRaceInvite>& d) {
    d.Field("UserId", &ClanCustomRaceInvite::UserId);
    d.Field("Username", &ClanCustomRaceInvite::Username);
    d.Field("Id", &ClanCustomRaceInvite::Id);
    d.Field("Name", &ClanCustomRaceInvite::Name);
    d.Field("TimeStamp", &ClanCustomRaceInvite::TimeStamp);
}

bool ClanCustomRaceInvite::IsOver() const {
    constexpr double minutesOpen = 10;
    return (SyncedTimeHelper::GetSyncedUtcTime() - TimeStamp).TotalMinutes() >= minutesOpen;
}

void ClanChatHelper::OnAwake() {
    ChatHelper::OnAwake();
    Backend::OnBackendUpdate.Add(this, &ClanChatHelper::CheckConnection);
    PartRequestPopup::OnPartRequested.Add(this, [this](const PartRequest& request) { SendPartRequest(request); });
    ClanManager::OnPartDonated.Add(this, [this](const PartRequest& request, int) { SendPartRequest(request); });
}

void ClanChatHelper::CheckConnection() {
    if (Extensions::IsConnecting(&netClient))
        return;
    const std::string room = ClanRoom();
    if (!IsConnected()) {
        if (!room.empty())
            Connect({Hosts::ChatHost(Backend::Instance()->serverType), Hosts::ChatPort, room});
    } else if (netClient.Room->Name != room) {
        // What was said on leaving is still on its way.
        const auto leave = [self = Ref(this)] {
            if (self && self->IsConnected() && self->netClient.Room->Name != ClanRoom())
                self->Disconnect(DisconnectReason::GRACEFUL);
        };
        InvokeHelper::Invoke(leave, shortestPause);
    }
}

void ClanChatHelper::CheckConnectionIn(float seconds) {
    const auto check = [self = Ref(this), planned = ++checksPlanned] {
        if (self && self->checksPlanned == planned)
            self->CheckConnection();
    };
    InvokeHelper::Invoke(check, seconds);
}

/// Who leaves has no clan any more, but still tells the others.
std::string ClanChatHelper::RoomToWriteTo() const {
    const std::string room = ClanRoom();
    return room.empty() ? netClient.Room->Name : room;
}

void ClanChatHelper::ThisConnected() {
    ChatHelper::ThisConnected();
    CheckConnectionIn(shortestPause);
}

void ClanChatHelper::ThisJoinedRoom() {
    hasJoined = true;
    pause = shortestPause;
    ChatHelper::ThisJoinedRoom();
}

void ClanChatHelper::ThisConnectionFailed() {
    CheckConnectionIn(pause);
    pause = std::min(pause * 2, longestPause);
}

void ClanChatHelper::ThisDisconnected(DisconnectReason reason) {
    ChatHelper::ThisDisconnected(reason);
    if (std::exchange(hasJoined, false))
        return CheckConnectionIn(shortestPause);
    // The room's door is shut for players of other clans, so the record may be old.
    ThisConnectionFailed();
    Backend::Instance()->RefreshUser();
}

void ClanChatHelper::ThisDataReceived(const Message& message) {
    if (Begins(message, ClanRelays::economyUpdate))
        Receive(message.StringValue().substr(ClanRelays::economyUpdate.size()));
    else
        ChatHelper::ThisDataReceived(message);
}

void ClanChatHelper::ThisDataSent(const Message& message) {
    if (!Begins(message, ClanRelays::economyUpdate))
        ChatHelper::ThisDataSent(message);
}

void ClanChatHelper::Receive(std::string_view clanJson) {
    std::optional<Clan> clan = JsonExtensions::ParseJson<Clan>(clanJson);
    if (!clan || netClient.Room->Name != fmt::format("clan_{}", clan->Id))
        return;
    Log::Info("Clan data received: " + std::string(clanJson));
    User& me = *User::Me();
    const bool hadClan = me.HasClan();
    if (!clan->QuestData && me.Clan)
        clan->QuestData = me.Clan->QuestData;
    // The player's chest for it comes with their own record.
    if (me.Clan && HasReachedAQuest(*me.Clan, *clan))
        Backend::Instance()->RefreshUser();
    if (clan->FindMember(me.Id))
        me.Clan = std::move(clan);
    else
        me.Clan.reset();
    if (!hadClan || me.HasClan())
        return OnClanUpdated.Raise();
    ClanManager::TellOfRemoval();
    CheckConnection();
    // Whatever shows the clan hears of it with the next record.
    Backend::Instance()->RefreshUser();
}

void ClanChatHelper::ThisPlayerJoined(std::shared_ptr<Player> member) {
    Log::Info(member->Username() + " " + Texts::Of("TEAM_MEMBER_JOINED_CHAT"));
}

void ClanChatHelper::ThisPlayerLeft(std::shared_ptr<Player> member) {
    Log::Info(member->Username() + " " + Texts::Of("TEAM_MEMBER_LEFT_CHAT"));
}

void ClanChatHelper::RemoteClanUpdate(std::optional<Clan> clan) {
    if (!clan)
        clan = User::Me()->Clan;
    if (clan)
        SendOrKeep(Prefixed(ClanRelays::economyUpdate, Write(*clan)));
}

void ClanChatHelper::SendPartRequest(const PartRequest& partRequest) {
    if (partRequest.PartId.empty())
        return Log::Error("Tried to send null part request!");
    Send(Prefixed(ClanRelays::partRequest, Write(partRequest)));
}

void ClanChatHelper::SendCustomRaceInvite(const Room& room) {
    const std::shared_ptr<User> me = User::Me();
    const ClanCustomRaceInvite invite{me->Id, me->Username, room.Name, CustomRaceSettings::In(room.RoomData).roomName,
                                      SyncedTimeHelper::GetSyncedUtcTime()};
    Send(Prefixed(ClanRelays::customRaceInvite, Write(invite)));
}

bool ClanChatHelper::CustomRaceInviteExists(std::string_view id) const {
    return std::ranges::any_of(messages, [&](const Message& message) {
        const std::optional<ClanCustomRaceInvite> invite = GetCustomRaceInvite(message);
        return invite && invite->Id == id && !invite->IsOver();
    });
}

bool ClanChatHelper::IsPartRequestMessage(const Message& message) {
    return Begins(message, ClanRelays::partRequest);
}

bool ClanChatHelper::IsCustomRaceInviteMessage(const Message& message) {
    return Begins(message, ClanRelays::customRaceInvite);
}

std::optional<PartRequest> ClanChatHelper::GetPartRequest(const Message& message) {
    return ReadBehind<PartRequest>(message, ClanRelays::partRequest);
}

std::optional<ClanCustomRaceInvite> ClanChatHelper::GetCustomRaceInvite(const Message& message) {
    return ReadBehind<ClanCustomRaceInvite>(message, ClanRelays::customRaceInvite);
}
