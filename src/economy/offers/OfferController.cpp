/*
 * Chooses the one bundle popup that home brings up by itself, and tells the analytics events what
 * was seen, clicked and bought. `CheckBundles` starts a routine that waits until the store and the
 * deals are ready, then tries the kinds of offer in a fixed order until one reports success. What
 * has been shown is kept in the settings, where the next check finds it. `lastDisplayedOfferId`
 * ties the steps together: opening a popup sets it, and later clicks and purchases are told with
 * it.
 */
#include "economy/offers/OfferController.h"

#include "backend/FindBy.h"
#include "backend/config/ABTestManager.h"
#include "backend/data/DailyDeals.h"
#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "core/InvokeHelper.h"
#include "core/StoredTime.h"
#include "economy/currencies/CurrencyAnimationController.h"
#include "economy/deals/DailyDealManager.h"
#include "economy/offers/BundleHelper.h"
#include "economy/offers/BundlePopupHelper.h"
#include "economy/offers/KartSegmentOfferController.h"
#include "economy/shop/ShopController.h"
#include "engine/describe/Description.h"
#include "engine/describe/Enums.h"
#include "engine/documents/Settings.h"
#include "engine/documents/Texts.h"
#include "engine/render/Sprite.h"
#include "engine/time/Time.h"
#include "progression/career/FtueCupController.h"
#include "services/store/Purchaser.h"
#include "ui/menu/MenuStateController.h"
#include "ui/menu/QuietMenu.h"
#include "ui/popups/PopupManager.h"

#include <algorithm>

namespace {

constexpr const char* bundlePopup = "BundlePopup";
constexpr std::string_view giftShownKey = "PREREG_REWARD_POPUP_SHOWN", starterShownKey = "STARTER_BUNDLE_POPUP_SHOWN",
                           lastShownOfferKey = "last-shown-offer", currentBundlePrefKey = "current-league-bundle",
                           lastChanceBundlePrefKey = "previous-league-bundle",
                           lastChanceTimerPrefKey = "previous-bundle-timer";
constexpr TimeSpan lastChance{2 * TimeSpan::ticksPerDay};

// Saves at once, so that a popup counts as shown even if the game is closed while it is open.
template<class Value>
void Store(std::string_view key, const Value& value) {
    Settings::Set(key, value);
    Settings::Save();
}

bool IsPastFirstCup() {
    return FtueCupController::Instance()->IsFtueCupFinished();
}

bool IsHomeQuiet() {
    return IsMenuQuiet() && MenuStateController::Instance()->CurrentMenuState() == Menus::home;
}

} // namespace

void OfferController::Describe(Description<OfferController>& d) {
    using Self = OfferController;
    d.Field("requiredHoursForStarterBundle", &Self::requiredHoursForStarterBundle);
    d.Field("expirationHoursForStarterBundle", &Self::expirationHoursForStarterBundle);
    d.Field("expireStarterBundle", &Self::expireStarterBundle);
    d.Field("showStarterBundleAfterSecondSession", &Self::showStarterBundleAfterSecondSession);
}

void OfferController::OnAwake() {
    Purchaser::OnSuccessfulPurchase.Add(this, &OfferController::OnSuccessfulPurchase);
    BundleHelper::OnBundleClicked.Add(this, &OfferController::OnBundleClicked);
}

void OfferController::CheckBundles() {
    // A second call during the wait changes nothing. Two routines could each open a popup.
    if (!waiting.Running())
        waiting = Start(CheckWhenReady());
}

// The kinds are tried from left to right, and `||` stops at the first that returns true. Their
// order is thus their priority: the gift, the starter bundle, the day's offers, the league bundle
// and last the kart. Each must return false when it has nothing to show, or those after it never
// get their turn.
Routine OfferController::CheckWhenReady() {
    constexpr float secondsBetweenTries = 2;
    co_await Seconds(secondsToSettle);
    // There is no limit to the tries. If the store never starts, the routine keeps waiting and
    // `CheckBundles` starts no other.
    while (!Purchaser::IsInitialized() || !DailyDealManager::Instance()->LatestResponse || AreRewardsFlying())
        co_await Seconds(secondsBetweenTries);
    // Meanwhile the player may have gone elsewhere. The next visit asks again.
    if (IsHomeQuiet() && IsPastFirstCup())
        ShowPreRegistrationReward() || ShowStarterBundle() || ShowLiveOpsOffer() || ShowLeagueBundle() ||
            ShowKartOffer();
}

void OfferController::ShowBundle(const std::string& popup, const std::string& productId, bool suggestPurchase) {
    // A bundle that is shown by itself has no offer id, so its product id stands in for one in the
    // events.
    lastDisplayedOfferId = productId;
    // Any popup but the plain one counts as full screen.
    const bool isFullScreen = popup != bundlePopup;
    PopupManager::Instance()
        ->OpenPopup(popup, {}, {}, isFullScreen)
        ->Get<BundlePopupHelper>()
        ->ShowBundlePopup(productId, suggestPurchase);
}

bool OfferController::ShowPreRegistrationReward() {
    const std::string& reward = Shared::sharedData().Settings.PreRegRewardId;
    // The gift is a product that the player already owns, so here a purchase is the condition and
    // not the obstacle. That is also why the popup doesn't suggest buying it.
    if (Settings::Int(giftShownKey) == 1 || !Purchaser::IsProductPurchased(reward))
        return false;
    Store(giftShownKey, 1);
    ShowBundle(bundlePopup, reward, false);
    return true;
}

bool OfferController::ShowStarterBundle() {
    if (Settings::Int(starterShownKey) == 1 || !CanBuyStarterBundle())
        return false;
    ShowStarterBundlePopup();
    return true;
}

bool OfferController::CanBuyStarterBundle() const {
    // Owning either the standard bundle or its variant rules out both. The last check asks the
    // store about the product that would really be shown, which may come from a test.
    return !Purchaser::IsProductPurchased(starterBundleProductId) &&
           !Purchaser::IsProductPurchased(starterBundleVariantProductId) && IsTimeForStarterBundle() &&
           IsPastFirstCup() && Purchaser::IsValidProduct(GetCurrentStarterBundleProductId());
}

bool OfferController::IsTimeForStarterBundle() const {
    constexpr int secondLaunch = 2;
    // In this mode the age of the account and the expiry don't matter. It takes the second launch
    // and a finished career race.
    if (showStarterBundleAfterSecondSession)
        return Settings::Int("SESSION_COUNT") >= secondLaunch && Settings::Has("FIRST_CAREER_RACE_FINISHED");
    const double age = (Time::UtcNow() - User::Me()->Created).TotalHours();
    // With 48 and 48 hours, an account of 50 hours passes. One of 97 hours passes only if the
    // bundle doesn't expire, since the window closes at 96.
    return age >= requiredHoursForStarterBundle &&
           (!expireStarterBundle || age <= requiredHoursForStarterBundle + expirationHoursForStarterBundle);
}

std::string OfferController::GetCurrentStarterBundleProductId() const {
    const OfferABSetting* test = ABTestManager::Instance()->GetCurrentOfferTestSegmentSettings();
    // A test may replace the product only with an id that begins with the standard one, such as
    // the same id with `_1` added, and that the store knows. Otherwise the standard bundle stays.
    const bool isTested = test && test->IsSegmentEnabled && test->ProductId.starts_with(starterBundleProductId) &&
                          Purchaser::IsValidProduct(test->ProductId);
    return isTested ? test->ProductId : starterBundleProductId;
}

void OfferController::ShowStarterBundlePopup() {
    // The mark is set here and not in `ShowStarterBundle`, so opening the popup from elsewhere
    // also uses up home's one showing.
    Store(starterShownKey, 1);
    ShowBundle("BundleFullPopup", GetCurrentStarterBundleProductId(), true);
}

bool OfferController::ShowLiveOpsOffer() {
    const OrderedMap<std::string, LiveOpsOffer> offers = GetPurchasableOffers(false);
    if (offers.empty())
        return false;
    const auto& [id, offer] = *offers.begin();
    ShowOffer(id, offer);
    return true;
}

OrderedMap<std::string, LiveOpsOffer> OfferController::GetPurchasableOffers(bool includeShownOnes) const {
    Log::Info(fmt::format("OfferController: Getting purchasable offers. Include shown ones parameter is: {}. User "
                          "segment is: {}",
                          includeShownOnes ? "True" : "False", EnumName(Purchaser::GetPurchaserSegment())));
    OrderedMap<std::string, LiveOpsOffer> offers;
    const DailyDealManager& deals = *DailyDealManager::Instance();
    // The offers end together with their rotation. Once its time has come, those still held are
    // out of date and none is returned.
    if (deals.GetOfferRotationTime() <= Time::UtcNow())
        return offers;
    // A single id is remembered, so an offer shown before the last one isn't left out.
    const std::string lastShown = Settings::Text(lastShownOfferKey);
    // If two offers share an id, the first valid one stays and later ones are passed over.
    for (const LiveOpsOffer& offer : deals.CurrentOffers())
        if (IsValidOffer(offer) && (includeShownOnes || offer.OfferId != lastShown) && !offers.Find(offer.OfferId))
            offers[offer.OfferId] = offer;
    return offers;
}

// One unknown product spoils the whole offer, and so does one that is owned, unless the offer may
// be bought again. An empty list of products passes both checks, so a valid offer may still have
// nothing to sell.
bool OfferController::IsValidOffer(const LiveOpsOffer& offer) {
    return ShopController::GetRewardSprite(offer.Sprite) &&
           std::ranges::all_of(offer.Products, Purchaser::IsValidProduct) &&
           (offer.Repurchasable || std::ranges::none_of(offer.Products, Purchaser::IsProductPurchased));
}

void OfferController::ShowOffer(const std::string& offerId, const LiveOpsOffer& offer) {
    const std::vector<BundlePopupData> bundles = BundlePopupData::OfOffer(offerId, offer.Products);
    // Leaves before anything is stored, so an offer without bundles isn't marked as shown.
    if (bundles.empty())
        return;
    Store(lastShownOfferKey, offerId);
    lastDisplayedOfferId = offerId;
    // The popup depends on the bundles that came back, not on the length of the offer's list.
    BundlePopupHelper& popup = *PopupManager::Instance()
                                    ->OpenPopup(bundles.size() > 1 ? "DualBundlePopup" : bundlePopup)
                                    ->Get<BundlePopupHelper>();
    popup.ShowBundlePopup(bundles, Texts::Of(offer.Header));
    // The same time that `GetPurchasableOffers` checks, so the countdown ends when the offer does.
    popup.SetTimerTargetTime(DailyDealManager::Instance()->GetOfferRotationTime());
    if (bundles.size() == 2)
        OnDualOfferViewed.Raise(offerId, offerId, bundles[0].ProductId, bundles[1].ProductId);
    else if (bundles.size() == 1)
        OnOfferViewed.Raise(offerId, bundles[0].ProductId);
}

// Keeps the bundle with the highest demand that the player's best rating still meets. At 1200,
// with bundles for 500, 1000 and 1500, the one for 1000 wins, or the one for 500 if that is owned.
// On a tie the earlier item stays, because the comparison is strict.
std::string OfferController::GetCorrectLeagueBundle() {
    const SharedPurchasableItem* best = nullptr;
    for (const SharedPurchasableItem& item : Shared::sharedData().PurchasableItems)
        if (Texts::Lower(item.Name).contains("bundle_league") && !Purchaser::IsProductPurchased(item.Name) &&
            item.minimumRecordSkillRating <= User::BestSkillRating() &&
            (!best || item.minimumRecordSkillRating > best->minimumRecordSkillRating))
            best = &item;
    return best ? best->Name : "";
}

bool OfferController::ShowLeagueBundle() {
    const std::string best = GetCorrectLeagueBundle();
    const std::string before = Settings::Text(currentBundlePrefKey);
    // The stored id is the last one shown, so a popup comes only when the best bundle has changed.
    if (best.empty() || best == before)
        return false;
    // On the first league bundle there is nothing to replace, and so no last chance. Otherwise the
    // old id must be put aside before `Store` overwrites it with the new one.
    if (!before.empty()) {
        StoredTime::Set(lastChanceTimerPrefKey, Time::UtcNow() + lastChance);
        Settings::Set(lastChanceBundlePrefKey, before);
    }
    Store(currentBundlePrefKey, best);
    ShowBundle(bundlePopup, best, true);
    return true;
}

// It stays stored, so that a clock that is ahead for one visit doesn't take it.
std::optional<OfferController::BundleData> OfferController::GetLastChanceBundle() {
    const BundleData bundle{Settings::Text(lastChanceBundlePrefKey),
                            StoredTime::Get(lastChanceTimerPrefKey, lastChance)};
    // The end itself still counts as on time.
    const bool isOn = !bundle.productId.empty() && bundle.bundleEndTime >= Time::UtcNow();
    return isOn ? std::optional(bundle) : std::nullopt;
}

bool OfferController::ShowKartOffer() {
    KartSegmentOfferController& karts = *KartSegmentOfferController::Instance();
    // The check comes first, so an offer that isn't allowed is neither opened nor told as viewed.
    return karts.CanShowKartSegmentOfferBundle() && karts.ShowKartSegmentOfferBundle();
}

/// A season pass and a kart's parts have screens of their own.
void OfferController::OnSuccessfulPurchase(const StoreProduct& product) {
    constexpr float closingTime = 0.3f;
    if (!product.id.contains("bundle") || product.id.contains("bundle_kart_"))
        return;
    PopupManager::Instance()->ClosePopup();
    // The counters may be missing, and the purchase is handled without them.
    if (const Ref<CurrencyAnimationController>& counters = CurrencyAnimationController::Instance())
        counters->SetNewCurrencies();
    // Runs after this method has returned, so it holds copies of both ids. `ShowBundle` sets
    // `lastDisplayedOfferId` to the product that was bought, and the last line puts the offer
    // back, so that later clicks are told with the right one. Without a menu no popup opens.
    const auto showGoods = [id = product.id, offer = lastDisplayedOfferId] {
        if (MenuStateController::Instance())
            Instance()->ShowBundle(bundlePopup, id, false);
        Instance()->lastDisplayedOfferId = offer;
    };
    // The delay gives the old popup time to close before the next one opens.
    InvokeHelper::Invoke(showGoods, closingTime);
    // Raised at once, while `lastDisplayedOfferId` still names the offer that led to the purchase.
    OnOfferPurchased.Raise(lastDisplayedOfferId, product.id);
}

void OfferController::OnBundleClicked(const std::string& productId) {
    OnOfferClicked.Raise(lastDisplayedOfferId, productId);
}
