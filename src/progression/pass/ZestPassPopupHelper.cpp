#include "progression/pass/ZestPassPopupHelper.h"

#include "engine/describe/Description.h"
#include "engine/interface/text/Text.h"
#include "engine/scene/SceneObject.h"
#include "services/store/Purchaser.h"

namespace {

void ShowPrice(const std::vector<Ref<Text>>& labels, const char* product) {
    for (const Ref<Text>& label : labels)
        label->SetText(Purchaser::GetLocalPrice(product));
}

} // namespace

void ZestPassPopupHelper::Describe(Description<ZestPassPopupHelper>& d) {
    using Self = ZestPassPopupHelper;
    d.Field("currentPriceTexts", &Self::currentPriceTexts);
    d.Field("originalPriceTexts", &Self::originalPriceTexts);
    d.Field("currentPlus10PriceTexts", &Self::currentPlus10PriceTexts);
    d.Field("originalPlus10PriceTexts", &Self::originalPlus10PriceTexts);
    d.Field("discountItems", &Self::discountItems);
    d.Field("regularItems", &Self::regularItems);
    d.Method("BuyProduct", &Self::BuyProduct);
    d.Method("BuyProduct10", &Self::BuyProduct10);
}

void ZestPassPopupHelper::Initialize(bool discount) {
    isDiscounted = discount;
    Refresh();
}

const char* ZestPassPopupHelper::Product() const {
    return isDiscounted ? Purchaser::ZestPassDiscountedProductId : Purchaser::ZestPassProductId;
}

const char* ZestPassPopupHelper::Product10() const {
    return isDiscounted ? Purchaser::ZestPass10DiscountedProductId : Purchaser::ZestPass10ProductId;
}

void ZestPassPopupHelper::Refresh() const {
    for (const Ref<SceneObject>& item : discountItems)
        item->SetActive(isDiscounted);
    for (const Ref<SceneObject>& item : regularItems)
        item->SetActive(!isDiscounted);
    ShowPrice(currentPriceTexts, Product());
    ShowPrice(currentPlus10PriceTexts, Product10());
    ShowPrice(originalPriceTexts, Purchaser::ZestPassProductId);
    ShowPrice(originalPlus10PriceTexts, Purchaser::ZestPass10ProductId);
}

void ZestPassPopupHelper::BuyProduct() {
    Purchaser::Instance()->BuyProductID(Product());
}

void ZestPassPopupHelper::BuyProduct10() {
    Purchaser::Instance()->BuyProductID(Product10());
}
