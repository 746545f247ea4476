#include "presentation/emotes/VanityAction.h"

#include "engine/describe/Description.h"
#include "engine/render/Sprite.h"

void VanityAction::Describe(Description<VanityAction>& d) {
    d.Field("Id", &VanityAction::Id);
    d.Field("ActionSprite", &VanityAction::ActionSprite);
    d.Field("ActionDuration", &VanityAction::ActionDuration);
}
