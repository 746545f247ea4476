#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"

class Image;
class Text;

/// The popup that sells one tier of the season pass for gems.
class ZestPassSkipPopupController : public Component {
public:
    static constexpr const char* popupName = "PurchaseZestPassSkip";

    /// Whether it was bought.
    static inline Event<bool> OnPurchaseFinished;

    static void Describe(Description<ZestPassSkipPopupController>& d);

    void OnEnable() override;
    void PurchaseSkip();

private:
    Ref<Text> currencyText;
    Ref<Image> promoImage;
};
