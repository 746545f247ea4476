/*
 * Makes the types of the emote screens, bubbles and managers known to the engine's type list.
 */
#include "engine/describe/Types.h"
#include "presentation/emotes/EmoteBubble.h"
#include "presentation/emotes/EmoteController.h"
#include "presentation/emotes/EmoteDef.h"
#include "presentation/emotes/EmoteDisplay.h"
#include "presentation/emotes/EmoteGridItem.h"
#include "presentation/emotes/EmoteManager.h"
#include "presentation/emotes/EmoteSelector.h"
#include "presentation/emotes/EmoteSelectorController.h"
#include "presentation/emotes/EmoteSlot.h"
#include "presentation/emotes/VanityAction.h"
#include "presentation/emotes/VanityActionManager.h"

// A new component or asset of this folder needs its line here, kept in alphabetical order.
// BotEmoteReference has a Describe but no line; it serves as an element of a VanityActionManager
// field.
void AddEmoteTypes(Types& types) {
    types.Add<EmoteBubble>();
    types.Add<EmoteController>();
    types.Add<EmoteDef>();
    types.Add<EmoteDisplay>();
    types.Add<EmoteGridItem>();
    types.Add<EmoteManager>();
    types.Add<EmoteOption>();
    types.Add<EmoteSelector>();
    types.Add<EmoteSelectorController>();
    types.Add<EmoteSlot>();
    types.Add<MenuEmoteButtons>();
    types.Add<VanityAction>();
    types.Add<VanityActionManager>();
}
