/*
 * Collects quest progress from races and other actions, keeps it in a pending request and posts it
 * to the backend. Gains pass through HandleProgressedQuests, which merges them into
 * PendingQuestRequest and writes that to the settings. CheckPendingQuestProgress posts a copy, one
 * at a time, and OnPosted either settles it, subtracting what was sent, or marks it as doubtful. A
 * doubtful post is first judged against a newer user record, so that gains which did arrive aren't
 * sent twice. The remaining methods answer questions about slots, timers and watched ads.
 */
#include "progression/quests/QuestManager.h"

#include "backend/client/Backend.h"
#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "core/JsonExtensions.h"
#include "engine/describe/Description.h"
#include "engine/documents/Settings.h"
#include "engine/math/Scalars.h"
#include "engine/time/Time.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "kart/data/PartDef.h"
#include "matchmaking/party/PartyHelper.h"
#include "net/game/GameHelper.h"
#include "presentation/emotes/VanityActionManager.h"
#include "progression/career/FtueCupController.h"
#include "progression/quests/QuestUtility.h"
#include "race/core/GameManager.h"
#include "race/core/LevelManager.h"
#include "race/core/RaceController.h"
#include "race/results/ResultsController.h"
#include "services/ads/AdManager.h"
#include "social/clans/ClanChatHelper.h"
#include "ui/popups/PopupManager.h"

#include <algorithm>

namespace {

using QuestSlot = QuestData::QuestSlot;
using QuestProgress = QuestData::QuestProgress;

// What the backend hasn't accepted, and the post that may have reached it.
constexpr std::string_view pendingKey = "UnsavedQuestProgress", postKey = "UnsavedQuestProgressPost";

// The party's kart counts only if it is set and the race is a party race. Otherwise it is the
// player's own selection.
std::string KartInUse() {
    const Party* party = PartyHelper::GetCurrentParty();
    const std::string partyKart = party ? party->MatchmakingSettings.PartyKart : "";
    return !partyKart.empty() && GameHelper::Instance()->IsPartyRace()
               ? partyKart
               : KartManager::Instance()->GetSelectedKart()->kartID;
}

/// The kart carries a part for which `test` holds.
bool CarriesPart(const Function<bool(const BackendPart&)>& test) {
    return std::ranges::any_of(User::Me()->GetSelectedParts(KartInUse()), test);
}

// One match among the parameters is enough. A variable without a case of its own has nothing to
// compare and passes.
bool UsesOneOf(const std::vector<std::string>& parameters, QuestVariable variable) {
    const auto isAsked = [&](const std::string& id) { return std::ranges::count(parameters, id) > 0; };
    switch (variable) {
    case QuestVariable::KART:
        return isAsked(KartInUse());
    case QuestVariable::PART:
        return CarriesPart([&](const BackendPart& part) { return isAsked(part.Name); });
    case QuestVariable::PART_RARITY:
        return CarriesPart([&](const BackendPart& part) {
            const Ref<PartDef> definition = part.partDef();
            return definition && isAsked(std::string(EnumName(definition->Rarity)));
        });
    case QuestVariable::TRACK:
        return isAsked(LevelManager::Instance()->SelectedLevelId());
    default:
        return true;
    }
}

// Quest, parameters and game mode together form the key. Gains of 2 and 3 under one key become a
// single entry of 5, while the same quest in another mode gets its own entry.
void Add(std::vector<QuestProgress>& list, const QuestProgress& gain) {
    const auto present = std::ranges::find_if(list, [&](const QuestProgress& entry) {
        return entry.QuestId == gain.QuestId && entry.Params == gain.Params && entry.GameMode == gain.GameMode;
    });
    if (present == list.end())
        list.push_back(gain);
    else
        present->Amount += gain.Amount;
}

// Adds each accepted amount as a negative, then drops whatever isn't above zero. With 5 pending
// and 3 accepted, 2 remain. An accepted entry that is no longer pending enters the list as a
// negative and is dropped in the same sweep.
void Subtract(std::vector<QuestProgress>& list, const std::vector<QuestProgress>& accepted) {
    for (QuestProgress entry : accepted) {
        entry.Amount = -entry.Amount;
        Add(list, entry);
    }
    std::erase_if(list, [](const QuestProgress& entry) { return entry.Amount <= 0; });
}

// An entry whose definition can't be found counts as the player's own.
bool IsClanQuest(const QuestProgress& entry) {
    const Ref<QuestDef> definition = entry.QuestDef();
    return definition && definition->IsClanQuest;
}

} // namespace

void QuestManager::OnAwake() {
    QuestUtility::Initialize();
    raceStatistics.Listen();
    RaceController::OnRaceStart.Add(this, &QuestManager::InitRaceQuests);
    RaceController::OnRaceEnd.Add(this, &QuestManager::CheckRaceEndQuests);
    Backend::OnBackendUpdate.Add(this, &QuestManager::OnBackendUpdate);
    Backend::OnAccountSwitched.Add(this, &QuestManager::RestoreUnsaved);
    RestoreUnsaved();
    AdManager::OnRewardedAdCompletionHandled.Add(this, [](const std::string&) { IncrementAdsWatched(); });
    AdManager::OnRewardedAdRemoved.Add(this, [] { IncrementAdsWatched(); });
    AdManager::OnRewardedInterstitialAdCompletionHandled.Add(this, [] { IncrementAdsWatched(); });
    // A race without a server of its own brings no record.
    LevelManager::OnLevelLoaded.Add(this, [this] {
        // The end of a race only stores its gains. Back in the main menu they are posted.
        if (LevelManager::Instance()->IsMainMenu())
            CheckPendingQuestProgress();
    });
    VanityActionManager::OnVanityActionSent.Add(this, [this](const Ref<VanityAction>&, std::uint32_t) {
        // Emotes count only between the finish of a race and the end of its controller, not in the
        // menu or while driving.
        if (const Ref<RaceController>& race = RaceController::Instance();
            race && race->raceState == RaceState::FINISHED)
            ProgressQuestsByType("X_EMOTE_USES_PODIUM", 1);
    });
}

std::vector<QuestSlot> QuestManager::GetCurrentQuests() {
    return User::Me()->QuestData.GetAllSlots();
}

std::vector<QuestSlot> QuestManager::GetActiveQuests() {
    const QuestData& quests = User::Me()->QuestData;
    std::vector<QuestSlot> active = quests.GetDailyQuests();
    std::ranges::copy(quests.GetSlotsOfType(QuestData::QuestType::PARTY), std::back_inserter(active));
    return active;
}

const QuestSlot* QuestManager::GetCurrentPartyQuest() {
    return User::Me()->QuestData.GetPartyQuest();
}

Ref<QuestDef> QuestManager::GetCurrentClanQuest(ClanQuestType type) {
    const std::shared_ptr<User> me = User::Me();
    const std::string* id = me->Clan && me->Clan->QuestData ? me->Clan->QuestData->CurrentQuestIDs.Find(type) : nullptr;
    return id ? QuestUtility::GetQuestDef(*id) : nullptr;
}

// Params and GameMode stay at their defaults here, so a clan quest's gains from different modes
// merge into one pending entry.
void QuestManager::AddClanProgress(std::vector<QuestProgress>& progressed,
                                   const Function<int(const QuestDef&)>& amountFor) {
    for (const ClanQuestType type : {ClanQuestType::DAILY, ClanQuestType::WEEKLY})
        if (const Ref<QuestDef> quest = GetCurrentClanQuest(type))
            if (const int amount = amountFor(*quest); amount > 0)
                progressed.push_back({.QuestId = quest->questID, .Amount = amount});
}

int QuestManager::GetUnclaimedQuestsCount() {
    return static_cast<int>(std::ranges::count_if(User::Me()->QuestData.GetDailyQuests(), QuestUtility::IsClaimable));
}

// Emptying latestProgress keeps a race that counts for nothing from showing the gain of the one
// before.
void QuestManager::InitRaceQuests() {
    raceStatistics.Reset();
    latestProgress.clear();
    isRaceOpen = true;
}

void QuestManager::CheckRaceEndQuests() {
    const FtueCupController& firstCup = *FtueCupController::Instance();
    // The exchange stands first, so the race is closed even if a later condition returns. A second
    // end event finds false and counts nothing.
    if (!std::exchange(isRaceOpen, false) || GameManager::gameMode == GameMode::VIEW_GHOST ||
        firstCup.IsFtueCupRace() || !firstCup.IsFtueCupFinished())
        return;
    if (ResultsController::SortedResults.empty()) {
        // A challenge whose time has run out has none.
        if (!IsChallenge(GameManager::gameType))
            Log::Warning("A race has ended without results, and counts for no quest");
        return;
    }
    raceStatistics.ReadResults(ResultsController::SortedResults);

    std::vector<QuestProgress> progressed;
    for (const QuestSlot& slot : GetCurrentQuests()) {
        const Ref<QuestDef> quest = slot.QuestDef();
        // The check for a definition must come before CanAdvanceQuest, which uses it unchecked.
        if (!quest || !quest->IsForMode(GameManager::gameMode) || !CanAdvanceQuest(slot))
            continue;
        if (const int amount = raceStatistics.AmountFor(*quest); amount > 0)
            progressed.push_back({slot.QuestId, amount, slot.Params, GameManager::gameMode});
    }
    // Copied before the clan's gains join the list, so GetLatestGain knows only the player's own
    // quests.
    latestProgress = progressed;
    AddClanProgress(progressed, [this](const QuestDef& quest) { return raceStatistics.AmountFor(quest); });
    HandleProgressedQuests(progressed);
}

int QuestManager::AmountFor(const QuestSlot& slot, std::span<const QuestProgress> progress) {
    int amount = 0;
    for (const QuestProgress& entry : progress)
        if (entry.IsFor(slot))
            amount += entry.Amount;
    return amount;
}

// Adds what is pending to the slot's own progress: 4 on record and 3 pending give 7.
int QuestManager::GetProgress(const QuestSlot& slot) const {
    return slot.Progress + (PendingQuestRequest ? AmountFor(slot, PendingQuestRequest->PlayerProgresses) : 0);
}

// The slot must have a definition. Pending progress counts here, so a quest with 8 on record, 2
// pending and a target of 10 is already closed to further gains.
bool QuestManager::CanAdvanceQuest(const QuestSlot& slot) const {
    if (GetProgress(slot) >= slot.TargetProgress || slot.Claimed)
        return false;
    const QuestVariable variable = slot.QuestDef()->Variable();
    if (variable == QuestVariable::NONE)
        return true;
    // Without a parameter list the quest can't advance. An empty list matches no kart, part,
    // rarity or track.
    if (!slot.Params || slot.Params->empty())
        Log::Error("The quest " + slot.QuestId + " doesn't say what to use");
    return slot.Params && UsesOneOf(*slot.Params, variable);
}

void QuestManager::ProgressQuestsByType(std::string_view type, int amount) {
    if (amount <= 0 || !FtueCupController::Instance()->IsFtueCupFinished())
        return;
    std::vector<QuestProgress> progressed;
    for (const QuestSlot& slot : GetCurrentQuests())
        if (const Ref<QuestDef> quest = slot.QuestDef();
            quest && quest->typeID == type && quest->IsForMode(GameManager::gameMode) && CanAdvanceQuest(slot))
            progressed.push_back({slot.QuestId, amount, slot.Params, GameManager::gameMode});
    AddClanProgress(progressed, [&](const QuestDef& quest) { return quest.typeID == type ? amount : 0; });
    HandleProgressedQuests(progressed);
    // In the main menu the gain goes out at once. Elsewhere it stays pending until the menu loads
    // or a new record arrives.
    if (LevelManager::Instance()->IsMainMenu())
        CheckPendingQuestProgress();
}

void QuestManager::HandleProgressedQuests(std::span<const QuestProgress> progressed) {
    if (!PendingQuestRequest)
        PendingQuestRequest.emplace();
    std::vector<QuestProgress> own;
    for (const QuestProgress& entry : progressed) {
        const bool isClanQuest = IsClanQuest(entry);
        // Clan and player progress are kept apart, because HasArrived judges a post for the clan
        // alone by other means.
        Add(isClanQuest ? PendingQuestRequest->ClanProgresses : PendingQuestRequest->PlayerProgresses, entry);
        if (!isClanQuest)
            own.push_back(entry);
    }
    StoreUnsaved();
    // The popup gets just the gains of this call, not the merged sums, and leaves out the clan's
    // quests.
    if (!own.empty() && LevelManager::Instance()->IsLevel())
        PopupManager::Instance()->ShowProgressedQuests(own);
}

void QuestManager::OnBackendUpdate() {
    CheckPendingQuestProgress();
    OnQuestsChanged.Raise();
}

void QuestManager::CheckPendingQuestProgress() {
    if (!PendingQuestRequest || sendingProgress || !Backend::HasLoggedIn())
        return;
    // A post is still held here only if no success has settled it. One restored from the settings
    // has no doubtedRecord, so it is judged by the current record without a refresh.
    if (post) {
        // The last post failed, but only its replies may have been lost. A newer record tells, and leads back here.
        if (post->doubtedRecord == User::Me())
            return Backend::Instance()->RefreshUser();
        // If it hasn't arrived, its amounts are still in PendingQuestRequest and go out again
        // below.
        if (post->HasArrived())
            SettlePost();
    }
    // SettlePost drops the request once nothing is left in it.
    if (!PendingQuestRequest)
        return;
    sendingProgress = true;
    const std::shared_ptr<User> me = User::Me();
    // The request is copied, because new gains may join the pending one while this post is under
    // way. The quests beside it are the state that HasArrived later compares with.
    post = {*PendingQuestRequest, me->QuestData, me->Clan ? me->Clan->QuestData : std::nullopt, {}};
    StoreUnsaved();
    Backend::Instance()->ProgressQuests(post->request, [self = Ref(this)](const HttpRequest& request) {
        // While a resend is pending the answer isn't final, so sendingProgress stays set and
        // blocks a second post.
        if (self && !request.IsResendPending)
            self->OnPosted(request.IsSuccess());
    });
}

void QuestManager::OnPosted(bool succeeded) {
    sendingProgress = false;
    if (!succeeded) {
        // An account switch may have replaced or emptied `post` while the request was under way.
        // Marking the present record makes the next check ask for a newer one before it decides.
        if (post)
            post->doubtedRecord = User::Me();
        return;
    }
    // This has to come before SettlePost, which empties `post`.
    if (post && !post->request.ClanProgresses.empty())
        ClanChatHelper::Instance()->RemoteClanUpdate();
    SettlePost();
    OnQuestsChanged.Raise();
    // More may have come in the meantime.
    CheckPendingQuestProgress();
}

/// Takes what the backend has accepted out of what is pending.
void QuestManager::SettlePost() {
    const std::optional<Post> accepted = std::exchange(post, {});
    if (!accepted || !PendingQuestRequest)
        return;
    // Only what was sent is taken out. If 5 were posted and 2 more came in meanwhile, 7 are
    // pending and 2 stay for the next post.
    Subtract(PendingQuestRequest->PlayerProgresses, accepted->request.PlayerProgresses);
    Subtract(PendingQuestRequest->ClanProgresses, accepted->request.ClanProgresses);
    // Dropping the empty request is what stops OnPosted and CheckPendingQuestProgress from calling
    // each other on.
    if (PendingQuestRequest->IsEmpty())
        PendingQuestRequest.reset();
    StoreUnsaved();
}

// Both are replaced together, since SettlePost subtracts the one from the other.
void QuestManager::RestoreUnsaved() {
    PendingQuestRequest = JsonExtensions::ParseJson<QuestRequest>(Settings::Text(pendingKey, "null"));
    post = JsonExtensions::ParseJson<Post>(Settings::Text(postKey, "null"));
}

/// Whatever comes next, a race or a record, saves it.
void QuestManager::StoreUnsaved() const {
    Settings::Set(pendingKey, JsonExtensions::GetJsonString(PendingQuestRequest));
    Settings::Set(postKey, JsonExtensions::GetJsonString(post));
}

// The field doubtedRecord is left out, as it is a pointer compared within one session and means
// nothing after a restart.
void QuestManager::Post::Describe(Description<Post>& d) {
    d.Field("Request", &Post::request);
    d.Field("Quests", &Post::quests);
    d.Field("ClanQuests", &Post::clanQuests);
}

/// Nothing but a post moves a quest on. Those of the clan others move, too, so they count only where nothing else was
/// sent.
bool QuestManager::Post::HasArrived() const {
    const std::optional<Clan>& clan = User::Me()->Clan;
    if (request.PlayerProgresses.empty() && clanQuests && clan && clan->QuestData)
        return std::ranges::all_of(request.ClanProgresses, [&](const QuestProgress& entry) {
            // The expected value is capped at the target. With 90 before, 20 sent and a target of
            // 100, a progress of 100 is enough.
            return clan->QuestData->ProgressOf(entry.QuestId) >=
                   std::min(clanQuests->ProgressOf(entry.QuestId) + entry.Amount,
                            clan->QuestData->TargetOf(entry.QuestId));
        });
    const std::vector<QuestSlot> before = quests.GetAllSlots();
    // One quest that has risen since the post is taken as a sign that all of it arrived. Matching
    // id and parameters keeps a slot that meanwhile got another quest from being compared with the
    // old one.
    return std::ranges::any_of(GetCurrentQuests(), [&](const QuestSlot& slot) {
        const auto old = std::ranges::find_if(
            before, [&](const QuestSlot& each) { return each.QuestId == slot.QuestId && each.Params == slot.Params; });
        return old != before.end() && slot.Progress > old->Progress;
    });
}

float QuestManager::GetSecondsUntilNewQuest(int slot) {
    const std::vector<DateTime>& dates = User::Me()->QuestTimersDate;
    return slot < std::ssize(dates) ? static_cast<float>((dates.at(slot) - Time::UtcNow()).TotalSeconds()) : -1;
}

// Picks the smallest time that still lies ahead, and the earlier slot on a tie. Times of 500, -3
// and 120 seconds give slot 2.
int QuestManager::GetNextQuestIndex() {
    constexpr int slotCount = 3;
    int next = -1;
    for (int slot = 0; slot < slotCount; ++slot)
        if (const float seconds = GetSecondsUntilNewQuest(slot);
            seconds > 0 && (next < 0 || seconds < GetSecondsUntilNewQuest(next)))
            next = slot;
    return next;
}

int QuestManager::GetSecondsUntilNextQuest() {
    const int next = GetNextQuestIndex();
    // The index -1 is sorted out first, since it would pass the size check in
    // GetSecondsUntilNewQuest and make `dates.at` throw.
    const int seconds = next < 0 ? 0 : RoundToInt(GetSecondsUntilNewQuest(next));
    return seconds > 0 ? seconds : std::numeric_limits<int>::max();
}

// The count stops at AdsPerSponsorChest: at 20, another ad leaves it at 20 until ResetAdsWatched.
void QuestManager::IncrementAdsWatched() {
    Settings::Set(sponsorChestPrefKey, std::min(GetAdsWatched() + 1, AdsPerSponsorChest));
    Settings::Save();
}

int QuestManager::GetAdsWatched() {
    return Settings::Int(sponsorChestPrefKey);
}

void QuestManager::ResetAdsWatched() {
    Settings::Set(sponsorChestPrefKey, 0);
    Settings::Save();
}
