#include "localserver/progress/QuestBook.h"

#include "backend/FindBy.h"
#include "localserver/economy/Loot.h"
#include "localserver/economy/SeasonCalendar.h"
#include "localserver/economy/Wallet.h"
#include "localserver/progress/SeasonPass.h"
#include "localserver/store/Transaction.h"

namespace {

using Slot = QuestData::QuestSlot;
using QuestBook::Kind;

constexpr int listCount = 3, dailyQuests = 3, dailyChests = 3, passQuests = 6, exclusivePassQuests = 2;
constexpr std::string_view weeklyPrefix = "WEEKLY_";
constexpr char questSource[] = "quest";

bool IsDone(const Slot& quest) {
    return quest.Progress >= quest.TargetProgress;
}

/// What the quest's kind of parameter may be for this player; nothing where they can't meet any.
std::vector<std::string> ParamsFor(const SharedData& data, const Account& player, QuestVariable variable) {
    std::vector<std::string> choices;
    if (variable == QuestVariable::KART)
        choices = player.GetCars();
    if (variable == QuestVariable::TRACK)
        for (const SharedLevel& track : data.Levels)
            if (track.MinRank <= player.SkillRating)
                choices.push_back(track.LevelName);
    return choices;
}

bool CanMeet(const SharedData& data, const Account& player, const SharedQuestDef& quest) {
    const bool isTimeTrial = quest.GameModes == std::vector{GameMode::TIMETRIAL};
    return (!isTimeTrial || player.SkillRating >= data.Rank.TimeTrial) &&
           (quest.Variable == QuestVariable::NONE || !ParamsFor(data, player, quest.Variable).empty());
}

/// One that the player doesn't have yet.
Slot Draw(Transaction& transaction, Account& player, Kind kind) {
    const SharedData& data = transaction.data;
    Random& dice = transaction.world.questDice;
    const std::vector<Slot>& held = QuestBook::ListOf(player, kind);
    std::vector<const SharedQuestDef*> choices;
    for (const SharedQuestDef& quest : data.Quests.QuestDefs)
        if (quest.QuestId.starts_with(weeklyPrefix) == (kind == Kind::Pass) &&
            !FindBy(held, &Slot::QuestId, quest.QuestId) && CanMeet(data, player, quest))
            choices.push_back(&quest);
    if (choices.empty())
        throw std::runtime_error("The game data lists too few quests");

    const SharedQuestDef& quest = *choices[dice.Int(0, int(choices.size()))];
    Slot slot{.QuestId = quest.QuestId, .TargetProgress = quest.TargetProgress};
    if (const std::vector<std::string> params = ParamsFor(data, player, quest.Variable); !params.empty())
        slot.Params = {params[dice.Int(0, int(params.size()))]};
    return slot;
}

void UpdateDailyQuests(Transaction& transaction, Account& player) {
    const SharedData& data = transaction.data;
    std::vector<Slot>& quests = QuestBook::ListOf(player, Kind::Daily);
    while (std::ssize(quests) < dailyQuests)
        quests.push_back(Draw(transaction, player, Kind::Daily));
    player.QuestTimers.clear();
    for (Slot& quest : quests) {
        // A later claim comes from a clock that was ahead, and must not hold up the next quest.
        quest.ClaimTime = std::min(quest.ClaimTime, transaction.now);
        const DateTime next = quest.ClaimTime.AddSeconds(data.Quests.DailyWaitTimeSeconds);
        const bool isGone = !data.Quests.GetSharedQuestDef(quest.QuestId);
        if (isGone || (quest.Claimed && next <= transaction.now))
            quest = Draw(transaction, player, Kind::Daily);
        player.QuestTimers.push_back(quest.Claimed ? int64_t((next - transaction.now).TotalSeconds()) : 0);
    }
}

/// The client takes the place at which the dates fall for the chest whose turn it is.
void UpdateDailyChests(const Transaction& transaction, Account& player) {
    const auto wait = int64_t(transaction.data.Quests.DailyWaitTimeSeconds);
    const DateTime latest = transaction.now.AddSeconds(double(wait));
    DateTime& due =
        player.hidden.dailyChestAt.emplace(std::min(player.hidden.dailyChestAt.value_or(transaction.now), latest));
    player.DailyQuestTimers.emplace();
    for (int chest = 0; chest < dailyChests; ++chest) {
        const int turn = (chest - player.hidden.dailyChest + dailyChests) % dailyChests;
        player.DailyQuestTimers->push_back(int64_t((due - transaction.now).TotalSeconds()) + turn * wait);
    }
}

void UpdatePassQuests(Transaction& transaction, Account& player) {
    const DateTime seasonStart = SeasonCalendar::Current(transaction).start;
    const int64_t length = std::max(transaction.data.Quests.ZestPassQuestIntervalDays, 1) * TimeSpan::ticksPerDay;
    const int64_t past = (transaction.now - seasonStart).ticks / length;
    const DateTime week = seasonStart + TimeSpan{past * length};
    if (player.hidden.passWeek == week)
        return;
    QuestBook::PayWeek(transaction.data, player);
    std::vector<Slot>& quests = QuestBook::ListOf(player, Kind::Pass);
    const DateTime before = std::exchange(player.hidden.passWeek, week).value_or(DateTime());
    const LeftPassWeek earlier = std::exchange(player.hidden.left.passWeek, {before, std::move(quests)});
    quests = earlier.start == week ? earlier.quests : std::vector<Slot>();
    while (std::ssize(quests) < passQuests) {
        quests.push_back(Draw(transaction, player, Kind::Pass));
        quests.back().ZestPassExclusive = std::ssize(quests) > passQuests - exclusivePassQuests;
    }
}

int TokensFor(const SharedData& data, const Slot& quest) {
    const SharedQuestDef* rules = data.Quests.GetSharedQuestDef(quest.QuestId);
    const int* tokens = rules ? data.Quests.RewardTokens.Find(rules->Difficulty) : nullptr;
    return tokens ? *tokens : 0;
}

Slot& SlotAt(Account& player, Kind kind, int index) {
    std::vector<Slot>& quests = QuestBook::ListOf(player, kind);
    Require(index >= 0 && index < std::ssize(quests), "There is no such quest", Refusal::Status::NotFound);
    return quests[index];
}

void MarkAsClaimed(Account& player, Slot& quest, DateTime now) {
    Require(!quest.Claimed, "The quest has been claimed", Refusal::Status::Conflict);
    Require(IsDone(quest), "The quest isn't finished");
    quest.Claimed = true;
    quest.ClaimTime = now;
    ++player.QuestCounter;
}

bool IsAdvancedBy(const SharedData& data, const Slot& quest, const QuestData::QuestProgress& gain) {
    const SharedQuestDef* rules = data.Quests.GetSharedQuestDef(quest.QuestId);
    const std::vector<std::string> none;
    return quest.QuestId == gain.QuestId && quest.Params.value_or(none) == gain.Params.value_or(none) &&
           !quest.Claimed && !IsDone(quest) && rules &&
           (!rules->GameModes || std::ranges::count(*rules->GameModes, gain.GameMode) > 0);
}

} // namespace

std::vector<Slot>& QuestBook::ListOf(Account& player, Kind kind) {
    std::vector<std::vector<Slot>>& lists = player.QuestData.Quests;
    lists.resize(std::max<size_t>(lists.size(), listCount));
    return lists[std::to_underlying(kind)];
}

void QuestBook::Update(Transaction& transaction, Account& player) {
    UpdateDailyQuests(transaction, player);
    UpdateDailyChests(transaction, player);
    UpdatePassQuests(transaction, player);
}

void QuestBook::AddProgress(const SharedData& data, Account& player,
                            const std::vector<QuestData::QuestProgress>& gained) {
    for (const QuestData::QuestProgress& gain : gained)
        for (std::vector<Slot>& list : player.QuestData.Quests)
            for (Slot& quest : list)
                if (gain.Amount > 0 && IsAdvancedBy(data, quest, gain))
                    quest.Progress += std::min(gain.Amount, quest.TargetProgress - quest.Progress);
}

void QuestBook::ClaimDaily(Transaction& transaction, Account& player, int slot) {
    Slot& quest = SlotAt(player, Kind::Daily, slot);
    MarkAsClaimed(player, quest, transaction.now);
    SeasonPass::AddTokens(player, TokensFor(transaction.data, quest));
    Loot::Grant(transaction, player, transaction.data.Quests.Reward.typeInfo, questSource);
}

void QuestBook::ClaimOfPass(const Transaction& transaction, Account& player, int slot) {
    Slot& quest = SlotAt(player, Kind::Pass, slot);
    Require(!quest.ZestPassExclusive || player.ZestPassActive, "Only the season pass pays for this quest");
    MarkAsClaimed(player, quest, transaction.now);
    Require(SeasonPass::AddTokens(player, TokensFor(transaction.data, quest)) > 0,
            "No tokens are left to earn for now");
}

void QuestBook::ClaimDailyChest(Transaction& transaction, Account& player) {
    Require(player.hidden.dailyChestAt <= transaction.now, "The chest isn't due yet");
    player.hidden.dailyChest = (player.hidden.dailyChest + 1) % dailyChests;
    player.hidden.dailyChestAt = transaction.now.AddSeconds(transaction.data.Quests.DailyWaitTimeSeconds);
    Loot::Grant(transaction, player, transaction.data.Quests.Reward.typeInfo, questSource);
}

void QuestBook::Exchange(Transaction& transaction, Account& player, int slot) {
    Slot& quest = SlotAt(player, Kind::Daily, slot);
    Require(!quest.Claimed && !IsDone(quest), "The quest is finished");
    Wallet::Charge(player, "questRerollToken", 1);
    quest = Draw(transaction, player, Kind::Daily);
}

void QuestBook::SkipWait(Transaction& transaction, Account& player, int slot) {
    Slot& quest = SlotAt(player, Kind::Daily, slot);
    Require(quest.Claimed, "No quest is awaited here");
    Wallet::Charge(player, "questTimerSkipToken", 1);
    quest = Draw(transaction, player, Kind::Daily);
}

void QuestBook::PayWeek(const SharedData& data, Account& player) {
    for (Slot& quest : ListOf(player, Kind::Pass))
        if (IsDone(quest) && !quest.Claimed && (!quest.ZestPassExclusive || player.ZestPassActive))
            quest.Claimed = SeasonPass::AddTokens(player, TokensFor(data, quest)) > 0;
}
