#pragma once

#include "backend/client/CachedItem.h"
#include "backend/client/HttpRequest.h"
#include "backend/client/ServerType.h"
#include "core/SingletonBehaviour.h"
#include "engine/base/Event.h"

#include <map>

class User;
enum class ClanQuestType;
struct Clan;
struct ClanChangeLevelRequest;
struct ClanCreateRequest;
struct ClanInviteRequest;
struct ClanJoinRequest;
struct ClanKickRequest;
struct ClanRejectRequest;
struct ClanSearchRequest;
struct QuestRequest;

/// One call, as the endpoints hand it to `Backend::Request`.
struct BackendRequest {
    /// Begins with "/" and may carry a query.
    std::string path;
    HttpCallback callback;
    std::optional<std::string> body;
    Headers headers;
    /// See `HttpRequest`.
    bool isEarned = false;
};

/// The client of the game's web service. It signs requests, sends failed ones again, and owns the player's record,
/// which it replaces and stores whenever a reply carries one. When no server is set, every call fails once, quietly.
class Backend : public SingletonBehaviour<Backend> {
public:
    static constexpr int maxResends = 3;

    /// First, after every attempt.
    static inline Event<HttpRequest&> OnResponse;
    /// The current token was refused; once for a token. Tells a code and the end of the path.
    static inline Event<std::string> OnUnauthorized;
    static inline Event<> OnBanned;
    /// The old and the new number of trophies.
    static inline Event<int, int> OnSkillRatingChanged;
    /// A new record has been taken over and stored.
    static inline Event<> OnBackendUpdate;
    /// Another server answers than last time: record and settings are now those of the account there.
    static inline Event<> OnAccountSwitched;
    /// With true, after a login that brought a record, and when the backend is back after a call has failed for want of
    /// it: whatever is asked for at the login may be missing. A failed login raises nothing.
    static inline Event<bool> OnLogin;

    /// Kept only when the player allows tracking.
    static inline std::optional<std::string> AdvertisingId;
    /// Where the player is at home, for the boards: "AT". Empty if the machine doesn't tell.
    static inline std::string Country;

    ServerType serverType = ServerType::TEST;
    /// For developers: when not empty they take the place of the stored GUID and of the platform's sign-in.
    std::string OverrideUserGuid;
    std::string OverrideSocialId;
    bool IsLoggingIn = false;
    /// The last one. It may have ended the old session all the same, so `Startup` makes another.
    bool HasLoginFailed = false;
    bool IsRequesting = false;
    /// The server that we are logged in to is too old for this game.
    bool IsServerOutdated = false;

    /// The current record, loaded on first use.
    static const std::shared_ptr<::User>& User();
    static bool HasLoggedIn();
    static void Load();
    static void SaveLocalUser();
    static ::User GetDefaultUser();
    static void SaveUserGuid(const std::string& guid);
    static std::string GetExistingUserGuid();

    std::string UserGuid() const;
    std::string SocialId() const;
    /// As much of an id as may stand in the log: the whole of it would hand over the account.
    static std::string Masked(std::string_view secret);
    bool HasServer() const;
    /// The player's answer while `ServerAccounts::IsUnsure`. Until then nobody logs in.
    void TellWhetherServerIsSame(bool isSame);
    std::string BaseUrl() const;
    static std::string CurrentCar();

    void Request(BackendRequest call);
    void Request(std::string path, HttpCallback callback, std::optional<std::string> body = {}, Headers headers = {});
    /// Posts the document; a record goes through `Write` first.
    void RequestWithJson(std::string path, HttpCallback callback, const Json& body, Headers headers = {});
    /// A reply that succeeded answers the same path again, at once, for half a minute.
    void CachedRequest(std::string path, HttpCallback callback, std::optional<std::string> body = {},
                       Headers headers = {});
    Json GetAuthHeader(std::string_view path, std::string_view body);
    static bool IsResponseSuccess(const HttpRequest& request) { return !request.IsError(); }
    static bool CarriesRecord(const HttpRequest& request);
    /// User data, progress or medals have been sent, and the last attempt is still to complete.
    bool IsSaving() const { return savesUnderWay > 0; }
    /// What an advertisement has earned was asked for, and the answer is still to come.
    bool IsRewardOwed() const { return rewardsOwed > 0; }

    /// Opens a waiting popup, and wraps the callback so that the outcome closes it. A failure then shows
    /// `errorMessage`, unless the player has gone on to something else.
    static HttpCallback WithPopup(HttpCallback callback, std::string errorMessage = "Server error",
                                  std::optional<std::string> text = {}, std::optional<std::string> title = {});
    /// The same, and `showError` opens a popup of its own.
    static HttpCallback WithPopup(HttpCallback callback, HttpCallback showError, std::optional<std::string> text = {},
                                  std::optional<std::string> title = {});

    void Login(HttpCallback callback = {});

    void GetShared(HttpCallback callback);
    void GetServers(HttpCallback callback);
    void GetServers(const std::string& region, HttpCallback callback);
    void GetEventInfo(HttpCallback callback);
    void OnlineCheck(HttpCallback callback);
    void GetMaintenanceStatus(HttpCallback callback);

    void RefreshUser(HttpCallback callback = {});
    void SaveUserData(const Json& userData, HttpCallback callback);
    void UpdateUsername(const std::string& newUsername, HttpCallback callback = {});
    void PostProgress(const Json& progress, HttpCallback callback);
    void DeleteUser(HttpCallback callback);
    void UserProfile(int userID, HttpCallback callback);
    void ResetAdminMessage(HttpCallback callback = {});
    void GetCurrency(const std::string& currency, HttpCallback callback);
    void GetLastSeasonReset(HttpCallback callback);
    void GetLastSeason(HttpCallback callback);
    void ChangeABSegment(const std::string& segmentName, HttpCallback callback);
    void ChangePurchaserSegment(int segmentIndex, HttpCallback callback = {});
    void CreatePartRequest(const std::string& partId, HttpCallback callback);

    void ProgressQuests(const QuestRequest& request, HttpCallback callback);
    void ClaimMainQuest(HttpCallback callback);
    void ClaimSponsorQuest(HttpCallback callback);
    void ClaimQuest(int slotIndex, HttpCallback callback);
    void ClaimZestPassQuest(int slotIndex, HttpCallback callback);
    void RefreshQuests(HttpCallback callback);
    void RerollQuest(int index, HttpCallback callback);
    void SkipQuestTimer(int slotIndex, HttpCallback callback);

    void Purchase(const std::string& itemId, HttpCallback callback = {});
    void PurchaseBlueprint(const std::string& kartId, HttpCallback callback = {});
    void PurchaseCoins(int amount, HttpCallback callback = {});
    void PurchaseRealmoney(const std::string& itemId, std::string_view receipt, HttpCallback callback = {});
    void PurchaseSkin(const std::string& skinId, HttpCallback callback = {});
    void PurchaseRotatingPart(int partIndex, HttpCallback callback = {});
    void PurchaseZestPassSkip(int season, HttpCallback callback = {});
    void ResetPartyLives(const std::string& currency, HttpCallback callback = {});

    // After a call that grants something, the record's `Rewards` tell what it was.
    void StartOpenChest(int chestId, HttpCallback callback = {});
    void StartQueueChest(int chestId, HttpCallback callback = {});
    void OpenChest(int chestId, HttpCallback callback = {});
    void EarlyChestOpen(int chestId, HttpCallback callback = {});
    void EarlyChestOpenVideo(int chestId, HttpCallback callback = {});
    void VideoChestHalve(int chestId, HttpCallback callback = {});
    void VideoUpgrade(const std::string& chestName, HttpCallback callback = {});
    void ClaimInterstitialReward(HttpCallback callback = {});
    void ClaimOnetimeChest(const std::string& chestId, const std::string& source, HttpCallback callback = {});
    void ClaimSeasonEndReward(HttpCallback callback = {});
    void ClaimTeamSeasonReward(HttpCallback callback = {});
    void ClaimPartyReward(HttpCallback callback = {});
    void GiveNextFtueChest(HttpCallback callback = {});
    void GiveNextFtueChest(int chestNumber, HttpCallback callback = {});
    void ClaimZestPassFreeChest(int tier, int season, HttpCallback callback = {});
    void ClaimZestPassPremiumChest(int tier, int season, HttpCallback callback = {});
    void ClaimZestPassBonusChest(int season, HttpCallback callback = {});
    void GetZestPassRewardTierStatus(HttpCallback callback = {});
    void ClaimPreRegistrationReward(const std::string& itemId, HttpCallback callback = {});

    void UpgradePart(const std::string& partName, HttpCallback callback = {});
    void UpgradePartVideo(const std::string& partName, HttpCallback callback = {});
    void LevelUpKart(const std::string& kartId, HttpCallback callback = {});
    void GetCurrentDeals(HttpCallback callback = {});
    void ResetDailyDeals(const std::string& category, HttpCallback callback = {});
    void ClaimDailyLoginReward(int dailyRewardIndex, HttpCallback callback = {});
    /// After an advertisement.
    void ClaimMissedLoginReward(int dailyRewardIndex, HttpCallback callback = {});
    void CheckDailyLoginRewardStatus(HttpCallback callback = {});
    void SaveCareerProgress(int cup, int race, uint8_t bits, HttpCallback callback = {});
    void DonatePart(int targetPlayerId, int donateAmount, HttpCallback callback = {});

    void GetFriends(HttpCallback callback);
    void GetIncomingFriendRequests(HttpCallback callback);
    void GetPendingFriendRequests(HttpCallback callback);
    /// 409: asked already.
    void AddFriend(int userId, HttpCallback callback = {});
    /// Sends nothing, and returns false, for what can be no id.
    bool AddFriendFromDeeplink(const std::string& scrambledId, HttpCallback callback);
    void GetScrambledId(HttpCallback callback);
    void ConfirmFriend(int friendId, HttpCallback callback = {});
    /// Ends a friendship, too.
    void DeclineFriend(int friendId, HttpCallback callback = {});
    void GetRaceInvites(HttpCallback callback);
    /// `roomData` with the room's "Name".
    void InviteFriendToRace(int userId, const Json& roomData, HttpCallback callback = {});
    void ClearInvites();

    void CreateClan(const ClanCreateRequest& request, HttpCallback callback = {});
    void JoinClan(const ClanJoinRequest& request, HttpCallback callback = {});
    void KickClanMember(const ClanKickRequest& request, HttpCallback callback = {});
    void ChangeClanMemberLevel(const ClanChangeLevelRequest& request, HttpCallback callback = {});
    void ChangeClanSettings(const Clan& newClanSettings, HttpCallback callback = {});
    void SearchClan(const ClanSearchRequest& request, HttpCallback callback);
    void ClanProfile(int clanId, HttpCallback callback);
    void ClanInvite(const ClanInviteRequest& request, HttpCallback callback = {});
    void ClanRejectInvite(const ClanRejectRequest& request, HttpCallback callback = {});
    void ClaimClanQuestReward(ClanQuestType type, HttpCallback callback = {});

    /// `metadata` is the ghost's text. A score that doesn't get through is stored for `PostCachedScores`.
    void PostHighscore(const std::string& leaderboard, const std::string& filter, float score,
                       const std::string& metadata, HttpCallback callback = {});
    /// Posts the stored scores one by one, until one fails.
    void PostCachedScores();
    void ListHighscores(const std::string& leaderboard, const std::string& filter, const std::string& country,
                        int start, int count, HttpCallback callback);
    void ListHighscoresAtMe(const std::string& leaderboard, const std::string& filter, const std::string& country,
                            int start, int count, HttpCallback callback);
    void ListRanks(const std::string& country, int start, int count, HttpCallback callback);
    void ListRanksAtMe(const std::string& country, int start, int count, HttpCallback callback);
    void GetHighscoreMetadata(int scoreId, HttpCallback callback);

    void OnAwake() override;
    static void Describe(Description<Backend>& d);

private:
    void RequestSave(std::string path, HttpCallback callback, std::optional<std::string> body = {});
    void RequestEarned(std::string path, HttpCallback callback);
    /// Counts the call until its last attempt is complete.
    HttpCallback CountedBy(int Backend::* counter, HttpCallback callback);
    void OnAttemptComplete(HttpRequest& request);
    Routine ResendLater(std::shared_ptr<HttpRequest> request);
    void NoteServer(const HttpRequest& request);
    void TakeOverAccount();
    void LoginOnceServerIsKnown(HttpCallback callback);
    void CheckUnauthorized(const HttpRequest& request);
    void HandleHttpSuccessResponse(const HttpRequest& request);
    void OnLoginComplete(const HttpRequest& request);
    void OnCachedScorePosted(const Json& post, const HttpRequest& request);
    void ResolveBackendIp();
    Routine ResolveLater();
    static void RequestAdvertisingId();
    static void HandleAdId(const std::string& advertisingId, bool trackingEnabled, const std::string& error);

    /// By path and query.
    std::map<std::string, CachedItem<std::shared_ptr<HttpRequest>>> ResponseCache;
    std::string cachedAddress;
    std::string lastUnauthorizedToken;
    /// The latest timestamp that was signed, and all signatures that bear it.
    int64_t lastTimestamp = 0;
    std::vector<std::string> lastSignatures;
    int savesUnderWay = 0, rewardsOwed = 0;
    bool hasSaveFailed = false;
    /// Of the current record; 0 with a server that doesn't count.
    int recordRevision = 0;
    bool isServerKnown = false;
    bool isPostingCachedScore = false;
    /// The reply of the attempt that has just completed brought the current record.
    bool tookOverRecord = false;
};
