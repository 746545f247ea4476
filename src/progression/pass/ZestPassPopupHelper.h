#pragma once

#include "engine/scene/Component.h"

#include <vector>

class Text;

/// The prices in the popup of the season pass, and its buttons. At a season's end the pass costs less.
class ZestPassPopupHelper : public Component {
public:
    static void Describe(Description<ZestPassPopupHelper>& d);

    void Initialize(bool discount);
    void Refresh() const;

    void BuyProduct();
    /// With ten tiers.
    void BuyProduct10();

private:
    const char* Product() const;
    const char* Product10() const;

    std::vector<Ref<Text>> currentPriceTexts, originalPriceTexts, currentPlus10PriceTexts, originalPlus10PriceTexts;
    std::vector<Ref<SceneObject>> discountItems, regularItems;

    bool isDiscounted = false;
};
