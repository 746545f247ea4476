#pragma once

#include "economy/offers/BundleHelper.h"

/// The card of a bundle with parts for one kart. The chest draws them, so it can only tell how many of each rarity.
class KartSegmentBundleHelper : public BundleHelper {
public:
    /// Instead of `OnBundleClicked`.
    static inline Event<std::string> OnKartBundleClicked;

    static void Describe(Description<KartSegmentBundleHelper>& d);

protected:
    void ShowContent(const SharedChestType& chest) override;
    void TellOfClick() const override { OnKartBundleClicked.Raise(Product()); }

private:
    void ShowParts(const Ref<BundleReward>& row, const SharedChestType& chest, std::string_view rarity) const;

    Ref<Image> kartImage;
    Ref<BundleReward> commonPartsField, rarePartsField, epicPartsField, legendaryPartsField;
};
