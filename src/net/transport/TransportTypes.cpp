#include "engine/describe/Types.h"
#include "net/transport/MainThreadDispatcher.h"
#include "net/transport/SocketHelper.h"

void AddTransportTypes(Types& types) {
    types.Add<MainThreadDispatcher>();
    // The server's clock and what has arrived are there before anybody steps; what anybody sends leaves in that frame.
    types.Add<SocketHelper>().Order(Pass::Fixed, -1000).Order(Pass::Frame, -1000).Order(Pass::Late, 1000);
}
