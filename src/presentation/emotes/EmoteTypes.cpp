#include "engine/describe/Types.h"
#include "presentation/emotes/EmoteDisplay.h"
#include "presentation/emotes/EmoteSelector.h"
#include "presentation/emotes/VanityAction.h"
#include "presentation/emotes/VanityActionManager.h"

void AddEmoteTypes(Types& types) {
    types.Add<EmoteDisplay>();
    types.Add<EmoteSelector>();
    types.Add<VanityAction>();
    types.Add<VanityActionManager>();
}
