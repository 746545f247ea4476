#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "engine/time/DateTime.h"

#include <optional>
#include <string>

class BundleReward;
class Image;
class PartDisplayController;
class Text;
struct SharedChestType;
struct SharedPurchasableItem;
struct SharedShopItem;

/// A card with one bundle of the store: what its chest holds, and what it costs. The chest is named by the product's
/// first reward.
class BundleHelper : public Component {
public:
    /// Tells the product. Once for each showing.
    static inline Event<std::string> OnBundleClicked;

    static void Describe(Description<BundleHelper>& d);
    /// In the colours that the store has for it, else white.
    static void ColorTitle(Text& title, std::string_view productId);

    /// With false it shows what the player has just got.
    void ShowBundle(const std::string& productId, bool suggestPurchase);
    /// From then on this card sells nothing. `ShowBundle` forgets it.
    void SetEndTime(DateTime end) { endTime = end; }
    void OnDisable() override;
    void PurchaseBundle();
    void Leave();

protected:
    /// What stands in the card beside picture and price.
    virtual void ShowContent(const SharedChestType& chest);
    virtual void TellOfClick() const { OnBundleClicked.Raise(bundleId); }

    const std::string& Product() const { return bundleId; }
    /// Hides the row if there is none.
    static void ShowAmount(const Ref<BundleReward>& reward, const std::string& amount);

    /// How much of it is sure to come out of the chest.
    Ref<BundleReward> coins, gems;

private:
    void ShowPrice(const SharedPurchasableItem& item, bool suggestPurchase) const;
    void OnBundleClickedButton();

    Ref<Text> header, valueField, priceField, oldPriceField, bonusContent;
    /// `purchaseArea` offers the bundle, `claimedArea` takes its place once it is the player's.
    Ref<SceneObject> valueObject, purchaseArea, claimedArea;
    Ref<SceneObject> containsOwnedArea;
    Ref<Image> productImage;
    Ref<PartDisplayController> partDisplayController;

    std::string bundleId;
    std::optional<DateTime> endTime;
    bool canClickBundle = false;
};
