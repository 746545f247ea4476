/*
 * Shows the time left and the gem price of one chest, and hands the player's choice to the
 * callbacks given in Setup. While it is the current popup, each frame works out time, price and
 * buttons anew from targetTime, or closes it when no time is left. A choice sets isWaiting, which
 * keeps both buttons off through these refreshes until ToggleButtonsInteractive or another Setup
 * clears it.
 */
#include "economy/slots/EarlyChestPopup.h"

#include "backend/data/Currency.h"
#include "backend/player/BackendRecords.h"
#include "backend/player/User.h"
#include "core/RichTextExtensions.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Image.h"
#include "engine/interface/controls/Button.h"
#include "engine/interface/text/Text.h"
#include "engine/time/Time.h"
#include "net/transport/NetUtils.h"
#include "services/ads/AdManager.h"
#include "ui/popups/PopupManager.h"

void EarlyChestPopup::Describe(Description<EarlyChestPopup>& d) {
    d.Field("chestImage", &EarlyChestPopup::chestImage, Mark::Required);
    d.Field("timerText", &EarlyChestPopup::timerText, Mark::Required);
    d.Field("priceText", &EarlyChestPopup::priceText, Mark::Required);
    d.Field("currencyButton", &EarlyChestPopup::currencyButton, Mark::Required);
    d.Field("adButton", &EarlyChestPopup::adButton, Mark::Required);
    d.Field("adButtonTitle", &EarlyChestPopup::adButtonTitle, Mark::Required);
    d.Method("SelectAd", &EarlyChestPopup::SelectAd);
    d.Method("SelectCurrency", &EarlyChestPopup::SelectCurrency);
}

void EarlyChestPopup::Setup(const Ref<Sprite>& chest, DateTime openingTime, Function<void(int)> onSelectCurrency,
                            Function<void()> onSelectAd) {
    chestImage->SetSprite(chest);
    targetTime = openingTime;
    OnSelectCurrency = std::move(onSelectCurrency);
    OnSelectAd = std::move(onSelectAd);
    // Has to be cleared before the refresh below, which sets the buttons by it. Refreshing at once
    // keeps the last chest's time and price from showing until the next frame.
    isWaiting = false;
    ShowTimeAndPrice();
}

void EarlyChestPopup::OnFrame() {
    const Ref<PopupController> popup = Get<PopupController>();
    // It stays active while it fades away.
    if (PopupManager::Instance()->CurrentOpenPopup() != popup)
        return;
    if (SecondsLeft() > 0)
        ShowTimeAndPrice();
    else
        popup->OnClosePopup();
}

void EarlyChestPopup::SelectCurrency() {
    isWaiting = true;
    // The callback is taken out before it runs, so a second press finds none and cannot buy again;
    // Setup brings a new one.
    if (const Function<void(int)> choose = std::exchange(OnSelectCurrency, nullptr))
        choose(Price);
}

void EarlyChestPopup::SelectAd() {
    isWaiting = true;
    OnSelectAd();
}

double EarlyChestPopup::SecondsLeft() const {
    return (targetTime - Time::UtcNow()).TotalSeconds();
}

void EarlyChestPopup::RefreshAdButton() {
    const bool isReady = AdManager::CanEarnReward();
    const bool opens = SecondsLeft() < secondsOpenedByAd;
    adButton->object->SetActive(User::Me()->GetBalance(Currency::chestTickets) > 0);
    adButton->SetInteractable(isReady && !isWaiting);
    // Loading comes before both other titles. When ready, 1799 seconds left give the title for
    // opening and 1800 the one for halving.
    adButtonTitle->SetText(Texts::Of(!isReady ? "BUTTON_AD_LOADING"
                                     : opens  ? "BUTTON_OPEN_NOW"
                                              : "TOOLTIP_HALVE_TIME"));
}

void EarlyChestPopup::ShowTimeAndPrice() {
    RefreshAdButton();
    currencyButton->SetInteractable(!isWaiting);
    // Worked out anew each time, so it follows both the clock and a target moved by
    // RefreshTargetTime.
    Price = BackendChest::EarlyOpeningPrice(targetTime);
    RichTextExtensions::SetCurrencyText(*priceText, Price);
    timerText->SetText(NetUtils::HumanTimeVerbose(static_cast<float>(SecondsLeft()), false, true, true, true));
}
