#include "engine/describe/Types.h"
#include "matchmaking/hub/MultiplayerMenuController.h"

void AddHubTypes(Types& types) {
    types.Add<MultiplayerMenuController>();
}
