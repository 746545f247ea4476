/*
 * Turns a drop table's JSON into rows of areas and back, and finds the area for a race position
 * and distance. Reading either yields a whole table or throws, so a caller never receives half of
 * one.
 */
#include "weapons/drops/DropTable.h"

#include "engine/describe/Description.h"

#include <algorithm>

namespace {

constexpr std::size_t mostAreasInRow = 6;

ItemDistanceArea ReadArea(const Json& area) {
    if (!area["possibleItems"].IsObject())
        throw JsonError("an area needs \"possibleItems\"");
    return Read<ItemDistanceArea>(area);
}

} // namespace

DropTable GetItemsFromJObject(const Json& object) {
    DropTable table;
    for (const Json& row : object["itemDrops"].Items()) {
        if (row.Size() > mostAreasInRow)
            throw JsonError("a row holds six areas at most");
        std::ranges::transform(row.Items(), std::back_inserter(table.emplace_back()), ReadArea);
    }
    return table;
}

Json GetJsonDef(const DropTable& table) {
    return Json::Object({{"itemDrops", Write(table)}});
}

const ItemDistanceArea* FindDropArea(const DropTable& table, int position, float distanceToFirst) {
    // The clamp below needs at least one row; an empty table would give it an upper bound of -1.
    if (table.empty())
        return nullptr;
    const ItemDistanceAreaList& row = table[std::clamp(position, 0, static_cast<int>(table.size()) - 1)];
    float reach = 0;
    for (const ItemDistanceArea& area : row) {
        // Lengths add up: with areas of 50 and 100, a distance of 50 already belongs to the
        // second.
        reach += area.length;
        if (distanceToFirst < reach)
            return &area;
    }
    return row.empty() ? nullptr : &row.back();
}
