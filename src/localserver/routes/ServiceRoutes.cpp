#include "localserver/routes/Routes.h"

namespace {

std::string GameData(Call& call) {
    return call.world.DataDocument().Text();
}

Json OnlineCheck(Call&) {
    return Json::Object();
}

Json MaintenanceInfo(Call& call) {
    const Json& settings = call.world.DataDocument()["Settings"];
    Json info = settings["Maintenance"];
    info.Set("ForceMaintenance", settings["ForceMaintenance"]);
    return info;
}

} // namespace

void AddServiceRoutes(RouteTable& routes) {
    routes.Get("/shared", GameData).Public();
    routes.Get("/onlinecheck", OnlineCheck).Public();
    routes.Get("/maintenanceinfo", MaintenanceInfo).Public();
}
