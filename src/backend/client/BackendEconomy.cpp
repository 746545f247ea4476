/*
 * Turns purchases, claims, upgrades and donations into paths below `/economy/` and hands them on
 * for sending. What is wanted stands in the path itself; only the purchase for real money has a
 * body. Most calls go through `Request` and give up after its usual resends. Those that go through
 * `RequestEarned` count as an owed reward until they are done and outlast a failing network, and
 * career progress goes through `RequestSave`.
 */
#include "backend/client/Backend.h"

// The calls that spend and claim. The client only asks: the backend decides, and answers with the player's record.

void Backend::Purchase(const std::string& itemId, HttpCallback callback) {
    Request(fmt::format("/economy/purchase/{}/{}", itemId, CurrentCar()), std::move(callback));
}

void Backend::PurchaseBlueprint(const std::string& kartId, HttpCallback callback) {
    Request(fmt::format("/economy/purchase/blueprint/{}", kartId), std::move(callback));
}

void Backend::PurchaseCoins(int amount, HttpCallback callback) {
    Request(fmt::format("/economy/purchase/coins/{}", amount), std::move(callback));
}

void Backend::PurchaseRealmoney(const std::string& itemId, std::string_view receipt, HttpCallback callback) {
    // A receipt that isn't valid JSON doesn't stop the call: an empty object is posted in its
    // place, and the server has to judge the purchase.
    const std::optional<Json> body = Json::Parse(receipt, "The store's receipt");
    // The path has the same form as that of `Purchase`; the body is what sets the two apart.
    RequestWithJson(fmt::format("/economy/purchase/{}/{}", itemId, CurrentCar()), std::move(callback),
                    body.value_or(Json::Object()));
}

void Backend::PurchaseSkin(const std::string& skinId, HttpCallback callback) {
    Request(fmt::format("/economy/purchase/skin/{}", skinId), std::move(callback));
}

void Backend::PurchaseRotatingPart(int partIndex, HttpCallback callback) {
    Request(fmt::format("/economy/rotatingpart/{}", partIndex), std::move(callback));
}

// The season stands in the middle: 7 gives `/economy/purchase/zestpass/7/skip`.
void Backend::PurchaseZestPassSkip(int season, HttpCallback callback) {
    Request(fmt::format("/economy/purchase/zestpass/{}/skip", season), std::move(callback));
}

void Backend::ResetPartyLives(const std::string& currency, HttpCallback callback) {
    Request(fmt::format("/economy/purchase/party/{}", currency), std::move(callback));
}

void Backend::StartOpenChest(int chestId, HttpCallback callback) {
    Request(fmt::format("/economy/chest/start/{}", chestId), std::move(callback));
}

void Backend::StartQueueChest(int chestId, HttpCallback callback) {
    Request(fmt::format("/economy/chest/queue/{}", chestId), std::move(callback));
}

void Backend::OpenChest(int chestId, HttpCallback callback) {
    Request(fmt::format("/economy/chest/open/{}", chestId), std::move(callback));
}

void Backend::EarlyChestOpen(int chestId, HttpCallback callback) {
    Request(fmt::format("/economy/chest/early/{}", chestId), std::move(callback));
}

// Unlike `EarlyChestOpen`, this is sent as earned, so `IsRewardOwed` holds until the last attempt
// is complete.
void Backend::EarlyChestOpenVideo(int chestId, HttpCallback callback) {
    RequestEarned(fmt::format("/economy/chest/early/video/{}", chestId), std::move(callback));
}

void Backend::VideoChestHalve(int chestId, HttpCallback callback) {
    RequestEarned(fmt::format("/economy/chest/halve/video/{}", chestId), std::move(callback));
}

void Backend::VideoUpgrade(const std::string& chestName, HttpCallback callback) {
    RequestEarned(fmt::format("/economy/chest/video/{}/{}", chestName, CurrentCar()), std::move(callback));
}

void Backend::ClaimInterstitialReward(HttpCallback callback) {
    RequestEarned(fmt::format("/economy/chest/interstitial/{}", CurrentCar()), std::move(callback));
}

// The path's order isn't that of the parameters: the car comes between the chest and the source.
void Backend::ClaimOnetimeChest(const std::string& chestId, const std::string& source, HttpCallback callback) {
    Request(fmt::format("/economy/chest/onetime/{}/{}/{}", chestId, CurrentCar(), source), std::move(callback));
}

void Backend::ClaimSeasonEndReward(HttpCallback callback) {
    Request("/economy/chest/season/", std::move(callback));
}

void Backend::ClaimTeamSeasonReward(HttpCallback callback) {
    Request("/economy/chest/teamSeason", std::move(callback));
}

void Backend::ClaimPartyReward(HttpCallback callback) {
    Request(fmt::format("/economy/chest/party/{}", CurrentCar()), std::move(callback));
}

// Names no number, so the choice of the chest is the server's. The overload below asks for a
// certain one, as in `/economy/chest/ftue/3`.
void Backend::GiveNextFtueChest(HttpCallback callback) {
    Request("/economy/chest/ftue/next", std::move(callback));
}

void Backend::GiveNextFtueChest(int chestNumber, HttpCallback callback) {
    Request(fmt::format("/economy/chest/ftue/{}", chestNumber), std::move(callback));
}

// The parameters have the tier first, the path has the season first: tier 5 of season 12 becomes
// `/economy/chest/zestpass/12/free/5/` and the car. Both are plain integers, so the compiler won't
// notice if they are swapped.
void Backend::ClaimZestPassFreeChest(int tier, int season, HttpCallback callback) {
    Request(fmt::format("/economy/chest/zestpass/{}/free/{}/{}", season, tier, CurrentCar()), std::move(callback));
}

void Backend::ClaimZestPassPremiumChest(int tier, int season, HttpCallback callback) {
    Request(fmt::format("/economy/chest/zestpass/{}/premium/{}/{}", season, tier, CurrentCar()), std::move(callback));
}

// There is no tier here; the car follows the season directly.
void Backend::ClaimZestPassBonusChest(int season, HttpCallback callback) {
    Request(fmt::format("/economy/chest/zestpass/{}/bonus/{}", season, CurrentCar()), std::move(callback));
}

void Backend::GetZestPassRewardTierStatus(HttpCallback callback) {
    Request("/economy/chest/zestpass/rewardstatus", std::move(callback));
}

void Backend::ClaimPreRegistrationReward(const std::string& itemId, HttpCallback callback) {
    Request(fmt::format("/economy/prereg/{}/{}", itemId, CurrentCar()), std::move(callback));
}

void Backend::UpgradePart(const std::string& partName, HttpCallback callback) {
    Request(fmt::format("/economy/upgrade/part/{}", partName), std::move(callback));
}

void Backend::UpgradePartVideo(const std::string& partName, HttpCallback callback) {
    RequestEarned(fmt::format("/economy/upgrade/part/video/{}", partName), std::move(callback));
}

void Backend::LevelUpKart(const std::string& kartId, HttpCallback callback) {
    Request(fmt::format("/economy/kart/levelup/{}", kartId), std::move(callback));
}

void Backend::GetCurrentDeals(HttpCallback callback) {
    Request("/economy/dailydeal/currentdeals", std::move(callback));
}

// Sent as earned, though the path has no `video` in it as the upgrade's has.
void Backend::ResetDailyDeals(const std::string& category, HttpCallback callback) {
    RequestEarned(fmt::format("/economy/dailydeal/currentdeals/reset/{}", category), std::move(callback));
}

void Backend::ClaimDailyLoginReward(int dailyRewardIndex, HttpCallback callback) {
    Request(fmt::format("/economy/dailyreward/claim/{}", dailyRewardIndex), std::move(callback));
}

// The path is the same as in `ClaimDailyLoginReward`. What differs is the sending: this one is
// counted in `rewardsOwed` and is resent for as long as the network fails.
void Backend::ClaimMissedLoginReward(int dailyRewardIndex, HttpCallback callback) {
    RequestEarned(fmt::format("/economy/dailyreward/claim/{}", dailyRewardIndex), std::move(callback));
}

void Backend::CheckDailyLoginRewardStatus(HttpCallback callback) {
    Request("/economy/dailyreward/status", std::move(callback));
}

// `fmt` writes a `uint8_t` as a number, not as a character: cup 1, race 2 and bits 5 give
// `/economy/career/1/2/5`.
void Backend::SaveCareerProgress(int cup, int race, uint8_t bits, HttpCallback callback) {
    RequestSave(fmt::format("/economy/career/{}/{}/{}", cup, race, bits), std::move(callback));
}

// The donor's current car leads the path, then the receiving player and the amount: 3 for player
// 42 ends in `/42/3`.
void Backend::DonatePart(int targetPlayerId, int donateAmount, HttpCallback callback) {
    Request(fmt::format("/economy/donate/{}/{}/{}", CurrentCar(), targetPlayerId, donateAmount), std::move(callback));
}
