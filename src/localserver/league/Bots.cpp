#include "localserver/league/Bots.h"

#include "backend/FindBy.h"
#include "engine/describe/Description.h"
#include "localserver/league/Leagues.h"
#include "localserver/store/ServerWorld.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr int trophySpread = 60;

template<class Choice>
std::string PickUnused(std::vector<std::string> choices, std::span<const Json> others, Choice choiceOf,
                       Random& random) {
    random.Shuffle(choices);
    const auto uses = [&](const std::string& choice) { return std::ranges::count(others, Json(choice), choiceOf); };
    return choices.empty() ? "" : std::ranges::min(choices, {}, uses);
}

int TrophiesNear(ServerWorld& world, int trophies) {
    const int near = std::max(0, trophies + world.random.Int(-trophySpread, trophySpread + 1));
    return &LeagueOf(world.Data(), near) == &LeagueOf(world.Data(), trophies) ? near : trophies;
}

void Strengthen(SharedLeagueBot& driver, const SharedLeagueBot& best, float difficulty) {
    const auto approach = [&](float& own, float theirs) { own = std::lerp(own, theirs, difficulty); };
    approach(driver.speedMultiplier, best.speedMultiplier);
    approach(driver.Difficulty.atStartRank, best.Difficulty.atEndRank);
    approach(driver.Difficulty.atEndRank, best.Difficulty.atEndRank);
}

} // namespace

Json Bots::NewUser(ServerWorld& world, int trophies, float difficulty, std::span<const Json> others,
                   const std::string& forcedKart) {
    const SharedData& data = world.Data();
    const auto nameOf = [](const Json& user) { return user["Username"]; };
    const auto kartOf = [](const Json& user) { return user["UserData"]["KART"]["KART"]; };

    User bot;
    bot.Country = world.newPlayer.Country;
    bot.Region = world.newPlayer.Region;
    bot.SkillRating = TrophiesNear(world, trophies);
    if (const std::vector<std::string>* names = data.BotNames.Regions.Find(bot.Region))
        bot.Username = PickUnused(*names, others, nameOf, world.random);
    const std::string kart =
        forcedKart.empty() ? PickUnused(NamesOf(data.Cars), others, kartOf, world.random) : forcedKart;
    bot.UserData.Set("KART", Json::Object({{"KART", kart}}));

    const std::vector<SharedLeagueBot>& kinds = LeagueOf(data, trophies).Bots;
    // Without "BOT" the master drives it at a middling level.
    if (kinds.empty())
        return bot.GetPublicObject();
    SharedLeagueBot driver = kinds[world.random.Int(0, static_cast<int>(kinds.size()))];
    driver.Kart = kart;
    driver.averageRank = bot.SkillRating;
    if (const std::vector<SharedLeagueBot>& best = LeagueOf(data, data.Rank.EndGameRank).Bots; !best.empty())
        Strengthen(driver, best.front(), difficulty);
    bot.UserData.Set("BOT", Write(driver));
    return bot.GetPublicObject();
}
