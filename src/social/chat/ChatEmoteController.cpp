/*
 * Brings an emote from the selection popup into the clan's chat. The controller opens the popup by
 * its name, and the selector in it fills its grid with one cell for each emote whenever it is
 * enabled. A pressed cell hands its emote to the controller's instance, which passes it to the
 * chat menu, and then closes the popup.
 */
#include "social/chat/ChatEmoteController.h"

#include "core/Extensions.h"
#include "engine/describe/Description.h"
#include "presentation/emotes/EmoteGridItem.h"
#include "presentation/emotes/VanityActionManager.h"
#include "social/chat/ClanChatMenu.h"
#include "ui/popups/PopupManager.h"

void ChatEmoteController::Describe(Description<ChatEmoteController>& d) {
    d.Field("clanChatMenu", &ChatEmoteController::clanChatMenu, Mark::Required);
    d.Method("OpenEmoteSelector", &ChatEmoteController::OpenEmoteSelector);
}

void ChatEmoteController::OpenEmoteSelector() {
    PopupManager::Instance()->OpenPopup("ChatEmoteSelectorPopup");
}

void ChatEmoteController::SendEmoteMessage(const VanityAction& emote) {
    clanChatMenu->Send(emote);
}

void ChatEmoteSelectorController::Describe(Description<ChatEmoteSelectorController>& d) {
    d.Field("emoteGrid", &ChatEmoteSelectorController::emoteGrid, Mark::Required);
    d.Field("selectorTemplate", &ChatEmoteSelectorController::selectorTemplate, Mark::Required);
}

void ChatEmoteSelectorController::OnEnable() {
    // The grid is built anew each time, and without this the cells of the last opening would stay
    // beside the new ones.
    Extensions::DestroyChildren(*emoteGrid);
    for (const Ref<VanityAction>& emote : VanityActionManager::Instance()->vanityActions) {
        EmoteGridItem& cell = *SceneObject::Create(selectorTemplate->object, emoteGrid)->Get<EmoteGridItem>();
        cell.object->name = emote->Id;
        cell.SetClanEmote(emote, false, true);
        // The emote is captured by value, because the loop's reference is gone by the time the
        // button is pressed.
        cell.OnButtonPressed.Add(object, [emote] {
            ChatEmoteController::Instance()->SendEmoteMessage(*emote);
            PopupManager::Instance()->ClosePopup();
        });
    }
}
