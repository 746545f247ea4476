#include "engine/describe/Types.h"
#include "net/transport/MainThreadDispatcher.h"

void AddTransportTypes(Types& types) {
    types.Add<MainThreadDispatcher>();
}
