/*
 * Runs a chat log and its input field, for the clan or for a custom race as `chatType` says. While
 * enabled it listens to the matching helper: a message adds one row, and null rebuilds the log
 * from the helper's stored messages. Rows are censored, coloured and joined into a single text
 * that is cut to the history's length. Typed lines go through `Send` to the helper, and `Send`
 * itself adds no row.
 */
#include "social/chat/ChatMenu.h"

#include "core/JsonExtensions.h"
#include "core/TextUtility.h"
#include "engine/input/Input.h"
#include "engine/interface/Ui.h"
#include "engine/interface/controls/ScrollView.h"
#include "engine/interface/controls/TextInput.h"
#include "engine/interface/text/Text.h"
#include "matchmaking/custom/CustomRaceChatHelper.h"
#include "presentation/emotes/VanityAction.h"
#include "social/clans/ClanChatHelper.h"
#include "social/textfilter/CheckBadWords.h"
#include "ui/keys/KeyShortcut.h"
#include "ui/tooltips/ToolTipManager.h"

namespace {

/// Without its first lines, if there are more than the history keeps.
std::string LatestLines(std::string_view text) {
    // Goes back from the end by one line break more than the lines to keep, as the text itself
    // ends with one. If two were kept, "a\nb\nc\n" would meet the breaks at 5, 3 and 1 and leave
    // "b\nc\n". When the breaks run out first, the whole text stays. The test for 0 keeps `begin -
    // 1` from wrapping round.
    size_t begin = text.size();
    for (int lines = 0; lines <= CustomRaceChatHelper::historyLength; ++lines) {
        begin = begin == 0 ? text.npos : text.rfind('\n', begin - 1);
        if (begin == text.npos)
            return std::string(text);
    }
    return std::string(text.substr(begin + 1));
}

} // namespace

void ChatMenu::Describe(Description<ChatMenu>& d) {
    d.Field("Chat", &ChatMenu::Chat);
    d.Field("InputField", &ChatMenu::InputField, Mark::Required);
    d.Field("chatScroll", &ChatMenu::chatScroll, Mark::Required);
    d.Field("checkBadWords", &ChatMenu::checkBadWords, Mark::Required);
    d.Field("chatType", &ChatMenu::chatType);
    d.Method("OnEndEdit", &ChatMenu::OnEndEdit);
    d.Method<void, ChatMenu>("Send", &ChatMenu::Send);
}

void ChatMenu::OnEnable() {
    if (chatType == ChatType::CLAN)
        ClanChatHelper::OnNewMessage.Add(this, &ChatMenu::OnNewMessage);
    else
        CustomRaceChatHelper::OnNewMessage.Add(this, &ChatMenu::OnNewMessage);
    // Nothing is heard while disabled, so the log is built anew from the stored messages.
    InitLog();
}

void ChatMenu::OnDisable() {
    // Taken off both helpers, so this doesn't depend on what `chatType` is by now.
    ClanChatHelper::OnNewMessage.Remove(this, &ChatMenu::OnNewMessage);
    CustomRaceChatHelper::OnNewMessage.Remove(this, &ChatMenu::OnNewMessage);
}

const FixedSizedQueue<Message>& ChatMenu::MessageList() const {
    return chatType == ChatType::CLAN ? ClanChatHelper::Instance()->messages
                                      : CustomRaceChatHelper::Instance()->messages;
}

void ChatMenu::OnNewMessage(const Message* message) {
    if (message)
        AddRow(GetStyledChatMessge(*message));
    else
        InitLog();
}

void ChatMenu::InitLog() {
    Chat->SetText("");
    for (const Message& message : MessageList())
        AddRow(GetStyledChatMessge(message));
    ScrollToBottom();
}

std::string ChatMenu::GetStyledChatMessge(const Message& message) const {
    // Markup is removed from what players wrote before the colour tags are put around it, so a
    // message can't bring tags of its own.
    const auto shown = [this](const std::string& text) {
        return TextUtility::WithoutMarkup(checkBadWords->CensorBadWord(text));
    };
    const std::optional<ChatMessage> line = JsonExtensions::ParseJson<ChatMessage>(message.StringValue());
    // A message that can't be parsed still gets a row, with its raw text and no name.
    if (!line) {
        Log::Error("Could not parse chat message: " + std::string(message.StringValue()));
        return shown(std::string(message.StringValue()));
    }
    // Other types than a plain message show only their content, without a sender.
    if (line->MessageType != ChatMessageType::MESSAGE)
        return "<color=Mist>" + shown(line->Content) + "</color>";
    return "<color=TealLight>" + shown(line->Username) + "</color> " + shown(line->Content);
}

/// Who has scrolled up to read isn't pulled down.
void ChatMenu::AddRow(const std::string& text) {
    // Has to be asked before the text grows, since the new row changes where the end is.
    const bool wasAtEnd = ShouldScrollToBottom();
    Chat->SetText(LatestLines(Chat->GetText() + text + "\n"));
    if (wasAtEnd)
        ScrollToBottom();
}

bool ChatMenu::ShouldScrollToBottom() const {
    // Zero is the bottom, and the small margin allows for float error.
    return chatScroll->Position().y < 0.001f;
}

void ChatMenu::ScrollToBottom() {
    // Rows that come quickly after each other would otherwise leave several of these routines
    // running at once.
    scrolling.Stop();
    scrolling = Start(ScrollWhenPlaced());
}

/// Again when the new lines have found their places.
Routine ChatMenu::ScrollWhenPlaced() {
    co_await EndOfFrame();
    chatScroll->SetPosition({});
    co_await NextFrame();
    co_await NextFrame();
    chatScroll->SetPosition({});
}

void ChatMenu::OnEndEdit(std::string) {
    if (Input::KeyPressed(Key::Enter) || Input::KeyPressed(Key::Escape))
        KeyShortcut::TakeKeys();
    // Editing can also end without Enter, as by Escape. The text then stays in the field and isn't
    // sent.
    if (!Input::KeyPressed(Key::Enter))
        return;
    Send();
    // Gives the field the focus again, so that the player can write the next line at once.
    Ui::Focus(InputField);
}

void ChatMenu::Send() {
    Send(InputField->GetText());
    InputField->SetText("");
}

void ChatMenu::Send(const std::string& message) {
    if (message.empty())
        return;
    const std::string line = checkBadWords->CensorBadWord(message);
    // Only the clan's chat goes on to the connection check below.
    if (chatType == ChatType::CUSTOM_RACE)
        return CustomRaceChatHelper::Instance()->SendMessage(line);
    ClanChatHelper& chat = *ClanChatHelper::Instance();
    chat.SendMessage(line);
    // The line has been handed over already, so the tooltip comes in addition to sending, not
    // instead of it.
    if (!chat.IsConnected())
        ToolTipManager::Instance()->OpenToolTip(Texts::Of("TEAM_CHAT_WAITS"));
}

// Emotes go to the clan's chat whatever `chatType` is, with the id as the content that
// `ChatEmoteItem` looks up.
void ChatMenu::Send(const VanityAction& emote) {
    if (!emote.Id.empty())
        ClanChatHelper::Instance()->SendMessage(emote.Id, ChatMessageType::EMOTE);
}
