#pragma once

#include "engine/scene/Component.h"
#include "net/room/ChatMessage.h"
#include "net/transport/FixedSizedQueue.h"

class CheckBadWords;
class ScrollView;
class Text;
class TextInput;
class VanityAction;

enum class ChatType { CUSTOM_RACE, CLAN };

/// A chat as one text that grows, with a field to write in. The lobby of a custom race has one.
class ChatMenu : public Component {
public:
    static void Describe(Description<ChatMenu>& d);

    void OnEnable() override;
    void OnDisable() override;

    /// Enter sends the line, and the player can write the next one at once.
    void OnEndEdit(std::string line);
    /// What the field holds.
    void Send();
    void Send(const std::string& message);
    /// To the clan, whichever chat this is.
    void Send(const VanityAction& emote);

protected:
    /// Null: the history has been emptied.
    virtual void OnNewMessage(const Message* message);
    virtual void InitLog();
    virtual void AddRow(const std::string& text);

    const FixedSizedQueue<Message>& MessageList() const;
    bool ShouldScrollToBottom() const;
    void ScrollToBottom();

    ChatType chatType = ChatType::CUSTOM_RACE;
    Ref<ScrollView> chatScroll;

private:
    std::string GetStyledChatMessge(const Message& message) const;
    Routine ScrollWhenPlaced();

    Ref<Text> Chat;
    Ref<TextInput> InputField;
    Ref<CheckBadWords> checkBadWords;
    RoutineHandle scrolling;
};
