#pragma once

#include "localserver/web/RouteTable.h"

// Each field has one file in this folder: its handlers, and at the end the function that gives them their paths.

void AddAccountRoutes(RouteTable& routes);
void AddServiceRoutes(RouteTable& routes);

/// The routes of all fields.
RouteTable AllRoutes();
