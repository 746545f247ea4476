#pragma once

#include "engine/scene/Component.h"

#include <string>

/// The mark on the way into the shop: something is free there, or else, on Sundays, there are more deals.
class FreeIndicator : public Component {
public:
    static void Describe(Description<FreeIndicator>& d);

    static bool CheckForFreeShopItems();

    void OnEnable() override;
    void OnDisable() override;

private:
    void OnMenuStateChanged(const std::string&) { Refresh(); }
    void Refresh();

    Ref<SceneObject> indicatorRoot, saleText;
};
