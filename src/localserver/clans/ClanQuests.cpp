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
    std::string id;
    std::string chest;
    int targetOfEach = 0;
};

/// Days are those of UTC, and weeks begin on Monday, as the calendar's first day was one.
std::vector<Quest> RunningQuests(const Transaction& transaction) {
    const SharedClans& rules = transaction.data.Clans;
    const int day = int(transaction.now.ticks / TimeSpan::ticksPerDay);
    std::vector<Quest> quests;
    const auto add = [&](const char* type, int days, const std::vector<SharedClanQuest>& pool,
                         const std::string& chest) {
        const int period = day / days;
        if (!pool.empty())
            quests.push_back({type, period, DateTime{int64_t{period + 1} * days * TimeSpan::ticksPerDay},
                              pool[period % pool.size()].Id, chest, pool[period % pool.size()].TargetProgress});
    };
    add(ClanRewards::daily, 1, rules.DailyQuests, rules.DailyReward);
    add(ClanRewards::weekly, daysPerWeek, rules.WeeklyQuests, rules.WeeklyReward);
    return quests;
}

struct QuestState {
    int progress = 0;
    /// 0 until it is reached.
    int target = 0;
};

QuestState StateIn(const Transaction& transaction, int clan, const Quest& quest) {
    const Database::Row row =
        transaction.database.Run("SELECT progress, target FROM clanQuests WHERE clan = ? AND type = ? AND period = ?",
                                 {clan, quest.type, quest.period});
    return row.empty() ? QuestState() : QuestState{std::stoi(row[0]), std::stoi(row[1])};
}

void KeepState(const Transaction& transaction, int clan, const Quest& quest, QuestState state) {
    // Some that seem to be over stay: the clock may be ahead.
    constexpr int64_t kept = 3;
    transaction.database.Run(
        "DELETE FROM clanQuests WHERE clan = ? AND type = ? AND period <= (SELECT period FROM "
        "clanQuests WHERE clan = ? AND type = ? AND period < ? ORDER BY period DESC LIMIT 1 OFFSET ?)",
        {clan, quest.type, clan, quest.type, quest.period, kept});
    transaction.database.Run(
        "INSERT OR REPLACE INTO clanQuests (clan, type, period, progress, target) VALUES (?, ?, ?, ?, ?)",
        {clan, quest.type, quest.period, state.progress, state.target});
}

void Advance(const Transaction& transaction, int clan, const Quest& quest, int amount) {
    QuestState state = StateIn(transaction, clan, quest);
    if (state.target != 0)
        return;
    const std::set<int> players = Roster::PlayersOf(transaction.database, clan);
    const int target = quest.targetOfEach * int(players.size());
    state.progress = std::min(state.progress + std::min(amount, INT_MAX - state.progress), target);
    if (state.progress == target) {
        state.target = target;
        for (const int player : players)
            ClanRewards::Owe(transaction, player, quest.type, quest.period, quest.chest);
    }
    KeepState(transaction, clan, quest, state);
}

} // namespace

Json ClanQuests::StateOf(const Transaction& transaction, int clan, int memberCount) {
    Json ids = Json::Object(), progresses = Json::Object(), targets = Json::Object(), ends = Json::Object();
    for (const Quest& quest : RunningQuests(transaction)) {
        const QuestState state = StateIn(transaction, clan, quest);
        ids.Set(quest.type, quest.id);
        progresses.Set(quest.type, state.progress);
        targets.Set(quest.type, state.target != 0 ? state.target : quest.targetOfEach * memberCount);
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
                Advance(transaction, clan, quest, each.Amount);
}

void ClanQuests::Update(const Transaction& transaction, int clan) {
    for (const Quest& quest : RunningQuests(transaction))
        if (StateIn(transaction, clan, quest).progress > 0)
            Advance(transaction, clan, quest, 0);
}
