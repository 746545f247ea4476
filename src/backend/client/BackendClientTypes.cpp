/*
 * Adds the client's classes `Backend`, `HttpHelper` and `OnlineChecker` to the given `Types`.
 */
#include "backend/client/Backend.h"
#include "backend/client/HttpHelper.h"
#include "backend/client/OnlineChecker.h"
#include "engine/describe/Types.h"

void AddBackendClientTypes(Types& types) {
    types.Add<Backend>();
    types.Add<HttpHelper>();
    types.Add<OnlineChecker>();
}
