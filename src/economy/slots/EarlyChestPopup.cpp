#include "economy/slots/EarlyChestPopup.h"

#include "backend/player/BackendRecords.h"
#include "core/RichTextExtensions.h"
#include "engine/describe/Description.h"
#include "engine/interface/Image.h"
#include "engine/interface/controls/Button.h"
#include "engine/interface/text/Text.h"
#include "engine/time/Time.h"
#include "net/transport/NetUtils.h"
#include "ui/popups/PopupManager.h"

void EarlyChestPopup::Describe(Description<EarlyChestPopup>& d) {
    d.Field("chestImage", &EarlyChestPopup::chestImage, Mark::Required);
    d.Field("timerText", &EarlyChestPopup::timerText, Mark::Required);
    d.Field("priceText", &EarlyChestPopup::priceText, Mark::Required);
    d.Field("currencyButton", &EarlyChestPopup::currencyButton, Mark::Required);
    d.Method("SelectCurrency", &EarlyChestPopup::SelectCurrency);
}

void EarlyChestPopup::Setup(const Ref<Sprite>& chest, DateTime openingTime, Function<void(int)> onSelectCurrency) {
    chestImage->SetSprite(chest);
    targetTime = openingTime;
    OnSelectCurrency = std::move(onSelectCurrency);
    currencyButton->SetInteractable(true);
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
    currencyButton->SetInteractable(false);
    if (const Function<void(int)> choose = std::exchange(OnSelectCurrency, nullptr))
        choose(Price);
}

double EarlyChestPopup::SecondsLeft() const {
    return (targetTime - Time::UtcNow()).TotalSeconds();
}

void EarlyChestPopup::ShowTimeAndPrice() {
    Price = BackendChest::EarlyOpeningPrice(targetTime);
    RichTextExtensions::SetCurrencyText(*priceText, Price);
    timerText->SetText(NetUtils::HumanTimeVerbose(static_cast<float>(SecondsLeft()), false, true, true, true));
}
