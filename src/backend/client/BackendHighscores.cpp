#include "backend/client/Backend.h"

#include "backend/client/ScoreQueue.h"
#include "engine/documents/Codes.h"

// The leaderboards' calls, and the cache that their pages are read through.

namespace {

constexpr int secondsInResponseCache = 30;
constexpr char scorePostPath[] = "/highscore/post";

/// The fault lies in the score itself. Kept, it would hold up for ever all that wait behind it.
bool IsScoreRefused(const HttpRequest& request) {
    constexpr int badRequest = 400, tooLarge = 413;
    return request.ResponseCode == badRequest || request.ResponseCode == tooLarge;
}

std::string PageQuery(const std::string& country, int start, int count) {
    return fmt::format("start={}&count={}&country={}", start, count, country);
}

std::string BoardQuery(const std::string& leaderboard, const std::string& filter) {
    return fmt::format("leaderboard={}&filter={}&", leaderboard, filter);
}

} // namespace

void Backend::CachedRequest(std::string path, HttpCallback callback, std::optional<std::string> body, Headers headers) {
    auto& entry = ResponseCache[path];
    entry.CacheTimeSeconds = secondsInResponseCache;
    if (entry.HasValue() && !entry.ShouldUpdate()) {
        Log::Info("Cached request from cache: " + path);
        const std::shared_ptr<HttpRequest> kept = *entry.Item();
        return callback(*kept);
    }
    const auto complete = [self = Ref<Backend>(this), path, callback = std::move(callback)](HttpRequest& request) {
        if (self && request.IsSuccess())
            self->ResponseCache[path].SetItem(request.shared_from_this());
        callback(request);
    };
    Request(std::move(path), complete, std::move(body), std::move(headers));
}

void Backend::PostHighscore(const std::string& leaderboard, const std::string& filter, float score,
                            const std::string& metadata, HttpCallback callback) {
    const Json post = Json::Object({{"Leaderboard", leaderboard},
                                    {"Filter", filter},
                                    {"Score", score},
                                    {"Metadata", Codes::ToBase64(ToBytes(metadata))}});
    const auto complete = [post, hasServer = HasServer(), callback = std::move(callback)](HttpRequest& request) {
        if (request.IsSuccess() || IsScoreRefused(request)) {
            ScoreQueue::Remove(post);
        } else {
            if (hasServer)
                Log::Error("Could not post highscore, save to disk");
            ScoreQueue::Add(post);
        }
        if (callback)
            callback(request);
    };
    RequestWithJson(scorePostPath, complete, post);
}

void Backend::PostCachedScores() {
    const std::optional<Json> post = ScoreQueue::First();
    if (!post || std::exchange(isPostingCachedScore, true))
        return;
    const auto complete = [self = Ref<Backend>(this), post = *post](HttpRequest& request) {
        if (self)
            self->OnCachedScorePosted(post, request);
    };
    RequestWithJson(scorePostPath, complete, *post);
}

void Backend::OnCachedScorePosted(const Json& post, const HttpRequest& request) {
    isPostingCachedScore = request.IsResendPending;
    if (request.IsSuccess())
        Log::Info("Successfully posted highscore from cache!");
    else if (!IsScoreRefused(request) || request.IsResendPending)
        return Log::Error("Could not post highscore from disk cache, try again later");
    ScoreQueue::Remove(post);
    PostCachedScores();
}

void Backend::ListHighscores(const std::string& leaderboard, const std::string& filter, const std::string& country,
                             int start, int count, HttpCallback callback) {
    CachedRequest("/highscore/list?" + BoardQuery(leaderboard, filter) + PageQuery(country, start, count),
                  std::move(callback));
}

void Backend::ListHighscoresAtMe(const std::string& leaderboard, const std::string& filter, const std::string& country,
                                 int start, int count, HttpCallback callback) {
    CachedRequest("/highscore/list/me?" + BoardQuery(leaderboard, filter) + PageQuery(country, start, count),
                  std::move(callback));
}

void Backend::ListRanks(const std::string& country, int start, int count, HttpCallback callback) {
    CachedRequest("/highscore/rank/list?" + PageQuery(country, start, count), std::move(callback));
}

void Backend::ListRanksAtMe(const std::string& country, int start, int count, HttpCallback callback) {
    CachedRequest("/highscore/rank/list/me?" + PageQuery(country, start, count), std::move(callback));
}

void Backend::GetHighscoreMetadata(int scoreId, HttpCallback callback) {
    CachedRequest("/highscore/metadata/" + std::to_string(scoreId), std::move(callback));
}
