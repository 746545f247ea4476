#pragma once

#include "backend/data/SharedWeapons.h"

/// A weapon's text id and its weight.
using ItemDropChanceDef = OrderedMap<std::string, int>::value_type;
using ItemDistanceArea = SharedItemDistanceArea;
/// The areas of one race position, the nearest to the leader first.
using ItemDistanceAreaList = std::vector<ItemDistanceArea>;
/// What item boxes give: a row for each race position, the leader's first.
using DropTable = std::vector<ItemDistanceAreaList>;

/// Reads {"itemDrops": [...]}, as a room's data "Weapons" holds it. Throws a `JsonError` if it is no table.
DropTable GetItemsFromJObject(const Json& object);
Json GetJsonDef(const DropTable& table);
/// Positions and distances beyond the table's fall into its last row and area. Null if that row is empty.
const ItemDistanceArea* FindDropArea(const DropTable& table, int position, float distanceToFirst);
