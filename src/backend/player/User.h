#pragma once

#include "backend/player/BackendCar.h"
#include "backend/player/BackendRecords.h"
#include "engine/base/Bytes.h"
#include "engine/base/Event.h"
#include "engine/documents/Json.h"
#include "progression/quests/QuestData.h"
#include "social/clans/Clan.h"

#include <functional>
#include <memory>
#include <span>
#include <string_view>

class CharacterDef;
struct SharedChestType;
enum class KartUpgradeType;

/// A player as the backend records them. The logged-in player's record is `Me()`; every reply that carries a newer one
/// replaces it whole, so ask again instead of keeping it. Friends, room members and bots have records, too.
class User {
public:
    /// The logged-in player's `UserData` has changed.
    static inline Event<> OnUserChanged;
    /// Token counts from before a gain, which animations count up from.
    static inline int CachedZestPassFreeTokens = 0;
    static inline int CachedEarnedZestPassTokens = 0;

    /// The one part that the client writes: the kart, the driver and statistics. Change it with `ChangeUserData`.
    Json UserData = Json::Object();
    int Id = 0;
    std::string UniqueId;
    /// Whoever knows it can log in as this player: never log it or pass it on.
    std::string UserGuid;
    std::string Username;
    std::string Country;
    std::string Region;
    /// Empty while not logged in.
    std::string Token;
    std::string Version;
    /// Trophies.
    int SkillRating = 0;
    int DailyDealIndex = 0;
    int DailyPartStatus = 0;
    int DailyResetStatus = 0;
    Bytes DailyDealsClaimed;
    int ExtraCareerPoints = 0;
    std::string VersionResult;
    std::vector<CareerReward> Career;
    std::vector<BackendCar> Cars;
    std::vector<BackendChest> Chests;
    /// What the last call granted.
    std::vector<BackendReward> Rewards;
    std::vector<BackendHighscore> Highscores;
    /// Seconds from the reply. The dates below are worked out from them when it arrives.
    std::vector<int64_t> QuestTimers;
    std::optional<std::vector<int64_t>> DailyQuestTimers;
    std::vector<DateTime> QuestTimersDate;
    std::vector<DateTime> DailyQuestTimersDate;
    DateTime DailyQuestResetTime;
    int QuestCounter = 0;
    std::vector<User> Friends;
    std::vector<User> FriendRequests;
    std::vector<std::string> ClaimedChests;
    std::vector<std::string> CharacterPieces;
    std::vector<std::string> Emotes;
    std::vector<BackendBalance> Balances;
    std::vector<BackendPart> Parts;
    std::vector<ClanUserInvite> ClanInvites;
    std::string PendingSeasonChest;
    std::string PendingTeamSeasonChest;
    std::string PendingTeamDailyReward;
    std::string PendingTeamWeeklyReward;
    std::vector<std::string> PurchasedIaps;
    DateTime LastPurchaseTime;
    std::string AdminMessage;
    std::optional<::Clan> Clan;
    ::QuestData QuestData;
    DateTime Created;
    DateTime LastLogin;
    std::string UnlockedCar;
    float BotDifficulty = 0;
    /// `UserData` has changed since the backend last saved it.
    bool HasUserDataChanged = false;
    bool ZestPassActive = false;
    std::optional<::PartyProgress> PartyProgress;

    /// Never empty: before a login it is the stored or the built-in record.
    static std::shared_ptr<User> Me();
    bool IsPlayer() const;
    /// The most trophies that the logged-in player ever had.
    static int BestSkillRating();
    std::string ToString() const;

    /// Null for a kart that the record doesn't list. The look-ups below give nothing, 0 or false for it.
    const BackendCar* GetBackendCar(std::string_view carId) const;
    /// The ids of the unlocked karts.
    std::vector<std::string> GetCars() const;
    std::vector<std::string> GetCarSkins(std::string_view carId) const;
    int GetBlueprintCount(std::string_view carId) const;
    bool IsUnlocked(std::string_view carId) const;
    std::vector<BackendPart> GetParts(std::string_view carId) const;
    int GetUpgradeLevel(std::string_view carId) const;

    float GetUpgradeTWithoutParts(std::string_view carId) const;
    float GetUpgradeTWithParts(const std::string& carId, KartUpgradeType upgradeType, int overrideLevel = -1) const;
    /// The upgrade scalars of speed, acceleration, handling and nitro.
    std::vector<float> GetKartUpgrades(std::string_view kartName) const;

    const std::vector<BackendPart>& GetAllParts() const { return Parts; }
    const BackendPart* GetPart(std::string_view partId) const;
    bool CanUpgrade(const std::string& partName, bool ignoreCoins) const;
    /// Which parts a kart carries is stored on this device, not in the record.
    std::vector<BackendPart> GetSelectedParts(const std::string& kartName) const;
    void SelectPartsForKart(const std::string& kartName, std::span<const BackendPart> parts) const;
    bool IsPartSelected(const std::string& kartName, std::string_view partName) const;

    const BackendBalance* GetBalanceDef(std::string_view currencyName) const;
    /// 0, and an error in the log, for a balance that the record lacks.
    int GetBalance(std::string_view currencyName) const;
    /// The best time on that track with any kart, or null.
    const BackendHighscore* GetHighscore(std::string_view trackID) const;
    bool HasClaimedDailyDeal(int index) const;
    bool CanOpenVideoChest(std::string_view chestName) const;
    /// Whether the chest may give a cosmetic that the player has already.
    bool ChestContainsOwnedItems(const SharedChestType& chestDef) const;
    void CacheZestPassFreeTokens() const;
    void CacheEarnedZestPassToken() const;

    bool HasClan() const { return Clan.has_value(); }
    bool IsClanLeader() const;
    bool IsClanSeniorMember() const;

    /// Sets a member of `UserData`. For the logged-in player it tells the race room and marks the data to be saved.
    void ChangeUserData(const std::string& key, Json value);
    /// Gives a kart and a driver to a record that the client makes itself, such as a bot's.
    void SetUserData(Ref<CharacterDef> character, const std::string& carId, const std::string& skinID,
                     const std::string& trailID, const std::string& decals, std::span<const float> upgrades,
                     std::span<const BackendPart> parts);
    /// What other players get to see.
    Json GetPublicObject() const;

    /// Asks the backend for this player's public record. Each failed attempt calls back with null.
    void FetchUserData(std::function<void(std::shared_ptr<User>)> callback) const;
    void ResetAdminMessage() const;

    static void Describe(Description<User>& d);
    void OnFieldsRead();
};
