/*
 * Describes an emote to the engine and tells whether the player owns it.
 */
#include "presentation/emotes/VanityAction.h"

#include "engine/describe/Description.h"
#include "engine/render/Sprite.h"
#include "presentation/emotes/VanityActionManager.h"

#include <algorithm>

void VanityAction::Describe(Description<VanityAction>& d) {
    d.Field("ActionType", &VanityAction::ActionType);
    d.Field("Id", &VanityAction::Id);
    d.Field("ActionSprite", &VanityAction::ActionSprite);
    d.Field("EmoteTemplate", &VanityAction::EmoteTemplate);
    d.Field("AnimationTriggerName", &VanityAction::AnimationTriggerName);
    d.Field("ActionDuration", &VanityAction::ActionDuration);
    d.Field("AlwaysUnlocked", &VanityAction::AlwaysUnlocked);
}

bool VanityAction::IsUnlocked() const {
    // The flag is tested first and is enough by itself. Of six emotes that have it,
    // GetUnlockedEmotes lists just the first four, yet all six count as unlocked.
    return AlwaysUnlocked || std::ranges::count(VanityActionManager::Instance()->GetUnlockedEmotes(), name) > 0;
}
