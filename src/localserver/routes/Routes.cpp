#include "localserver/routes/Routes.h"

RouteTable AllRoutes(const GameRooms& rooms) {
    RouteTable routes;
    AddAccountRoutes(routes);
    AddEconomyRoutes(routes);
    AddHighscoreRoutes(routes);
    AddSeasonRoutes(routes);
    AddServerListRoutes(routes, rooms);
    AddServiceRoutes(routes);
    return routes;
}
