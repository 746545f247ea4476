#include "localserver/routes/Routes.h"

RouteTable AllRoutes() {
    RouteTable routes;
    AddAccountRoutes(routes);
    AddServiceRoutes(routes);
    return routes;
}
