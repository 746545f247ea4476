/*
 * Builds a row of buttons from the player's chosen emotes and passes a press on. SetupButtons runs
 * at creation and can be called again to rebuild the row; SelectEmote has the VanityActionManager
 * perform the emote and then tells the listeners of OnEmoteSelected.
 */
#include "presentation/emotes/EmoteSelector.h"

#include "engine/describe/Description.h"
#include "engine/interface/Image.h"
#include "engine/interface/controls/Button.h"
#include "presentation/emotes/VanityActionManager.h"

void EmoteOption::Describe(Description<EmoteOption>& d) {
    d.Field("button", &EmoteOption::button);
    d.Field("image", &EmoteOption::image);
    d.Field("background", &EmoteOption::background);
    d.Field("frame", &EmoteOption::frame);
}

void EmoteSelector::Describe(Description<EmoteSelector>& d) {
    d.Field("emoteOptionPrefab", &EmoteSelector::emoteOptionPrefab);
}

void EmoteSelector::SelectEmote(const Ref<VanityAction>& action) {
    VanityActionManager::Instance()->DoVanityAction(action);
    OnEmoteSelected.Raise(action);
}

void EmoteSelector::SetupButtons() {
    for (const Ref<SceneObject>& old : object->Children())
        old->Destroy();
    for (const Ref<VanityAction>& action : VanityActionManager::Instance()->SelectedEmotes()) {
        EmoteOption& option = *CreateFrom(emoteOptionPrefab, object);
        // An empty slot still gets a button, pale and without a picture, so the others keep their
        // places.
        if (!action) {
            option.image->SetEnabled(false);
            option.button->SetInteractable(false);
            option.background->SetAlpha(0.5f);
            // A press there is one beside the emotes.
            option.background->takesPointer = false;
            continue;
        }
        option.object->name = action->Id;
        option.image->SetSprite(action->ActionSprite);
        // The button holds its own reference, so a later change of the selection reaches it only
        // through another SetupButtons.
        option.button->clicked.Add(option.object, [action] { SelectEmote(action); });
    }
}
