#include "localserver/rooms/GameRooms.h"
#include "localserver/routes/Routes.h"

void AddServerListRoutes(RouteTable& routes, const GameRooms& rooms) {
    const auto list = [&rooms](Call& call) {
        return Json::List(std::vector{rooms.ServerEntry(call.request.ownAddress)});
    };
    routes.Get("/servers", list).Public();
    // The one server serves every region.
    routes.Get("/servers/region/{region}", [list](Call& call, const std::string&) { return list(call); }).Public();
}
