#include "localserver/routes/Routes.h"

RouteTable AllRoutes(const GameRooms& rooms, bool withTests) {
    RouteTable routes;
    AddAccountRoutes(routes);
    AddAdRoutes(routes);
    AddClanRoutes(routes);
    AddEconomyRoutes(routes);
    AddEventRoutes(routes);
    AddFriendRoutes(routes, rooms);
    AddHighscoreRoutes(routes);
    AddQuestRoutes(routes);
    AddSeasonRoutes(routes);
    AddServerListRoutes(routes, rooms);
    AddServiceRoutes(routes);
    AddShopRoutes(routes);
    AddStoreRoutes(routes);
    if (withTests)
        AddTestRoutes(routes);
    return routes;
}
