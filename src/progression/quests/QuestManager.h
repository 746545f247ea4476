#pragma once

#include "core/SingletonBehaviour.h"
#include "progression/quests/QuestData.h"
#include "progression/quests/RaceStatistics.h"
#include "social/clans/ClanQuestData.h"

#include <memory>
#include <span>

class QuestDef;
class User;

/// Turns what the player does in races into progress of quests, and brings that to the backend. What it has not
/// accepted yet is kept, even over a restart, and goes out with the next record that arrives.
class QuestManager : public SingletonBehaviour<QuestManager> {
public:
    using QuestSlot = QuestData::QuestSlot;
    using QuestProgress = QuestData::QuestProgress;

    /// The quests or their progress may have changed: screens show them anew.
    static inline Event<> OnQuestsChanged;

    static constexpr int AdsPerSponsorChest = 20;
    static constexpr std::string_view sponsorChestPrefKey = "sponsorChestAdViews";

    void OnAwake() override;

    static std::vector<QuestSlot> GetCurrentQuests();
    /// The daily quests, then that of the party.
    static std::vector<QuestSlot> GetActiveQuests();
    /// Null if there is none. It holds until the player's record is replaced.
    static const QuestSlot* GetCurrentPartyQuest();
    /// What the player's clan works on. Empty without a clan.
    static Ref<QuestDef> GetCurrentClanQuest(ClanQuestType type);
    /// Daily quests whose reward waits.
    static int GetUnclaimedQuestsCount();

    /// With what the backend doesn't know yet. It may lie beyond the target.
    int GetProgress(const QuestSlot& slot) const;
    /// What the last race has brought.
    int GetLatestGain(const QuestSlot& slot) const { return AmountFor(slot, latestProgress); }
    /// Whether the quest is still open, and the player uses what it asks for.
    bool CanAdvanceQuest(const QuestSlot& slot) const;
    /// At once, for what happens outside a race.
    void ProgressQuestsByType(std::string_view type, int amount);
    void HandleProgressedQuests(std::span<const QuestProgress> progressed);
    /// Posts what is pending, unless a post is under way.
    void CheckPendingQuestProgress();

    /// Negative for a time that has passed, and for a slot without one.
    static float GetSecondsUntilNewQuest(int slot);
    /// The slot that gets the next new quest, or -1.
    static int GetNextQuestIndex();
    /// The largest number if none is on its way.
    static int GetSecondsUntilNextQuest();

    static void IncrementAdsWatched();
    static int GetAdsWatched();
    static void ResetAdsWatched();

    /// Of the running or last race.
    RaceStatistics raceStatistics;

private:
    /// What was last posted, until it is known to have arrived.
    struct Post {
        QuestRequest request;
        /// The player's quests when it went out.
        QuestData quests;
        std::optional<ClanQuestData> clanQuests;
        /// The player's record when it had failed.
        std::shared_ptr<const User> doubtedRecord;

        bool HasArrived() const;
        static void Describe(Description<Post>& d);
    };

    /// Adds what the clan's quests gain. `amountFor` tells how much.
    static void AddClanProgress(std::vector<QuestProgress>& progressed,
                                const Function<int(const QuestDef&)>& amountFor);
    static int AmountFor(const QuestSlot& slot, std::span<const QuestProgress> progress);
    void InitRaceQuests();
    void CheckRaceEndQuests();
    void OnBackendUpdate();
    void OnPosted(bool succeeded);
    void SettlePost();
    void RestoreUnsaved();
    void StoreUnsaved() const;

    std::vector<QuestProgress> latestProgress;
    std::optional<QuestRequest> PendingQuestRequest;
    std::optional<Post> post;
    bool sendingProgress = false;
    /// A race counts once, at its end.
    bool isRaceOpen = false;
};
