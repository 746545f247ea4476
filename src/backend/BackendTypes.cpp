/*
 * Registers the backend's types, so that content can name them. A further type of this folder has
 * to be added here to be found.
 */
#include "backend/client/Backend.h"
#include "backend/client/HttpHelper.h"
#include "backend/data/Shared.h"
#include "backend/data/SharedNewsPopupHelper.h"
#include "backend/player/PlayerDataHelper.h"
#include "engine/describe/Types.h"
#include "net/MainThreadDispatcher.h"

void AddBackendTypes(Types& types) {
    types.Add<Backend>();
    types.Add<HttpHelper>();
    types.Add<MainThreadDispatcher>();
    types.Add<PlayerDataHelper>();
    types.Add<Shared>();
    types.Add<SharedNewsPopupHelper>();
}
