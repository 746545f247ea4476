#include "localserver/routes/Routes.h"

RouteTable AllRoutes(const GameRooms& rooms) {
    RouteTable routes;
    AddAccountRoutes(routes);
    AddClanRoutes(routes);
    AddEconomyRoutes(routes);
    AddFriendRoutes(routes, rooms);
    AddHighscoreRoutes(routes);
    AddSeasonRoutes(routes);
    AddServerListRoutes(routes, rooms);
    AddServiceRoutes(routes);
    return routes;
}
