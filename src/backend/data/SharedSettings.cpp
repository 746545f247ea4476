/*
 * Maps the settings part of the game data onto records and computes two things from them: the gem
 * price for opening a chest early, and the state of a maintenance window. Each Describe ties names
 * in the data to members, and SharedSettings gathers several of the smaller records. The
 * maintenance methods build on one another: the end derives from the start, the ongoing test uses
 * both, and the remaining time depends on that test. They read the clock at each call, so answers
 * change over time without any change to the data.
 */
#include "backend/data/SharedSettings.h"

#include "engine/describe/Description.h"
#include "engine/time/Time.h"

#include <algorithm>

// Charges one gem for each full block of minutes left, plus one, then rounds to a multiple of
// Rounder and applies the limits. With 7200 seconds, 10 minutes per gem and a Rounder of 5, that
// is 120 / 10 + 1 = 13 gems, rounded to 15 before the final limits.
int EarlyChestPurchaseSettings::GetPrice(int secondsLeft) const {
    constexpr int secondsPerMinute = 60, usualMinutesPerGem = 10;
    // The fallback also keeps the division below from dividing by zero.
    const int minutesPerGem = MinutesPerGem > 0 ? MinutesPerGem : usualMinutesPerGem;
    // Both divisions drop the remainder, so 599 seconds give 1 gem and 600 give 2 at 10 minutes
    // per gem. The added 1 keeps a nearly finished chest from costing nothing at this stage.
    const int gems = std::max(secondsLeft / secondsPerMinute / minutesPerGem + 1, Min);
    // A Rounder of 0 or less becomes 1, which turns rounding off and avoids a division by zero.
    const int step = std::max(Rounder, 1);
    // Adding 0.5 before the cut to int rounds to the nearest step. Min is applied again because
    // rounding can fall below it: 2 gems with a step of 5 become 0. Max comes last, so it wins if
    // the limits conflict, and a limited price need not be a multiple of the step.
    return std::min(std::max(step * int(float(gems) / float(step) + 0.5f), Min), Max);
}

void EarlyChestPurchaseSettings::Describe(Description<EarlyChestPurchaseSettings>& d) {
    d.Field("Max", &EarlyChestPurchaseSettings::Max);
    d.Field("Min", &EarlyChestPurchaseSettings::Min);
    d.Field("Rounder", &EarlyChestPurchaseSettings::Rounder);
    d.Field("MinutesPerGem", &EarlyChestPurchaseSettings::MinutesPerGem);
}

void BackendRaceSettings::Describe(Description<BackendRaceSettings>& d) {
    d.Field("CountdownTime", &BackendRaceSettings::CountdownTime);
    d.Field("IntroTime", &BackendRaceSettings::IntroTime);
    d.Field("AllowSceneLoadTime", &BackendRaceSettings::AllowSceneLoadTime);
}

void SharedMatchmaking::Describe(Description<SharedMatchmaking>& d) {
    d.Field("ChestNames", &SharedMatchmaking::ChestNames);
    d.Field("MinRankRange", &SharedMatchmaking::MinRankRange);
    d.Field("PlayerCount", &SharedMatchmaking::PlayerCount);
    d.Field("RankRange", &SharedMatchmaking::RankRange);
    d.Field("TokenAmounts", &SharedMatchmaking::TokenAmounts);
    d.Field("WaitForPlayersTime", &SharedMatchmaking::WaitForPlayersTime);
    d.Field("WaitTime", &SharedMatchmaking::WaitTime);
}

void ABSetting::Describe(Description<ABSetting>& d) {
    d.Field("SegmentName", &ABSetting::SegmentName);
    d.Field("IsSegmentEnabled", &ABSetting::IsSegmentEnabled);
    d.Field("FeatureFlags", &ABSetting::FeatureFlags);
}

void EconomyABSetting::Describe(Description<EconomyABSetting>& d) {
    d.Field("SegmentName", &EconomyABSetting::SegmentName);
    d.Field("CoinMultiplier", &EconomyABSetting::CoinMultiplier);
    d.Field("GemMultiplier", &EconomyABSetting::GemMultiplier);
    d.Field("IsSegmentEnabled", &EconomyABSetting::IsSegmentEnabled);
}

void OfferABSetting::Describe(Description<OfferABSetting>& d) {
    d.Field("SegmentName", &OfferABSetting::SegmentName);
    d.Field("ProductId", &OfferABSetting::ProductId);
    d.Field("IsSegmentEnabled", &OfferABSetting::IsSegmentEnabled);
}

// An unreadable start becomes a default DateTime instead of an error, and the methods below
// calculate with that value.
DateTime Maintenance::StartTime() const {
    return DateTime::Parse(MaintenanceStartTime).value_or(DateTime{});
}

DateTime Maintenance::EndTime() const {
    return StartTime().AddSeconds(MaintenanceLengthMinutes * 60.0);
}

// The window opens five minutes before the start, and its end is exclusive. For a start at 12:00
// and a length of 30 minutes, it holds after 11:55 and until just before 12:30. Once the start has
// passed, the difference is negative, so only the end still matters.
bool Maintenance::IsOngoing() const {
    // Independent of MaintenanceNotifyMinutesBeforeStart, which this test doesn't read.
    constexpr double cutOffMinutes = 5;
    const DateTime now = Time::UtcNow();
    return ScheduledMaintenance && (StartTime() - now).TotalMinutes() < cutOffMinutes && now < EndTime();
}

// Counts to the end, not the start, so the lead time is included: at 11:56 in a window from 12:00
// to 12:30 it gives 2040. The limit is applied while the value is still a double, because
// converting one too large for an int is undefined. Fractions are dropped, so 0 can appear during
// the last second.
int Maintenance::GetSecondsRemaining() const {
    return IsOngoing() ? int(std::min<double>((EndTime() - Time::UtcNow()).TotalSeconds(), INT32_MAX)) : 0;
}

void Maintenance::Describe(Description<Maintenance>& d) {
    d.Field("ScheduledMaintenance", &Maintenance::ScheduledMaintenance);
    d.Field("MaintenanceStartTime", &Maintenance::MaintenanceStartTime);
    d.Field("MaintenanceNotifyMinutesBeforeStart", &Maintenance::MaintenanceNotifyMinutesBeforeStart);
    d.Field("MaintenanceLengthMinutes", &Maintenance::MaintenanceLengthMinutes);
}

void PartSettings::Describe(Description<PartSettings>& d) {
    d.Field("RarityPrices", &PartSettings::RarityPrices);
}

void SharedSettings::Describe(Description<SharedSettings>& d) {
    d.Field("EarlyChestPurchase", &SharedSettings::EarlyChestPurchase);
    d.Field("Race", &SharedSettings::Race);
    d.Field("Matchmaking", &SharedSettings::Matchmaking);
    d.Field("ABSettings", &SharedSettings::ABSettings);
    d.Field("EconomyABSettings", &SharedSettings::EconomyABSettings);
    d.Field("OfferABSettings", &SharedSettings::OfferABSettings);
    d.Field("MultiplayerExtrapolation", &SharedSettings::MultiplayerExtrapolation);
    d.Field("TrophiesPerFtueRace", &SharedSettings::TrophiesPerFtueRace);
    d.Field("TokensPerChest", &SharedSettings::TokensPerChest);
    d.Field("CoinsToGemRatio", &SharedSettings::CoinsToGemRatio);
    d.Field("UseTestAds", &SharedSettings::UseTestAds);
    d.Field("VideoRewardChest", &SharedSettings::VideoRewardChest);
    d.Field("FallbackChest", &SharedSettings::FallbackChest);
    d.Field("FinishTimeLimit", &SharedSettings::FinishTimeLimit);
    d.Field("DisableIapAndroid", &SharedSettings::DisableIapAndroid);
    d.Field("DisableIapIOS", &SharedSettings::DisableIapIOS);
    d.Field("DisableFtueGates", &SharedSettings::DisableFtueGates);
    d.Field("DisableFtueGatesIOS", &SharedSettings::DisableFtueGatesIOS);
    d.Field("EnableFtueRecording", &SharedSettings::EnableFtueRecording);
    d.Field("EnableKartSegmentOffer", &SharedSettings::EnableKartSegmentOffer);
    d.Field("HighscoresIncludePositions", &SharedSettings::HighscoresIncludePositions);
    d.Field("KeepPreviousLevels", &SharedSettings::KeepPreviousLevels);
    // A switch of its own: Maintenance::IsOngoing doesn't look at it, so callers have to test
    // both.
    d.Field("ForceMaintenance", &SharedSettings::ForceMaintenance);
    d.Field("Maintenance", &SharedSettings::Maintenance);
    d.Field("CustomMaintenanceText", &SharedSettings::CustomMaintenanceText);
    d.Field("Parts", &SharedSettings::Parts);
    d.Field("PreRegRewardId", &SharedSettings::PreRegRewardId);
    d.Field("PreRegRewardDate", &SharedSettings::PreRegRewardDate);
    d.Field("UseSyncedTime", &SharedSettings::UseSyncedTime);
    d.Field("CurrentEulaVersion", &SharedSettings::CurrentEulaVersion);
}

void SharedAdSettings::Describe(Description<SharedAdSettings>& d) {
    d.Field("UseRewardedInterstitials", &SharedAdSettings::UseRewardedInterstitials);
    d.Field("InterstitialRacesRequired", &SharedAdSettings::InterstitialRacesRequired);
    // This name and the next differ from their members. The data knows only the quoted names, so
    // they must stay as they are when a member is renamed.
    d.Field("EnableBidstackAds", &SharedAdSettings::EnableBillboardAds);
    d.Field("EnableAdvertyAds", &SharedAdSettings::EnableAltBillboardAds);
}

void SharedBotNames::Describe(Description<SharedBotNames>& d) {
    d.Field("Regions", &SharedBotNames::Regions);
}

void SharedNews::Describe(Description<SharedNews>& d) {
    d.Field("Enabled", &SharedNews::Enabled);
    // Forms the key of the stored read mark in SharedNewsPopupHelper. A new item that reuses an
    // old id counts as read for players who confirmed the old one.
    d.Field("Id", &SharedNews::Id);
    d.Field("HeaderText", &SharedNews::HeaderText);
    d.Field("DescriptionText", &SharedNews::DescriptionText);
    d.Field("AlwaysOnStartup", &SharedNews::AlwaysOnStartup);
}
