/*
 * Fills the rows of the clan's chat from a `ChatMessage`: lines of text, emotes and notices about
 * the clan. All of them go through `ShowSender` for name, time and status, and text and emotes
 * reach it through `ShowBubble`. The emote and notice rows check the message before they touch a
 * widget, so a row that gives false is left as it was.
 */
#include "social/chat/ChatItems.h"

#include "backend/player/User.h"
#include "core/JsonExtensions.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "engine/scene/SceneObject.h"
#include "presentation/emotes/EmoteGridItem.h"
#include "presentation/emotes/VanityActionManager.h"
#include "social/chat/ChatEmoteController.h"
#include "social/clans/ClanHelper.h"
#include "social/clans/ClanManager.h"
#include "social/profile/NameColorer.h"

void ChatItem::Describe(Description<ChatItem>& d) {
    d.Field("nameText", &ChatItem::nameText, Mark::Required);
    d.Field("timeText", &ChatItem::timeText, Mark::Required);
    d.Field("clanStatusText", &ChatItem::clanStatusText, Mark::Required);
    d.Field("nameColorer", &ChatItem::nameColorer, Mark::Required);
}

// `userId` decides the name's colour and `roleOf` whose clan status is shown. They differ where a
// notice shows the role of somebody else, or `nobody` for a dash.
void ChatItem::ShowSender(const std::string& name, int userId, int roleOf, DateTime time) {
    nameText->SetText(name);
    timeText->SetText(ClanManager::TimeSince(time));
    clanStatusText->SetText(roleOf == ClanInfoMessage::nobody ? "-"
                                                              : ClanHelper::GetClanMemberStatusTranslation(roleOf));
    // A writer who isn't found in the clan gets the colour of a default `User`, so no earlier
    // colour stays on the row.
    const ClanMember* member = ClanHelper::GetClanMember(userId);
    nameColorer->RefreshColor(member ? member->PublicUser.ToUser() : User());
}

void ChatBubble::Describe(Description<ChatBubble>& d) {
    d.Base<ChatItem>();
    d.Field("bubble", &ChatBubble::bubble, Mark::Required);
    d.Field("leftGap", &ChatBubble::leftGap, Mark::Required);
    d.Field("rightGap", &ChatBubble::rightGap, Mark::Required);
    d.Field("ownColor", &ChatBubble::ownColor);
    d.Field("otherColor", &ChatBubble::otherColor);
}

void ChatBubble::ShowBubble(const ChatMessage& message) {
    const bool isOwn = message.UserId == User::Me()->Id;
    ShowSender(message.Username, message.UserId, message.UserId, message.Timestamp);
    bubble->SetColor(isOwn ? ownColor : otherColor);
    // The gap takes up the free side: on the left it moves the player's own bubble to the right.
    leftGap->SetActive(isOwn);
    rightGap->SetActive(!isOwn);
}

void ChatMessageItem::Describe(Description<ChatMessageItem>& d) {
    d.Base<ChatBubble>();
    d.Field("messageText", &ChatMessageItem::messageText, Mark::Required);
}

// Any content can stand as text, so this one never refuses.
bool ChatMessageItem::Initialize(const ChatMessage& message) {
    ShowBubble(message);
    messageText->SetText(message.Content);
    return true;
}

void ChatEmoteItem::Describe(Description<ChatEmoteItem>& d) {
    d.Base<ChatBubble>();
    d.Field("emoteGridItem", &ChatEmoteItem::emoteGridItem, Mark::Required);
}

bool ChatEmoteItem::Initialize(const ChatMessage& message) {
    // An emote message carries only the emote's id as its content. An id that isn't known here is
    // refused.
    const Ref<VanityAction> emote = VanityActionManager::Instance()->GetEmoteDef(message.Content);
    if (!emote)
        return false;
    ShowBubble(message);
    // The last argument is true until `LogInitDone` is set, which tells emotes from the first
    // filling of the log from those that come later.
    emoteGridItem->SetClanEmote(emote, true, !ChatEmoteController::LogInitDone);
    return true;
}

void InfoChatItem::InfoItemSetting::Describe(Description<InfoItemSetting>& d) {
    d.Field("Type", &InfoItemSetting::Type);
    d.Field("Color", &InfoItemSetting::Color);
    d.Field("LocalizationKey", &InfoItemSetting::LocalizationKey);
    d.Field("ShowRole", &InfoItemSetting::ShowRole);
    d.Field("ShowTargetPlayerRole", &InfoItemSetting::ShowTargetPlayerRole);
}

void InfoChatItem::Describe(Description<InfoChatItem>& d) {
    d.Base<ChatItem>();
    d.Field("settings", &InfoChatItem::settings);
    d.Field("backgroundImage", &InfoChatItem::backgroundImage, Mark::Required);
    d.Field("infoText", &InfoChatItem::infoText, Mark::Required);
    d.Field("targetText", &InfoChatItem::targetText, Mark::Required);
}

/// The notices that the chat makes itself are plain text.
bool InfoChatItem::Initialize(const ChatMessage& message) {
    // Anything that doesn't open like a JSON object is refused before it is parsed.
    if (!message.Content.starts_with('{'))
        return false;
    const auto info = JsonExtensions::ParseJson<ClanInfoMessage>(message.Content);
    // `info` may be empty here, so the test below must come before either of the two is
    // dereferenced. A type without a setting is refused as well.
    const auto setting = std::ranges::find(settings, info ? info->Type : "", &InfoItemSetting::Type);
    if (!info || setting == settings.end())
        return false;
    Create(*setting, *info, message.Timestamp, message.UserId);
    return true;
}

void InfoChatItem::Create(const InfoItemSetting& setting, const ClanInfoMessage& info, DateTime timeStamp, int userId) {
    // `ShowRole` decides first, and without it `ShowTargetPlayerRole` does nothing. With both set,
    // a notice about a kick shows the status of who was kicked. With `ShowRole` alone it is that
    // of the message's sender.
    const int roleOf = !setting.ShowRole              ? ClanInfoMessage::nobody
                       : setting.ShowTargetPlayerRole ? info.TargetUserId
                                                      : userId;
    // Name and colour are those of the creator named in the notice, not of the message's sender.
    ShowSender(info.CreatedUser, info.CreatedUserId, roleOf, timeStamp);
    backgroundImage->SetColor(setting.Color);
    const std::string words = Texts::Of(setting.LocalizationKey);
    // A key without a text is shown itself, so that the row isn't blank.
    infoText->SetText(words.empty() ? setting.LocalizationKey : words);
    // Only these two types show a target. For the others the text is hidden, even if the notice
    // names one.
    const bool hasTarget = info.Type == ClanInfoMessage::KickedType || info.Type == ClanInfoMessage::InvitedType;
    targetText->object->SetActive(hasTarget);
    targetText->SetText(info.TargetUser.value_or(""));
}
