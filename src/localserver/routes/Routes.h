#pragma once

#include "localserver/web/RouteTable.h"

class GameRooms;

// Each field has one file in this folder: its handlers, and at the end the function that gives them their paths.

void AddAccountRoutes(RouteTable& routes);
void AddAdRoutes(RouteTable& routes);
void AddClanRoutes(RouteTable& routes);
void AddEconomyRoutes(RouteTable& routes);
void AddEventRoutes(RouteTable& routes);
void AddFriendRoutes(RouteTable& routes, const GameRooms& rooms);
void AddHighscoreRoutes(RouteTable& routes);
void AddQuestRoutes(RouteTable& routes);
void AddSeasonRoutes(RouteTable& routes);
void AddServerListRoutes(RouteTable& routes, const GameRooms& rooms);
void AddServiceRoutes(RouteTable& routes);
void AddShopRoutes(RouteTable& routes);
void AddStoreRoutes(RouteTable& routes);
/// Gifts for whoever asks: only for a developer's own server.
void AddTestRoutes(RouteTable& routes);

/// The routes of all fields, but for the last only on demand.
RouteTable AllRoutes(const GameRooms& rooms, bool withTests = false);
