#include "localserver/routes/Routes.h"

RouteTable AllRoutes(const GameRooms& rooms) {
    RouteTable routes;
    AddAccountRoutes(routes);
    AddHighscoreRoutes(routes);
    AddServerListRoutes(routes, rooms);
    AddServiceRoutes(routes);
    return routes;
}
