/*
 * Takes a purchase from the press of a button to the goods. BuyProductID asks the store, which
 * reports back through its events; ProcessPurchase sorts out what can't be granted now and queues
 * the rest. OnFrame takes one purchase at a time from the queue and has the backend grant it, and
 * the store hears Confirm after the backend's yes. What isn't confirmed stays open in the store
 * and is reported again, so a purchase may be dropped here without being lost. The gift for
 * pre-registration goes its own way, by a note in the settings.
 */
#include "services/store/Purchaser.h"

#include "backend/FindBy.h"
#include "backend/client/Backend.h"
#include "backend/client/OnlineChecker.h"
#include "backend/client/ServerAccounts.h"
#include "backend/data/Shared.h"
#include "backend/data/StoreReceipt.h"
#include "backend/player/User.h"
#include "economy/claims/EconomyCall.h"
#include "economy/currencies/CurrencyAnimationController.h"
#include "engine/base/Strings.h"
#include "engine/describe/Description.h"
#include "engine/describe/Enums.h"
#include "engine/documents/Settings.h"
#include "engine/documents/Texts.h"
#include "engine/time/Time.h"
#include "race/core/LevelManager.h"
#include "services/platform/Services.h"
#include "ui/menu/MenuPlace.h"
#include "ui/menu/MenuStateController.h"
#include "ui/menu/QuietMenu.h"
#include "ui/popups/PopupManager.h"
#include "ui/tooltips/ToolTipManager.h"
#include "ui/tutorial/MenuTutorialController.h"

#include <algorithm>

// The way of a purchase. What the game may ask about products and past purchases is in PurchaserProducts.cpp.

namespace {

/// The store has reported the gift, and the player doesn't have it yet.
constexpr std::string_view openGiftKey = "PREREG_REWARD_OPEN";

// Made of both the server's account and the user, so a purchase begun under one login isn't
// granted under another.
std::string CurrentAccount() {
    return StoreReceipt::AccountOf(ServerAccounts::CurrentId(), User::Me()->Id);
}

/// A receipt of any other form stands for a normal payment.
bool IsDeferredPaymentPurchase(const std::string& receipt) {
    // Some receipts are wrapped: a text under Payload, which may hold another under json, which
    // holds the state. Each layer that is there is unpacked, and one that is missing is passed
    // over. The state may be a number or a text such as "2". If anything doesn't parse, there is
    // no number, and the payment counts as normal.
    std::optional<Json> layer = Json::Parse(receipt, "A receipt");
    for (const char* name : {"Payload", "json"})
        if (layer && (*layer)[name].IsText())
            layer = Json::Parse((*layer)[name].AsText(), "A receipt");
    const Json state = layer ? (*layer)["purchaseState"] : Json();
    const std::optional<int> number = ParseNumber<int>(state.IsText() ? state.AsText() : state.Text());
    constexpr int otherPendingState = 2;
    return number == StoreReceipt::pending || number == otherPendingState;
}

} // namespace

void Purchaser::ProductTextColor::Describe(Description<ProductTextColor>& d) {
    d.Field("bottom", &ProductTextColor::bottom);
    d.Field("top", &ProductTextColor::top);
    d.Field("productId", &ProductTextColor::productId);
}

void Purchaser::Describe(Description<Purchaser>& d) {
    d.Field("customColors", &Purchaser::customColors);
    d.Field("maxGrantRetryCount", &Purchaser::maxGrantRetryCount);
}

void Purchaser::OnAwake() {
    // The listeners are in place before OnLogin is called below, since connecting already reports
    // open purchases.
    Backend::OnLogin.Add(this, &Purchaser::OnLogin);
    Services::store->purchased.Add(this, &Purchaser::ProcessPurchase);
    Services::store->purchaseFailed.Add(this, &Purchaser::OnPurchaseFailed);
    // The login may have come before this object; its event won't be raised again for it.
    if (Backend::HasLoggedIn())
        OnLogin(true);
}

void Purchaser::OnDestroy() {
    Backend::OnLogin.Remove(this, &Purchaser::OnLogin);
    Services::store->purchased.Remove(this, &Purchaser::ProcessPurchase);
    Services::store->purchaseFailed.Remove(this, &Purchaser::OnPurchaseFailed);
}

/// It may have led to another server, whose account has open purchases of its own.
void Purchaser::OnLogin(bool success) {
    if (!success)
        return;
    // A first connection reports the open purchases by itself, so they are asked for here just
    // when the store is already connected. A second login while the first is still connecting
    // starts nothing new.
    if (IsInitialized())
        Services::store->ReportOpenPurchases();
    else if (!connecting.Running())
        connecting = Start(InitializePurchasing());
    if (Settings::Int(openGiftKey) != 0)
        CheckAndProcessPreRegistrationReward();
}

Routine Purchaser::InitializePurchasing() {
    std::vector<StoreService::Offered> products;
    for (const SharedPurchasableItem& item : Shared::sharedData().PurchasableItems)
        if (item.IsIAP())
            products.push_back({item.Name, !item.GetPlatformSpecificNonConsumable()});
    // Before Connect, which reports open purchases while it runs: one that was given up earlier
    // would otherwise be turned away by IsInHand.
    grantRetryCounts.clear();
    const std::shared_ptr<StoreService> store = Services::store;
    const StoreService::Connection connection = co_await store->Connect(products);
    // Set after a failure as well; it tells that an answer has come, not that the store can be
    // used.
    hasAttemptedInitialization = true;
    if (connection == StoreService::Connection::Connected)
        CheckAndStoreCurrentPurchaserSegment();
    else
        Log::Error("OnInitializeFailed: InitializationFailureReason: " + EnumName(connection));
}

void Purchaser::CheckAndStoreCurrentPurchaserSegment() {
    const PurchaserSegment segment = GetPurchaserSegment();
    const int number = static_cast<int>(segment);
    // With nothing stored the comparison is with -1, so a segment with number 0 is sent too.
    if (number == Settings::Int(PurchaserSegmentPrefKey, -1))
        return;
    // Only what the backend has heard is stored, or it would never be told again.
    Backend::Instance()->ChangePurchaserSegment(number, [=](const HttpRequest& reply) {
        if (!reply.IsSuccess())
            return;
        Log::Info(fmt::format("Stored current purchaser segment: {} ({})", EnumName(segment), number));
        Settings::Set(PurchaserSegmentPrefKey, number);
        Settings::Save();
    });
}

void Purchaser::BuyProductID(const std::string& productId) {
    Log::Info("BuyProductID: Trying to purchase: " + productId);
    if (Shared::sharedData().Settings.DisableIapAndroid) {
        if (const Ref<ToolTipManager>& toolTips = ToolTipManager::Instance())
            toolTips->OpenToolTip(Texts::Of("STORE_CLOSED"));
        return;
    }
    const StoreProduct* found = Services::store->Find(productId);
    if (!found || !found->isAvailable)
        return Log::Error("BuyProductID: FAIL. Not purchasing product, either is not found or is not available for "
                          "purchase.");
    // A copy, as the pointer leads into the store's own list, which may change during Buy.
    const StoreProduct product = *found;
    // A second press must not pay for what can't be granted twice.
    if ((!product.isConsumable && IsProductPurchased(productId)) ||
        (IsZestPass(productId) && User::Me()->ZestPassActive))
        return Log::Warning(productId + " is owned already");
    // Before Buy, which may fail at once: OnPurchaseFailed then clears it, and set afterwards it
    // would stay behind.
    begunProduct = productId;
    Services::store->Buy(productId, CurrentAccount());
    OnBeginPurchase.Raise(product);
}

/// Who closes the store's sheet, or can't pay, has done nothing wrong.
void Purchaser::OnPurchaseFailed(const StoreProduct& product, StoreService::Failure reason) {
    using enum StoreService::Failure;
    begunProduct.clear();
    const std::string line = fmt::format("OnPurchaseFailed: FAIL. Product: '{}', PurchaseFailureReason: {}",
                                         product.storeSpecificId, EnumName(reason));
    if (reason == UserCancelled || reason == PaymentDeclined || reason == ExistingPurchasePending)
        Log::Info(line);
    else
        Log::Error(line);
}

/// The store may report a purchase again at any time.
bool Purchaser::IsInHand(const StoreProduct& purchase) const {
    // In hand is what the backend is being asked for, what waits in the queue, and what has failed
    // too often. Without this check, a report that comes twice would queue the same purchase
    // twice. An unknown id gets a count of 0 by being looked up.
    const std::string& id = purchase.transactionId;
    return id == confirming || std::ranges::count(pendingConfirmations, id, &StoreProduct::transactionId) > 0 ||
           grantRetryCounts[id] >= maxGrantRetryCount;
}

void Purchaser::ProcessPurchase(const StoreProduct& purchase) {
    const SharedData& data = Shared::sharedData();
    // Comes before the check of the account, because the local store reports the gift without one.
    // The note in the settings keeps the claim open, so the store's part can be confirmed at once.
    if (purchase.id == data.Settings.PreRegRewardId) {
        Settings::Set(openGiftKey, 1);
        CheckAndProcessPreRegistrationReward();
        return Services::store->Confirm(purchase);
    }
    Log::Info(fmt::format("ProcessPurchase: '{}', transaction {}", purchase.id, purchase.transactionId));
    // Left unconfirmed on purpose. Another account's purchase is reported again after a login, and
    // a pending one when its payment has come in.
    if (IsInHand(purchase) || purchase.account != CurrentAccount() || IsDeferredPaymentPurchase(purchase.receipt))
        return;
    // Confirmed without asking the backend, or the store would report it again after every login.
    if (!purchase.isConsumable && IsProductPurchased(purchase.id)) {
        Log::Info(fmt::format("Already own non-consumable {}, skipping purchase", purchase.id));
        return Services::store->Confirm(purchase);
    }
    pendingConfirmations.push_back(purchase);
}

void Purchaser::OnFrame() {
    // Only the first in the queue is looked at, so one that waits for home also holds up those
    // behind it. While a grant is under way nothing else starts.
    if (confirming || pendingConfirmations.empty() || !IsMomentFor(pendingConfirmations.front()))
        return;
    const StoreProduct purchase = std::move(pendingConfirmations.front());
    pendingConfirmations.pop_front();
    GrantPurchase(purchase);
}

/// What was bought just now is wanted at once. What is left from earlier comes at home, when nothing else is shown and
/// the backend is there.
bool Purchaser::IsMomentFor(const StoreProduct& purchase) const {
    const Ref<MenuStateController>& menu = MenuStateController::Instance();
    if (!menu || menu->IsChanging() || LevelManager::Instance()->IsLoading())
        return false;
    // A purchase begun in the shop is granted right there. Once begunProduct has been cleared, the
    // same product has to wait for a quiet home screen.
    return purchase.id == begunProduct ||
           (menu->CurrentMenuState() == Menus::home && IsMenuQuiet() && OnlineChecker::IsBackendAvailable());
}

void Purchaser::GrantPurchase(const StoreProduct& purchase) {
    // Stays set until the reply, and so keeps OnFrame from sending another and IsInHand from
    // letting this one in again.
    confirming = purchase.transactionId;
    if (!MenuTutorialController::Instance()->IsTutorial())
        PopupManager::Instance()->WaitingPopup(Texts::Of("WAITINGPOPUP_SERVER_BUSY"),
                                               Texts::Of("POPUP_PURCHASE_PROGRESS"));
    CurrencyAnimationController::Instance()->CacheCurrencyCount();
    Log::Info("Confirm purchase @ backend: " + purchase.id);
    const auto send = [purchase](HttpCallback reply) {
        Backend::Instance()->PurchaseRealmoney(purchase.id, purchase.receipt, std::move(reply));
    };
    EconomyCall::Send(send, [self = Ref(this), purchase, place = MenuPlace()](bool succeeded) {
        // Before the check of self: the waiting popup belongs to the PopupManager and must go even
        // if this object is gone. The purchase itself is then still open in the store.
        PopupManager::Instance()->EndWaiting();
        if (!self)
            return;
        // Before any of the ways below, as a purchase that goes back into the queue could never
        // leave it while this is set.
        self->confirming.reset();
        // The player has gone elsewhere, so the purchase loses its right to be granted at once and
        // waits for home like an old one.
        if (place.IsLeft())
            self->begunProduct.clear();
        if (!succeeded)
            self->RetryGrant(purchase);
        else if (place.IsLeft())
            // Shown when home is quiet. The backend grants it once, however often it is asked.
            self->pendingConfirmations.push_back(purchase);
        else
            OnGranted(purchase);
    });
}

/// The player's record with the goods has been stored by now.
void Purchaser::OnGranted(const StoreProduct& purchase) {
    Log::Info(fmt::format("Backend ok for '{}'. Confirm purchase!", purchase.id));
    // Not before the backend's yes: if the game ends between the two, the store still has the
    // purchase and reports it again.
    Services::store->Confirm(purchase);
    OnSuccessfulPurchase.Raise(purchase);
}

void Purchaser::RetryGrant(const StoreProduct& purchase) {
    // With a maxGrantRetryCount of 3, the first two failures put the purchase back into the queue
    // and the third gives it up. The full count then makes IsInHand turn away further reports. If
    // the backend can't be reached the count goes back to 0, so that the next report is let in.
    int& failures = grantRetryCounts[purchase.transactionId];
    if (++failures < maxGrantRetryCount) {
        Log::Warning(fmt::format("{} was not granted, and is tried again", purchase.id));
        return pendingConfirmations.push_back(purchase);
    }
    Log::Warning(fmt::format("{} was not granted too often, and is tried again later", purchase.id));
    begunProduct.clear();
    // Once the backend is back, the store reports it again.
    if (!OnlineChecker::IsBackendAvailable())
        failures = 0;
    EconomyCall::ShowError("ERRORPOPUP_PURCHASE_WAITS");
}

void Purchaser::RestorePurchases() {
    const std::shared_ptr<StoreService> store = Services::store;
    if (!store->IsConnected())
        return Log::Error("RestorePurchases: FAIL. Not initialized.");
    if (!store->CanRestore())
        return Log::Error("RestorePurchases: FAIL. Not supported on this platform.");
    Start([store]() -> Routine {
        Log::Info("RestorePurchases started...");
        // The answer is only logged; nothing is granted here.
        const bool goesOn = co_await store->Restore();
        Log::Info(fmt::format("RestorePurchases continuing: {}. If no further messages, no purchases available to "
                              "restore.",
                              goesOn ? "True" : "False"));
    });
}

/// The store reports the gift only once, so a claim that fails or comes too early is made again after each login.
void Purchaser::CheckAndProcessPreRegistrationReward() {
    const SharedData& data = Shared::sharedData();
    const std::string& id = data.Settings.PreRegRewardId;
    // The one early way out that removes the note. The others below leave it, so OnLogin comes
    // back here after the next login.
    if (IsProductPurchased(id)) {
        Log::Info("Pre-registration reward processing aborted because already claimed!");
        return Settings::Remove(openGiftKey);
    }
    if (!FindBy(data.PurchasableItems, &SharedPurchasableItem::Name, id))
        return Log::Error("Pre-registration reward processing aborted because of invalid item!");
    const std::optional<DateTime> date = DateTime::Parse(data.Settings.PreRegRewardDate);
    if (!date)
        return Log::Error("Pre-registration reward processing aborted because of invalid date!");
    // Reported before its date, the gift stays noted until a login on or after that date.
    if (Time::UtcNow() < *date)
        return Log::Info("Pre-registration reward processing completed without claiming reward for now.");
    // Holds a copy of the id, since the reference leads into the shared data and the reply comes
    // later.
    const auto send = [id](HttpCallback reply) {
        Backend::Instance()->ClaimPreRegistrationReward(id, std::move(reply));
    };
    // Needs nothing of this object, so the note is removed even if the Purchaser is gone when the
    // reply comes.
    EconomyCall::Send(send, [id](bool succeeded) {
        if (!succeeded)
            return Log::Warning(
                "The pre-registration reward was not granted, and is claimed again after the next login");
        Settings::Remove(openGiftKey);
        OnPreRegistrationRewardClaimed.Raise(id);
    });
}
