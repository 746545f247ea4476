#include "engine/describe/Types.h"
#include "net/servers/ServerHelper.h"
#include "net/servers/ServerSelection.h"

void AddServerListTypes(Types& types) {
    types.Add<ServerHelper>();
    types.Add<ServerSelectionButton>();
    types.Add<ServerSelectionManager>();
}
