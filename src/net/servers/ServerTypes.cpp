#include "engine/describe/Types.h"
#include "net/servers/ServerHelper.h"

void AddServerListTypes(Types& types) {
    types.Add<ServerHelper>();
}
