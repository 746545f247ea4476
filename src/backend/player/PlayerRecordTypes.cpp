#include "backend/player/PlayerDataHelper.h"
#include "engine/describe/Types.h"

void AddPlayerRecordTypes(Types& types) {
    types.Add<PlayerDataHelper>();
}
