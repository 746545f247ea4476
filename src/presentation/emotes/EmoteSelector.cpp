#include "presentation/emotes/EmoteSelector.h"

#include "engine/describe/Description.h"
#include "engine/interface/Image.h"
#include "engine/interface/controls/Button.h"
#include "presentation/emotes/VanityActionManager.h"

void EmoteSelector::Describe(Description<EmoteSelector>& d) {
    d.Field("emoteOptionPrefab", &EmoteSelector::emoteOptionPrefab);
}

void EmoteSelector::SelectEmote(const Ref<VanityAction>& action) {
    VanityActionManager::Instance()->DoVanityAction(action);
    OnEmoteSelected.Raise(action);
}

void EmoteSelector::OnStart() {
    for (const Ref<VanityAction>& action : VanityActionManager::Instance()->vanityActions) {
        const Ref<SceneObject> option = SceneObject::Create(emoteOptionPrefab, object);
        option->name = action->Id;
        option->Find("Face")->Get<Image>()->SetSprite(action->ActionSprite);
        option->Get<Button>()->clicked.Add(option, [action] { SelectEmote(action); });
    }
}
