/*
 * Turns clan messages into rows under one root object. New messages go into a waiting queue, from
 * which the frame update takes a few at a time and sorts them into lines, part requests and race
 * invitations, kept apart because they are replaced and removed by different rules. An emptied
 * history marks the log as outdated, and it is rebuilt once messages have stopped coming in. While
 * the menu is enabled, a routine checks the invitations against the server list, and clan updates
 * drop the requests of people who have left.
 */
#include "social/chat/ClanChatMenu.h"

#include "backend/client/Backend.h"
#include "backend/data/Shared.h"
#include "core/Extensions.h"
#include "core/JsonExtensions.h"
#include "engine/documents/Texts.h"
#include "engine/interface/controls/ScrollView.h"
#include "matchmaking/custom/RoomListEntry.h"
#include "net/transport/NetUtils.h"
#include "social/chat/ChatCustomInviteItem.h"
#include "social/chat/ChatEmoteController.h"
#include "social/chat/ChatItems.h"
#include "social/clans/ClanChatHelper.h"
#include "social/clans/ClanHelper.h"
#include "social/parts/PartRequestChatItem.h"
#include "social/parts/RequestCooldown.h"
#include "ui/popups/PopupManager.h"
#include "ui/tooltips/ToolTipManager.h"

namespace {

/// What was said before is for those who were there. Devices' clocks may differ by a minute.
bool IsFromBeforeMyTime(DateTime time) {
    const ClanMember* me = ClanHelper::GetMeClanMember();
    // Joined at 12:00:00, a player still sees a line from 11:59:30, as 12:00:30 is not before
    // that, but not one from 11:58:30. Without a member entry nothing counts as too old.
    return me && time + TimeSpan::FromSeconds(60) < me->Joined;
}

} // namespace

void ClanChatMenu::Describe(Description<ClanChatMenu>& d) {
    using Self = ClanChatMenu;
    d.Base<ChatMenu>();
    d.Field("contentRoot", &Self::contentRoot, Mark::Required);
    d.Field("partRequestChatItemTemplate", &Self::partRequestChatItemTemplate, Mark::Required);
    d.Field("chatMessageItemTemplate", &Self::chatMessageItemTemplate, Mark::Required);
    d.Field("chatEmoteItemTemplate", &Self::chatEmoteItemTemplate, Mark::Required);
    d.Field("chatInfoItemTemplate", &Self::chatInfoItemTemplate, Mark::Required);
    d.Field("chatCustomInviteItemTemplate", &Self::chatCustomInviteItemTemplate, Mark::Required);
    d.Field("emptyHint", &Self::emptyHint, Mark::Required);
    d.Method("OnRequestPartPressed", &Self::OnRequestPartPressed);
}

void ClanChatMenu::OnEnable() {
    ChatMenu::OnEnable();
    ClanChatHelper::OnClanUpdated.Add(this, &ClanChatMenu::OnClanUpdate);
    refreshing = Start(UpdateCustomRaceInvites());
}

void ClanChatMenu::OnDisable() {
    ChatMenu::OnDisable();
    refreshing.Stop();
    ClanChatHelper::OnClanUpdated.Remove(this, &ClanChatMenu::OnClanUpdate);
}

void ClanChatMenu::OnNewMessage(const Message* message) {
    if (message) {
        waiting.push_back(*message);
    } else {
        // Starts the count over, so that OnFrame measures the arriving history and not leftovers
        // of the old one.
        waiting.clear();
        isOutdated = true;
    }
}

void ClanChatMenu::InitLog() {
    ChatEmoteController::LogInitDone = false;
    Extensions::DestroyChildren(*contentRoot);
    partRequests.clear();
    invites.clear();
    lines.clear();
    // Takes the whole list afresh, replacing what OnNewMessage has queued, so a message found in
    // both gets one row.
    waiting.assign(MessageList().begin(), MessageList().end());
    isOutdated = false;
    ShowHint();
}

void ClanChatMenu::OnFrame() {
    if (isOutdated) {
        // The history counts as complete when its number of waiting messages has stopped growing
        // and is not zero. With counts of 0, 12, 30 and 30 in successive frames, the log is
        // rebuilt in the fourth.
        if (std::exchange(linesBefore, waiting.size()) != waiting.size() || waiting.empty())
            return;
        InitLog();
        // The count is read after InitLog has filled the queue again. All rows are made in this
        // one frame, so the old log gives way to the new without a gap.
        AddRows(waiting.size());
        chatScroll->SetPosition({});
    }
    if (waiting.empty()) {
        if (!std::exchange(ChatEmoteController::LogInitDone, true))
            ScrollToBottom();
        return;
    }
    // A history of 50 takes seven frames, six of 8 rows and one of 2; the eighth finds the queue
    // empty and scrolls down.
    AddRows(rowsPerFrame);
}

void ClanChatMenu::AddRows(std::size_t count) {
    for (std::size_t row = 0; row < count && !waiting.empty(); ++row) {
        const Message message = std::move(waiting.front());
        waiting.pop_front();
        AddClanChatRow(message);
    }
    ShowHint();
}

void ClanChatMenu::ShowHint() const {
    const bool isEmpty = waiting.empty() && lines.empty() && partRequests.empty() && invites.empty();
    // Without a connection an empty log does not mean that nobody has written, so the hint stays
    // hidden.
    emptyHint->SetActive(isEmpty && ClanChatHelper::Instance()->IsConnected());
}

template<class Row>
Ref<Row> ClanChatMenu::AddItem(const Ref<SceneObject>& rowTemplate) {
    return SceneObject::Create(rowTemplate, contentRoot)->Get<Row>();
}

template<class Row>
void ClanChatMenu::AddLine(const Ref<SceneObject>& rowTemplate, const ChatMessage& message) {
    const Ref<Row> row = AddItem<Row>(rowTemplate);
    if (!row->Initialize(message))
        return row->object->Destroy();
    lines.push_back(row->object);
    // Rows come one at a time, so removing one is enough to keep the limit. Part requests and
    // invitations do not count towards it.
    if (std::ssize(lines) > ClanChatHelper::historyLength) {
        lines.front()->Destroy();
        lines.pop_front();
    }
    // Goes down wherever the player has scrolled to, unlike the request and invitation rows, which
    // follow if the view was at the end.
    ScrollToBottom();
}

void ClanChatMenu::AddClanChatRow(const Message& message) {
    if (!Shared::sharedData().Clans.ChatEnabled)
        return;
    if (ClanChatHelper::IsPartRequestMessage(message))
        return AddPartRequest(message);
    if (ClanChatHelper::IsCustomRaceInviteMessage(message))
        return AddCustomRaceInviteItem(message);
    // Requests and invitations have been told apart before this point, so what is left is read as
    // a line; text that does not parse is dropped.
    const auto line = JsonExtensions::ParseJson<ChatMessage>(message.StringValue());
    if (!line || IsFromBeforeMyTime(line->Timestamp))
        return;
    if (line->MessageType == ChatMessageType::EMOTE)
        AddLine<ChatEmoteItem>(chatEmoteItemTemplate, *line);
    else if (line->MessageType == ChatMessageType::INFO)
        AddLine<InfoChatItem>(chatInfoItemTemplate, *line);
    else
        AddLine<ChatMessageItem>(chatMessageItemTemplate, *line);
}

void ClanChatMenu::AddPartRequest(const Message& message) {
    const std::optional<PartRequest> request = ClanChatHelper::GetPartRequest(message);
    if (!Shared::sharedData().PartRequestSettings.PartRequestsEnabled || !request || request->Id == 0 ||
        IsFromBeforeMyTime(request->CreatedAt) || !ClanHelper::IsUserInMyClan(request->UserId))
        return;
    // Asked before a row is added, because a new row moves the end and could change the answer.
    const bool wasAtEnd = ShouldScrollToBottom();
    const auto known = partRequests.find(request->Id);
    if (known != partRequests.end()) {
        if (request->IsComplete())
            return RemoveRequest(request->Id);
        // An older state has come late.
        if (request->Progress < known->second->Progress())
            return;
        known->second->Initialize(*request);
    } else if (!request->IsComplete()) {
        const auto row = AddItem<PartRequestChatItem>(partRequestChatItemTemplate);
        if (row->Initialize(*request))
            partRequests[request->Id] = row;
        else
            row->object->Destroy();
    }
    // A newer request replaces the member's older ones: with 7 on show, the same member's 9
    // removes 7, even if 9 arrives complete and gets no row.
    std::erase_if(partRequests, [&](const auto& entry) {
        const bool isReplaced = entry.first < request->Id && entry.second->UserId() == request->UserId;
        if (isReplaced)
            entry.second->object->Destroy();
        return isReplaced;
    });
    if (wasAtEnd)
        ScrollToBottom();
}

void ClanChatMenu::RemoveRequest(int id) {
    // Throws for an id without a row, so the caller looks it up first. The row is destroyed before
    // erase drops the reference to it.
    partRequests.at(id)->object->Destroy();
    partRequests.erase(id);
}

void ClanChatMenu::AddCustomRaceInviteItem(const Message& message) {
    const std::optional<ClanCustomRaceInvite> invite = ClanChatHelper::GetCustomRaceInvite(message);
    if (!Shared::sharedData().Clans.CustomRaceInvitesEnabled || !invite || invite->IsOver())
        return;
    // An invitation sent again under the same id loses its old row and comes back at the bottom,
    // which keeps the list in order of arrival.
    std::erase_if(invites, [&](const Ref<ChatCustomInviteItem>& row) {
        const bool isSame = row->Invite.Id == invite->Id;
        if (isSame)
            row->object->Destroy();
        return isSame;
    });
    const bool wasAtEnd = ShouldScrollToBottom();
    invites.push_back(AddItem<ChatCustomInviteItem>(chatCustomInviteItemTemplate));
    invites.back()->Initialize(*invite);
    if (wasAtEnd)
        ScrollToBottom();
}

void ClanChatMenu::OnClanUpdate() {
    std::erase_if(partRequests, [](const auto& entry) {
        const bool hasLeft = !ClanHelper::IsUserInMyClan(entry.second->UserId());
        if (hasLeft)
            entry.second->object->Destroy();
        return hasLeft;
    });
}

Routine ClanChatMenu::UpdateCustomRaceInvites() {
    constexpr float interval = 10;
    while (true) {
        std::erase_if(invites, [](const Ref<ChatCustomInviteItem>& row) {
            const bool isOver = row->Invite.IsOver();
            if (isOver)
                row->object->Destroy();
            return isOver;
        });
        if (!invites.empty())
            Backend::Instance()->GetServers([self = Ref(this)](const HttpRequest& reply) {
                if (self && reply.IsSuccess())
                    self->RefreshInvites(reply);
            });
        // The first look waits for the rows of the history.
        co_await Seconds(waiting.empty() ? interval : 0.5f);
    }
}

/// A room that no server lists any more is gone.
void ClanChatMenu::RefreshInvites(const HttpRequest& reply) {
    const std::optional<std::vector<RoomListEntry>> rooms = RoomListEntry::ReadAll(reply);
    // An unreadable reply proves nothing about the rooms, so the rows stay. A readable list with
    // no rooms in it removes them all.
    if (!rooms)
        return;
    std::erase_if(invites, [&](const Ref<ChatCustomInviteItem>& row) {
        const auto room = std::ranges::find(*rooms, row->Invite.Id, &RoomListEntry::Name);
        if (room != rooms->end()) {
            row->Refresh(*room);
            return false;
        }
        row->object->Destroy();
        return true;
    });
}

void ClanChatMenu::OnRequestPartPressed() {
    if (!Shared::sharedData().PartRequestSettings.PartRequestsEnabled)
        return ToolTipManager::Instance()->OpenToolTip(Texts::Of("UI_TEMPORARILY_DISABLED"));
    const TimeSpan wait = RequestCooldown::Left();
    // Zero or less means that the cooldown has run out.
    if (wait <= TimeSpan())
        PopupManager::Instance()->OpenPopup("PartRequestPopup");
    else
        ToolTipManager::Instance()->OpenToolTip(
            Texts::Format(Texts::Of("TEAM_PART_REQUEST_TIME_LIMIT"),
                          NetUtils::HumanTimeVerbose(float(wait.TotalSeconds()), false, false, false)));
}
