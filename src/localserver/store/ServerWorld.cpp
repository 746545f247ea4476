#include "localserver/store/ServerWorld.h"

#include "engine/assets/Content.h"
#include "engine/describe/Description.h"
#include "localserver/economy/SeasonCalendar.h"
#include "localserver/store/Migrations.h"
#include "localserver/store/Transaction.h"

namespace {

constexpr char dataFile[] = "Backend/DefaultShared.json";

} // namespace

ServerWorld::ServerWorld(const std::filesystem::path& dataFolder, uint64_t seed)
    : random(seed), questDice(seed + 1), database(dataFolder / "players.sqlite", migrations),
      newPlayer{Read<User>(Content::ReadJson("Backend/DefaultUser.json"))},
      balance(Read<ServerBalance>(Content::ReadJson("Backend/ServerBalance.json"))),
      calendar(Content::ReadJson(dataFile)) {
    SetData(Content::ReadJson(dataFile));
}

void ServerWorld::Transact(const std::function<void(Transaction&)>& work) {
    Transaction transaction(*this);
    transaction.Commit([&] { work(transaction); });
}

void ServerWorld::SetData(Json document) {
    data = Read<SharedData>(document);
    dataDocument = std::move(document);
    day.reset();
}

SharedZestPassSeason ServerWorld::PassOf(int number) const {
    const std::vector<SharedZestPassSeason>& listed = data.ZestPassData.Passes;
    const auto pass = std::ranges::find(listed, number, &SharedZestPassSeason::Season);
    return pass == listed.end() ? calendar.PassOf(number) : *pass;
}

void ServerWorld::BeginDay(DateTime now) {
    if (day == now.Date())
        return;
    season = SeasonCalendar::At(database, data.Seasons.SeasonInterval, now);
    calendar.Update(dataDocument, data, season, now.Date());
    day = now.Date();
}
