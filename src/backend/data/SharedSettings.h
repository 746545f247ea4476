#pragma once

#include "backend/data/Rarity.h"
#include "engine/base/OrderedMap.h"
#include "engine/describe/TypeOf.h"
#include "engine/time/DateTime.h"

#include <string>
#include <vector>

// The operators' switches and tunables.

/// The gem price of opening a chest before its time.
struct EarlyChestPurchaseSettings {
    int Max = 0;
    int Min = 0;
    int Rounder = 0;
    int MinutesPerGem = 0;

    int GetPrice(int secondsLeft) const;
    static void Describe(Description<EarlyChestPurchaseSettings>& d);
};

/// The timing of a race's start, in seconds.
struct BackendRaceSettings {
    int CountdownTime = 0;
    int IntroTime = 0;
    int AllowSceneLoadTime = 0;

    static void Describe(Description<BackendRaceSettings>& d);
};

struct SharedMatchmaking {
    std::vector<std::string> ChestNames;
    int MinRankRange = 0;
    int PlayerCount = 0;
    float RankRange = 0;
    std::vector<int> TokenAmounts;
    float WaitForPlayersTime = 0;
    float WaitTime = 0;

    static void Describe(Description<SharedMatchmaking>& d);
};

struct ABSetting {
    std::string SegmentName;
    bool IsSegmentEnabled = false;
    std::vector<std::string> FeatureFlags;

    static void Describe(Description<ABSetting>& d);
};

struct EconomyABSetting {
    std::string SegmentName;
    float CoinMultiplier = 0;
    float GemMultiplier = 0;
    bool IsSegmentEnabled = false;

    static void Describe(Description<EconomyABSetting>& d);
};

struct OfferABSetting {
    std::string SegmentName;
    std::string ProductId;
    bool IsSegmentEnabled = false;

    static void Describe(Description<OfferABSetting>& d);
};

/// A window in which the backend is closed.
struct Maintenance {
    bool ScheduledMaintenance = false;
    std::string MaintenanceStartTime;
    int MaintenanceNotifyMinutesBeforeStart = 0;
    int MaintenanceLengthMinutes = 0;

    /// A start that can't be read lies in the far past.
    DateTime StartTime() const;
    DateTime EndTime() const;
    /// From some minutes before the start, when it is no longer worth letting anybody in, until the end.
    bool IsOngoing() const;
    /// 0 while it isn't ongoing.
    int GetSecondsRemaining() const;

    static void Describe(Description<Maintenance>& d);
};

struct PartSettings {
    /// Coins for one part in the daily deals.
    OrderedMap<Rarity, int> RarityPrices;

    static void Describe(Description<PartSettings>& d);
};

struct SharedSettings {
    EarlyChestPurchaseSettings EarlyChestPurchase;
    BackendRaceSettings Race;
    SharedMatchmaking Matchmaking;
    std::vector<ABSetting> ABSettings;
    std::vector<EconomyABSetting> EconomyABSettings;
    std::vector<OfferABSetting> OfferABSettings;
    bool MultiplayerExtrapolation = false;
    int TrophiesPerFtueRace = 0;
    int TokensPerChest = 0;
    int CoinsToGemRatio = 0;
    bool UseTestAds = false;
    std::string VideoRewardChest;
    std::string FallbackChest;
    /// Seconds that the others have once the first kart has finished.
    int FinishTimeLimit = 0;
    bool DisableIapAndroid = false;
    bool DisableIapIOS = false;
    bool DisableFtueGates = false;
    bool DisableFtueGatesIOS = false;
    bool EnableFtueRecording = false;
    bool EnableKartSegmentOffer = false;
    bool HighscoresIncludePositions = false;
    int KeepPreviousLevels = 0;
    bool ForceMaintenance = false;
    ::Maintenance Maintenance;
    std::string CustomMaintenanceText;
    PartSettings Parts;
    std::string PreRegRewardId;
    std::string PreRegRewardDate;
    bool UseSyncedTime = false;
    int CurrentEulaVersion = 0;

    static void Describe(Description<SharedSettings>& d);
};

struct SharedAdSettings {
    bool UseRewardedInterstitials = false;
    int InterstitialRacesRequired = 0;
    bool EnableBillboardAds = false;
    bool EnableAltBillboardAds = false;

    static void Describe(Description<SharedAdSettings>& d);
};

struct SharedBotNames {
    OrderedMap<std::string, std::vector<std::string>> Regions;

    static void Describe(Description<SharedBotNames>& d);
};

/// The one news item. Its texts are shown as they stand.
struct SharedNews {
    bool Enabled = false;
    std::string Id;
    std::string HeaderText;
    std::string DescriptionText;
    bool AlwaysOnStartup = false;

    static void Describe(Description<SharedNews>& d);
};
