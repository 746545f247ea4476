#include "engine/describe/Description.h"
#include "localserver/clans/ClanQuests.h"
#include "localserver/progress/QuestBook.h"
#include "localserver/routes/Routes.h"

namespace {

void AddQuestProgress(Call& call) {
    const auto request = Read<QuestRequest>(call.Body());
    QuestBook::AddProgress(call.data, call.Me(), request.PlayerProgresses);
    ClanQuests::AddProgress(call, call.Me().Id, request.ClanProgresses);
}

/// The reply's record brings whatever has become due.
void RefreshQuests(Call&) {}

void ClaimDailyQuest(Call& call, int slot, const std::string& /*kart*/) {
    QuestBook::ClaimDaily(call, call.Me(), slot);
}

void ClaimPassQuest(Call& call, int slot, const std::string& /*kart*/) {
    QuestBook::ClaimOfPass(call, call.Me(), slot);
}

void ClaimDailyChest(Call& call, const std::string& /*kart*/) {
    QuestBook::ClaimDailyChest(call, call.Me());
}

void ExchangeQuest(Call& call, int slot) {
    QuestBook::Exchange(call, call.Me(), slot);
}

void SkipWait(Call& call, int slot) {
    QuestBook::SkipWait(call, call.Me(), slot);
}

} // namespace

void AddQuestRoutes(RouteTable& routes) {
    routes.Post("/user/quest", AddQuestProgress);
    routes.Get("/user/quest/refresh", RefreshQuests);
    routes.Get("/user/quest/claim/{slot}/{kart}", ClaimDailyQuest);
    routes.Get("/user/quest/claim/zestpass/{slot}/{kart}", ClaimPassQuest);
    routes.Get("/user/quest/claim/main/{kart}", ClaimDailyChest);
    routes.Get("/user/quest/reroll/{slot}", ExchangeQuest);
    routes.Get("/user/quest/skiptimer/{slot}", SkipWait);
}
