#pragma once

#include "economy/shop/ShopController.h"

#include <string>

/// The mark on the way into the shop: something is free there, or else, on Sundays, there are more deals.
class FreeIndicator : public Component {
public:
    static void Describe(Description<FreeIndicator>& d);

    /// The section of the shop that has something free which the home screen doesn't offer, too.
    static std::optional<ShopController::ShopCategory> FindFreeShopItem();
    static bool CheckForFreeShopItems();

    void OnEnable() override;
    void OnDisable() override;

private:
    void OnMenuStateChanged(const std::string&) { Refresh(); }
    void Refresh();

    Ref<SceneObject> indicatorRoot, saleText;
};
