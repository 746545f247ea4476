#pragma once

#include "engine/base/Function.h"
#include "engine/scene/Component.h"
#include "engine/time/DateTime.h"

class Button;
class Image;
class Sprite;
class Text;

/// Offers to open an unlocking chest at once for gems, or to halve its time for an advertisement. The price falls while
/// it is open, and when the wait is over it closes itself. The slots keep the chest and the request.
class EarlyChestPopup : public Component {
public:
    /// With less time left than that, an advertisement opens the chest.
    static constexpr int secondsOpenedByAd = 1800;

    static void Describe(Description<EarlyChestPopup>& d);

    void OnFrame() override;

    void Setup(const Ref<Sprite>& chest, DateTime openingTime, Function<void(int price)> onSelectCurrency,
               Function<void()> onSelectAd);
    void RefreshTargetTime(DateTime openingTime) { targetTime = openingTime; }
    /// Each choice switches both buttons off, until the slots know what has come of it.
    void ToggleButtonsInteractive(bool interactive) { isWaiting = !interactive; }
    void SelectCurrency();
    void SelectAd();

private:
    double SecondsLeft() const;
    void ShowTimeAndPrice();
    void RefreshAdButton();

    Ref<Image> chestImage;
    Ref<Text> timerText, priceText, adButtonTitle;
    Ref<Button> currencyButton, adButton;

    Function<void(int)> OnSelectCurrency;
    Function<void()> OnSelectAd;
    bool isWaiting = false;
    DateTime targetTime;
    int Price = 0;
};
