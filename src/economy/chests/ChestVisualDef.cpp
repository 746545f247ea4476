/*
 * Lists by name the described fields of the looks for chests and for the items in them.
 */
#include "economy/chests/ChestVisualDef.h"

#include "engine/describe/Description.h"
#include "engine/render/Sprite.h"

void ChestVisualDef::Describe(Description<ChestVisualDef>& d) {
    // GetChestVisuals compares this with the look named by the chest type.
    d.Field("ID", &ChestVisualDef::ID);
    d.Field("displayChest", &ChestVisualDef::displayChest);
    d.Field("icon", &ChestVisualDef::icon);
    d.Field("templateName", &ChestVisualDef::templateName);
    d.Field("InfoTextType", &ChestVisualDef::InfoTextType);
    d.Field("altIcon", &ChestVisualDef::altIcon);
}

// The description is not among these fields, as ChestManager fills it in for currency drops on a
// copy.
void ChestItemVisualDef::Describe(Description<ChestItemVisualDef>& d) {
    d.Field("itemID", &ChestItemVisualDef::itemID);
    d.Field("friendlyName", &ChestItemVisualDef::friendlyName);
    d.Field("bgColor", &ChestItemVisualDef::bgColor);
    d.Field("icon", &ChestItemVisualDef::icon);
    d.Field("localization", &ChestItemVisualDef::localization);
}
