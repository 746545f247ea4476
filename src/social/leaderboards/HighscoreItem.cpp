#include "social/leaderboards/HighscoreItem.h"

#include "backend/client/Backend.h"
#include "backend/player/User.h"
#include "engine/describe/Description.h"

std::shared_ptr<HighscoreItem> HighscoreItem::FromJson(const Json& entry) {
    const auto item = std::make_shared<HighscoreItem>();
    item->Id = entry.Get<int>("Id");
    item->Leaderboard = entry.Get<std::string>("Name");
    item->Score = entry.Get<float>("Score");
    item->Created = DateTime::Parse(entry.Get<std::string>("Created")).value_or(DateTime());
    item->Filter = entry.Get<std::string>("Filter");
    item->Metadata = entry.Get<std::string>("Metadata");
    item->HighscoreType = LeaderboardType::TIME_TRIAL;
    if (entry["User"].IsObject())
        item->User = std::make_shared<::User>(Read<::User>(entry["User"]));
    return item;
}

std::shared_ptr<HighscoreItem> HighscoreItem::OwnBest(const std::string& trackID, bool amongFriends) {
    const auto item = std::make_shared<HighscoreItem>();
    const BackendHighscore* best = ::User::Me()->GetHighscore(trackID);
    item->User = ::User::Me();
    item->Leaderboard = trackID;
    item->Id = best ? best->Id : 0;
    item->Score = best ? best->Score : none;
    const int place = !best ? 0 : amongFriends ? best->FriendsPosition : best->GlobalPosition;
    item->Position = place > 0 ? place : none;
    return item;
}

const Json* HighscoreItem::MetadataJson() const {
    if (!MetadataCache && HasMetadata())
        if (auto parsed = Json::Parse(Metadata, "a ghost"); parsed && parsed->IsObject())
            MetadataCache = std::move(*parsed);
    return MetadataCache ? &*MetadataCache : nullptr;
}

void HighscoreItem::GetMetadata(std::function<void(bool)> callback) {
    if (HasMetadata())
        return callback(true);
    const auto complete = [weak = weak_from_this(), callback = std::move(callback)](HttpRequest& request) {
        if (request.IsResendPending)
            return;
        const std::shared_ptr<HighscoreItem> self = weak.lock();
        if (request.IsError())
            Log::Error("Request error while fetching metadata!");
        else if (self)
            self->Metadata = request.Response();
        callback(self && request.IsSuccess());
    };
    Backend::Instance()->GetHighscoreMetadata(Id, complete);
}
