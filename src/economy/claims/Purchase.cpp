#include "economy/claims/Purchase.h"

#include "backend/client/Backend.h"
#include "backend/player/User.h"
#include "economy/currencies/CurrencyAnimationController.h"
#include "engine/documents/Texts.h"
#include "race/core/LevelManager.h"
#include "ui/popups/PopupManager.h"

namespace {

/// Only the callback of its request holds it, so it can't outlast that.
std::weak_ptr<const Purchase> runningPurchase;

void EndPurchase(const Purchase& purchase, bool bought) {
    runningPurchase.reset();
    PopupManager::Instance()->EndWaiting();
    if (purchase.owner && purchase.onEnd)
        purchase.onEnd(bought);
}

void FailPurchase(const Purchase& purchase) {
    EndPurchase(purchase, false);
    // After `onEnd`, which may reopen an offer.
    if (!LevelManager::Instance()->IsLevel())
        EconomyCall::ShowError(purchase.errorKey);
}

void SendPurchase(const std::shared_ptr<const Purchase>& purchase) {
    if (const Ref<CurrencyAnimationController>& counters = CurrencyAnimationController::Instance())
        counters->CacheCurrencyCount();
    EconomyCall::Send(purchase->send, [purchase](bool succeeded) {
        if (succeeded)
            EndPurchase(*purchase, true);
        else
            FailPurchase(*purchase);
    });
}

bool HasPaidSince(const User& before, const Purchase& purchase) {
    return std::ranges::any_of(purchase.prices, [&](const Purchase::Price& price) {
        return User::Me()->GetBalance(price.currency) < before.GetBalance(price.currency);
    });
}

/// Who tries again after an error means to buy once, but the first try may have gone through unseen.
void SendUnlessPaid(const std::shared_ptr<const Purchase>& purchase) {
    const auto refresh = [](HttpCallback reply) { Backend::Instance()->RefreshUser(std::move(reply)); };
    EconomyCall::Send(refresh, [purchase, before = User::Me()](bool succeeded) {
        if (!succeeded)
            FailPurchase(*purchase);
        else if (!purchase->owner || HasPaidSince(*before, *purchase))
            EndPurchase(*purchase, false);
        else
            SendPurchase(purchase);
    });
}

} // namespace

bool Purchase::Start() const {
    if (!runningPurchase.expired()) {
        EconomyCall::AskToWait();
        return false;
    }
    const auto wayBack = [owner = owner, onTopUp = onTopUp](bool ok) {
        if (owner && onTopUp)
            onTopUp(ok);
    };
    for (const Price& price : prices)
        if (!CurrencyManager::Instance()->CheckBalance(price.currency, price.amount, true, wayBack))
            return false;

    const auto purchase = std::make_shared<const Purchase>(*this);
    runningPurchase = purchase;
    PopupManager::Instance()->WaitingPopup(Texts::Of(waitingKey), Texts::Of(waitingTitleKey));
    if (EconomyCall::IsRecordInDoubt())
        SendUnlessPaid(purchase);
    else
        SendPurchase(purchase);
    return true;
}
