#include "backend/client/ScoreQueue.h"

#include "engine/documents/Settings.h"

#include <algorithm>

namespace {

constexpr std::string_view scoreQueueKey = "highscoreCache";

std::vector<Json> WaitingPosts() {
    const Json queue = Json::Parse(Settings::Text(scoreQueueKey, "[]"), scoreQueueKey).value_or(Json());
    if (!queue.IsList())
        return {};
    return queue.Items();
}

void StorePosts(const std::vector<Json>& posts) {
    Json queue = Json::List();
    for (const Json& post : posts)
        queue.Append(post);
    Settings::Set(scoreQueueKey, queue.Text());
    Settings::Save();
}

bool IsAsGood(const Json& post, const Json& other) {
    return post["Leaderboard"] == other["Leaderboard"] && post["Filter"] == other["Filter"] &&
           post.Get<float>("Score") <= other.Get<float>("Score");
}

} // namespace

std::optional<Json> ScoreQueue::First() {
    const std::vector<Json> posts = WaitingPosts();
    return posts.empty() ? std::nullopt : std::optional(posts.front());
}

void ScoreQueue::Add(const Json& post) {
    std::vector<Json> posts = WaitingPosts();
    if (std::ranges::any_of(posts, [&](const Json& waiting) { return IsAsGood(waiting, post); }))
        return;
    posts.push_back(post);
    StorePosts(posts);
}

void ScoreQueue::Remove(const Json& post) {
    std::vector<Json> posts = WaitingPosts();
    const std::string text = post.Text();
    if (std::erase_if(posts, [&](const Json& waiting) { return waiting.Text() == text; }) > 0)
        StorePosts(posts);
}
