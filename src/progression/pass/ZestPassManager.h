#pragma once

#include "core/SingletonBehaviour.h"
#include "engine/base/Event.h"
#include "engine/math/Color.h"
#include "engine/time/DateTime.h"

#include <map>
#include <optional>
#include <string>

class HttpRequest;
class Sprite;
class User;
class VanityAction;
struct SharedZestPassSeason;
struct StoreProduct;

/// What of a tier has been claimed. The values are the server's bits.
enum class ZestPassTierStatus { None = 0, FreeClaimed = 1, PremiumClaimed = 2, BothClaimed = 3 };

/// The season pass: a row of tiers, each with a chest for everybody and one for who has bought the pass. Pass tokens
/// open the tiers. The server counts them and grants the chests; this knows the season's pass and what is claimed.
/// Tiers count from 0, and -1 stands for fewer tokens than the first one needs.
class ZestPassManager : public SingletonBehaviour<ZestPassManager> {
public:
    struct NameGradient {
        Color top, bottom;

        static void Describe(Description<NameGradient>& d);
    };
    /// The way from one tier to the next. From the last one it leads to the bonus chest.
    struct Stretch {
        int tier = -1;
        /// Of the tier that is being earned, counted from 1.
        int nextNumber = 1;
        int start = 0, end = 0;

        float ShareOf(int tokens) const;
        /// "12/40"
        std::string TextOf(int tokens) const;
    };

    /// What has been claimed is known anew.
    static inline Event<> RewardStatusRefreshed;
    /// The tier that the player's tokens have just reached, the season's number, and "True" for who has the pass.
    static inline Event<int, int, std::string> LogZestPassTierAndSeason;

    static void Describe(Description<ZestPassManager>& d);

    static bool IsZestPassActive();
    static bool IsZestPassActive(const User& user);

    /// Learns which season runs, and what the player has claimed in it: after a login, and when it has turned.
    void Init(bool isLoggedIn);
    void OnAwake() override;
    void OnEnable() override;
    void OnDisable() override;

    /// The first answer has come, whatever it was.
    bool IsInitialized() const { return isInitialized; }
    /// There is a pass to show. Everything below that speaks of tiers, looks or rewards needs one.
    bool ZestPassEnabled() const;
    /// Null until the season is known, and in a season without a pass. It holds until the game data is replaced.
    const SharedZestPassSeason* CurrentZestPass() const;

    void RefreshRewardAvailableStatus();
    bool IsRewardClaimed(int tier, bool free) const;
    /// Adds to what is known, and asks the server.
    void SetRewardStatus(int tier, ZestPassTierStatus status);
    bool HasClaimableRewards() { return HasClaimableRewards(GetTokenAmount()); }
    /// With so many tokens.
    bool HasClaimableRewards(int tokenCount) const;

    /// A challenge of the pass is done, and would pay in full.
    static bool HasClaimableChallenges();
    /// Of so many. Without the pass, tokens come out of an allowance that refills.
    static int EarnableTokens(int amount);

    int GetTokenAmount();
    int GetZestPassTier(int tokenCount) const;
    int GetCurrentZestPassTier() { return GetZestPassTier(GetTokenAmount()); }
    Stretch GetStretch(int tokenCount) const;
    /// When somebody without the pass may earn more tokens again.
    static std::optional<DateTime> GetTokenRefreshTime();
    /// In gems; below 0 if a tier can't be bought.
    static int GetSkipPrice();

    // The season's looks. Empty if there is no such picture.
    Ref<Sprite> GetCurrentPromoSprite() const;
    static Ref<Sprite> GetBackgroundSprite(const std::string& name);
    static Ref<Sprite> GetPopupBackgroundSprite(const std::string& name);
    static Ref<Sprite> GetBackgroundExtraSprite(const std::string& name);
    Color GetCurrentAccentColor() const;
    Color GetCurrentGlowColor() const;
    /// For the names of players who have the pass.
    const NameGradient& GetPremiumNameColor() const { return nameGradient; }
    /// The first emote among the season's rewards.
    Ref<VanityAction> GetZestPassEmote() const;

    static void ShowZestPassPopup();
    /// Shows it to who lacks the pass.
    void AdvertiseZestPass() const;

    /// An online race has ended since the reminders about tokens were last scheduled.
    bool ScheduleTokenNotifications = false;

private:
    void TakeSeason(const HttpRequest& reply);
    void TakeRewardStatus(const HttpRequest& reply);
    void EnableTokenScheduling();
    void OnSuccessfulPurchase(const StoreProduct& product);

    NameGradient nameGradient;
    bool isInitialized = false;
    bool isRefreshedOnce = false;
    int season = 0;
    /// By tier, the bits of `ZestPassTierStatus`.
    std::map<int, int> rewardTierStatus;
    int cachedPreviousTokens = 0;
};
