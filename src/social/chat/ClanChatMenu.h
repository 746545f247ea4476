#pragma once

#include "social/chat/ChatMenu.h"
#include "social/clans/ClanCustomRaceInvite.h"

#include <deque>
#include <map>

class ChatCustomInviteItem;
class HttpRequest;
class PartRequestChatItem;

/// The clan's chat, in which each message has a row: lines, emotes, news of the clan, part requests, and invitations to
/// custom races.
class ClanChatMenu : public ChatMenu {
public:
    ClanChatMenu() { chatType = ChatType::CLAN; }
    static void Describe(Description<ClanChatMenu>& d);

    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;
    void OnRequestPartPressed();

protected:
    void OnNewMessage(const Message* message) override;
    void InitLog() override;

private:
    /// So that neither a long history nor a flood of lines costs a frame too much.
    static constexpr int rowsPerFrame = 8;

    void AddRows(std::size_t count);
    template<class Row>
    Ref<Row> AddItem(const Ref<SceneObject>& rowTemplate);
    template<class Row>
    void AddLine(const Ref<SceneObject>& rowTemplate, const ChatMessage& message);
    void AddClanChatRow(const Message& message);
    void ShowHint() const;
    void AddPartRequest(const Message& message);
    void AddCustomRaceInviteItem(const Message& message);
    void RemoveRequest(int id);
    void OnClanUpdate();
    Routine UpdateCustomRaceInvites();
    void RefreshInvites(const HttpRequest& reply);

    Ref<SceneObject> contentRoot, partRequestChatItemTemplate, chatMessageItemTemplate, chatEmoteItemTemplate,
        chatInfoItemTemplate, chatCustomInviteItemTemplate;
    /// Stands in the log's place while nobody has written anything.
    Ref<SceneObject> emptyHint;

    /// What has no row yet.
    std::deque<Message> waiting;
    /// The connection is back. The rows stay until the history, which comes line by line, can take their place.
    bool isOutdated = false;
    std::size_t linesBefore = 0;
    /// Lines, emotes and news, as many as the history has.
    std::deque<Ref<SceneObject>> lines;
    std::map<int, Ref<PartRequestChatItem>> partRequests;
    /// The oldest first.
    std::vector<Ref<ChatCustomInviteItem>> invites;
    RoutineHandle refreshing;
};
