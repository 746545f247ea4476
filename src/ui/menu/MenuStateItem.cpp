#include "ui/menu/MenuStateItem.h"

#include "engine/describe/Description.h"
#include "engine/render/Sprite.h"

void MenuStateItem::Describe(Description<MenuStateItem>& d) {
    d.Field("ID", &MenuStateItem::ID);
    d.Field("headerTranslationID", &MenuStateItem::headerTranslationID);
    d.Field("isMultiLink", &MenuStateItem::isMultiLink);
    d.Field("parentID", &MenuStateItem::parentID);
    d.Field("showGarage", &MenuStateItem::showGarage);
    d.Field("showChestDisplay", &MenuStateItem::showChestDisplay);
    d.Field("showMatchmakingDisplay", &MenuStateItem::showMatchmakingDisplay);
    d.Field("requireBackendLogin", &MenuStateItem::requireBackendLogin);
    d.Field("canBeReturnedTo", &MenuStateItem::canBeReturnedTo);
    d.Field("opensByItself", &MenuStateItem::opensByItself);
    // In content, "type" names the component.
    d.Field("menuType", &MenuStateItem::type);
    d.Field("backgroundSprite", &MenuStateItem::backgroundSprite);
    d.Field("DisableBackButton", &MenuStateItem::DisableBackButton);
}

void MenuStateItem::SetPrevious(const std::string& id) {
    if (previousID.empty() || !canBeReturnedTo)
        previousID = id;
}
