#pragma once

#include "engine/scene/Component.h"

#include <string>

class FloatAnimation;
class KartPartCounter;
class Text;

/// What only a deal of the day has on its tile in the shop: whether it has been bought, that it costs half, and for a
/// part how many copies it gives and how far the player is with it.
class DailyDealButton : public Component {
public:
    enum class DailyType { SKIN, PART };

    static void Describe(Description<DailyDealButton>& d);

    /// `id` is an item of the driver, or a part.
    void SetRewardInfo(DailyType type, const std::string& id, int index);
    void RefreshStatus();

private:
    bool CanPurchase() const;
    void TogglePurchasable(bool canPurchase) const;

    Ref<SceneObject> ownedElements, notOwnedElements, halfPriceRoot;
    /// Only on tiles for parts.
    Ref<Text> partGainField;
    Ref<KartPartCounter> partCounter;
    Ref<SceneObject> freeItemBackground;
    Ref<FloatAnimation> freeItemFloats;

    DailyType dealType = DailyType::SKIN;
    std::string rewardId;
    int rewardIndex = 0;
};
