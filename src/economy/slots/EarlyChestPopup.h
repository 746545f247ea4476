#pragma once

#include "engine/base/Function.h"
#include "engine/scene/Component.h"
#include "engine/time/DateTime.h"

class Button;
class Image;
class Sprite;
class Text;

/// Offers to open an unlocking chest at once, for gems. The price falls while it is open, and when the wait is over it
/// closes itself. The slots keep the chest and the request.
class EarlyChestPopup : public Component {
public:
    static void Describe(Description<EarlyChestPopup>& d);

    void OnFrame() override;

    void Setup(const Ref<Sprite>& chest, DateTime openingTime, Function<void(int price)> onSelectCurrency);
    void SelectCurrency();

private:
    double SecondsLeft() const;
    void ShowTimeAndPrice();

    Ref<Image> chestImage;
    Ref<Text> timerText, priceText;
    Ref<Button> currencyButton;

    Function<void(int)> OnSelectCurrency;
    DateTime targetTime;
    int Price = 0;
};
