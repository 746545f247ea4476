#include "engine/base/Strings.h"
#include "engine/describe/Description.h"
#include "engine/documents/Codes.h"
#include "localserver/economy/SeasonCalendar.h"
#include "localserver/friends/Friends.h"
#include "localserver/routes/Routes.h"
#include "race/ghosts/GhostData.h"

#include <algorithm>

namespace {

constexpr float shortestTime = 1, longestTime = 3600;
constexpr int largestPage = 100;

/// Where a page begins: at the query's "start", or so that the caller, if listed, stands in its middle.
enum class PageAt { Start, Caller };

int NumberInQuery(const Call& call, std::string_view name) {
    const std::optional<int> number = ParseNumber<int>(call.Query(name));
    Require(number && *number >= 0, std::string(name) + " must be a number from 0 up");
    return *number;
}

ListRequest Wanted(Call& call, PageAt at) {
    return {.viewer = call.Me().Id,
            .country = call.Query("country"),
            .start = NumberInQuery(call, "start"),
            .count = std::min(NumberInQuery(call, "count"), largestPage),
            .isAroundViewer = at == PageAt::Caller};
}

template<class Entry>
Json Reply(const ListPage<Entry>& page, auto write) {
    Json scores = Json::List();
    for (const Entry& entry : page.entries)
        scores.Append(write(entry));
    return Json::Object({{"start", page.start}, {"count", int(page.entries.size())}, {"scores", scores}});
}

/// A drive is sampled so many times a second; what it was driven in, and where, is told once.
size_t LargestGhost(float seconds) {
    constexpr double samplesPerSecond = 17, lengthInBase64 = 4 / 3.0;
    constexpr size_t largestHead = 16 * 1024;
    return largestHead + size_t(seconds * samplesPerSecond * SerializableGhostDataSample::storedSize * lengthInBase64);
}

void PostScore(Call& call) {
    const Json post = call.Body();
    const StoredScore score{.player = call.Me().Id,
                            .track = post["Leaderboard"].AsText(),
                            .kart = post["Filter"].AsText(),
                            .seconds = post["Score"].As<float>(),
                            .created = call.now};
    const std::string ghost = post["Metadata"].AsText();
    Require(std::ranges::count(call.data.Levels, score.track, &SharedLevel::LevelName) > 0, "There is no such track");
    Require(std::ranges::count(call.Me().Cars, score.kart, &BackendCar::Name) > 0, "There is no such kart");
    Require(score.seconds > shortestTime && score.seconds <= longestTime, "No race takes that time");
    const std::optional<Bytes> ghostText = Codes::FromBase64(ghost);
    Require(ghostText.has_value(), "The ghost must be in Base64");
    Require(ghostText->size() <= LargestGhost(score.seconds), "The ghost is longer than the drive");
    Require(call.world.scores.HasTime(score.player, score.track, score.kart) ||
                call.world.newGhosts.Admit(call.request.peerAddress, call.now),
            "Too many new times come from there", Refusal::Status::Conflict);
    call.world.scores.Offer(score, ghost);
    call.world.scores.UpdateRecord(call.Me());
}

template<PageAt at>
Json ListScores(Call& call) {
    const ListPage<StoredScore> board =
        call.world.scores.Board(call.Query("leaderboard"), call.Query("filter"), Wanted(call, at));
    return Reply(board, [&](const StoredScore& score) {
        return Json::Object({{"Id", score.id},
                             {"Name", score.track},
                             {"Score", score.seconds},
                             {"Created", Write(score.created)},
                             {"Filter", score.kart},
                             {"User", Friends::Card(call, score.player)}});
    });
}

template<PageAt at>
Json ListRanks(Call& call) {
    const ListPage<int> ranking = call.world.scores.Ranking(SeasonCalendar::Current(call).number,
                                                            call.data.Rank.SeasonResetRank, Wanted(call, at));
    return Reply(ranking, [&](int player) { return Friends::Card(call, player); });
}

std::string GhostOfScore(Call& call, int scoreId) {
    const std::optional<std::string> ghost = call.world.scores.Ghost(scoreId);
    Require(ghost.has_value(), "There is no such score", Refusal::Status::NotFound);
    const Bytes text = Codes::FromBase64(*ghost).value();
    return {text.begin(), text.end()};
}

} // namespace

void AddHighscoreRoutes(RouteTable& routes) {
    routes.Post("/highscore/post", PostScore);
    routes.Get("/highscore/list", ListScores<PageAt::Start>).ReadOnly();
    routes.Get("/highscore/list/me", ListScores<PageAt::Caller>).ReadOnly();
    routes.Get("/highscore/rank/list", ListRanks<PageAt::Start>).ReadOnly();
    routes.Get("/highscore/rank/list/me", ListRanks<PageAt::Caller>).ReadOnly();
    routes.Get("/highscore/metadata/{score}", GhostOfScore).ReadOnly();
}
