#pragma once

#include "engine/scene/Component.h"
#include "engine/time/DateTime.h"

#include <string>
#include <vector>

class BundleHelper;
class CountdownTimer;
class Text;

struct BundlePopupData {
    std::string ProductId;
    /// False once it is the player's.
    bool SuggestPurchase = true;

    /// An offer's products, in the shop's order. With none of them there, the log tells of the offer.
    static std::vector<BundlePopupData> OfOffer(const std::string& offerId, const std::vector<std::string>& products);
};

/// A popup with a card for each bundle that it offers.
class BundlePopupHelper : public Component {
public:
    static void Describe(Description<BundlePopupHelper>& d);

    /// `dualHeader` is the title of a popup for several bundles. One for a single bundle has its own.
    void ShowBundlePopup(const std::vector<BundlePopupData>& bundleData, const std::string& dualHeader = {});
    void ShowBundlePopup(const std::string& productId, bool suggestPurchase);

    /// When the offer ends.
    void SetTimerTargetTime(DateTime target);
    void RemoveTimer();

private:
    void ShowHeader(const BundlePopupData& first, const std::string& dualHeader) const;

    Ref<Text> Header;
    std::vector<Ref<BundleHelper>> Bundles;
    /// May be missing. Its row hides with it.
    Ref<CountdownTimer> TimeLeftText;
    Ref<SceneObject> noCommercialsAd;
};
