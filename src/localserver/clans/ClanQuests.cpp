#include "localserver/clans/ClanQuests.h"

#include "localserver/clans/ClanRewards.h"
#include "localserver/clans/Roster.h"
#include "localserver/store/Transaction.h"

#include <algorithm>
#include <climits>

namespace {

constexpr int daysPerWeek = 7;

struct Quest {
    const char* type;
    int period = 0;
    DateTime end;
    std::string chest;
    std::string id;
    /// For one who races alone.
    int smallestGoal = 0;
    bool countsNewcomers = true;
};

/// Days are those of UTC, and weeks begin on Monday, as the calendar's first day was one.
std::vector<Quest> RunningQuests(const Transaction& transaction) {
    const SharedClans& rules = transaction.data.Clans;
    const int day = int(transaction.now.ticks / TimeSpan::ticksPerDay);
    std::vector<Quest> quests;
    const auto add = [&](const char* type, int days, const std::vector<SharedClanQuest>& pool,
                         const std::string& chest) {
        const int period = day / days;
        const bool isLastOfDays = days > 1 && day % days == days - 1;
        if (pool.empty())
            return;
        const SharedClanQuest& quest = pool[period % pool.size()];
        quests.push_back({type, period, DateTime{int64_t{period + 1} * days * TimeSpan::ticksPerDay}, chest, quest.Id,
                          quest.TargetProgress, !isLastOfDays});
    };
    add(ClanRewards::daily, 1, rules.DailyQuests, rules.DailyReward);
    add(ClanRewards::weekly, daysPerWeek, rules.WeeklyQuests, rules.WeeklyReward);
    return quests;
}

struct QuestState {
    int progress = 0;
    /// 0 until it is reached.
    int target = 0;
    /// Who has moved it on, and is counted in the goal.
    std::set<int> helpers;
};

int GoalOf(const Transaction& transaction, const Quest& quest, const QuestState& state) {
    const int others = std::max(int(state.helpers.size()) - 1, 0);
    return state.target != 0 ? state.target : quest.smallestGoal + transaction.world.balance.TeamQuestGrowth * others;
}

QuestState StateIn(const Transaction& transaction, int clan, const Quest& quest) {
    const Database::Row row = transaction.database.Run(
        "SELECT progress, target, helpers FROM clanQuests WHERE clan = ? AND type = ? AND period = ?",
        {clan, quest.type, quest.period});
    if (row.empty())
        return {};
    QuestState state{std::stoi(row[0]), std::stoi(row[1]), {}};
    for (const Json& helper : Json::ParseOrThrow(row[2]).Items())
        state.helpers.insert(helper.As<int>());
    return state;
}

void KeepState(const Transaction& transaction, int clan, const Quest& quest, const QuestState& state) {
    // Some that seem to be over stay: the clock may be ahead.
    constexpr int64_t kept = 3;
    transaction.database.Run(
        "DELETE FROM clanQuests WHERE clan = ? AND type = ? AND period <= (SELECT period FROM "
        "clanQuests WHERE clan = ? AND type = ? AND period < ? ORDER BY period DESC LIMIT 1 OFFSET ?)",
        {clan, quest.type, clan, quest.type, quest.period, kept});
    transaction.database.Run(
        "INSERT OR REPLACE INTO clanQuests (clan, type, period, progress, target, helpers) VALUES (?, ?, ?, ?, ?, ?)",
        {clan, quest.type, quest.period, state.progress, state.target,
         Json::List(std::vector<Json>(state.helpers.begin(), state.helpers.end())).Text()});
}

void Advance(const Transaction& transaction, int clan, int player, const Quest& quest, int amount) {
    QuestState state = StateIn(transaction, clan, quest);
    if (state.target != 0)
        return;
    if (quest.countsNewcomers)
        state.helpers.insert(player);
    const int goal = GoalOf(transaction, quest, state);
    state.progress = std::min(state.progress + std::min(amount, INT_MAX - state.progress), goal);
    if (state.progress == goal) {
        state.target = goal;
        for (const int member : Roster::PlayersOf(transaction.database, clan))
            ClanRewards::Owe(transaction, member, quest.type, quest.period, quest.chest);
    }
    KeepState(transaction, clan, quest, state);
}

} // namespace

Json ClanQuests::StateOf(const Transaction& transaction, int clan) {
    Json ids = Json::Object(), progresses = Json::Object(), targets = Json::Object(), ends = Json::Object();
    for (const Quest& quest : RunningQuests(transaction)) {
        const QuestState state = StateIn(transaction, clan, quest);
        ids.Set(quest.type, quest.id);
        progresses.Set(quest.type, state.progress);
        targets.Set(quest.type, GoalOf(transaction, quest, state));
        ends.Set(quest.type, quest.end.Iso());
    }
    return Json::Object({{"CurrentQuestIDs", ids},
                         {"QuestProgresses", progresses},
                         {"QuestTargetProgresses", targets},
                         {"QuestEndTimes", ends}});
}

void ClanQuests::AddProgress(const Transaction& transaction, int player,
                             const std::vector<QuestData::QuestProgress>& gained) {
    const int clan = Roster::ClanOf(transaction.database, player);
    for (const QuestData::QuestProgress& each : gained)
        for (const Quest& quest : RunningQuests(transaction))
            if (clan != 0 && each.QuestId == quest.id && each.Amount > 0)
                Advance(transaction, clan, player, quest, each.Amount);
}
