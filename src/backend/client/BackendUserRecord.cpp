#include "backend/client/Backend.h"

#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "core/JsonExtensions.h"
#include "engine/assets/Content.h"
#include "engine/documents/Settings.h"
#include "engine/time/Time.h"

// The backend client's copy of the player's record: loading, storing, and taking over a newer one.

namespace {

constexpr std::string_view userKey = "user";
constexpr std::string_view guidKey = "PLAYER_GUID";

std::shared_ptr<User> current;

void SetTimerDates(User& user, DateTime now) {
    // The first question fixes the date, and the slots may only ask when the player is back from a race.
    for (const BackendChest& chest : user.Chests)
        chest.GetDoneTime();

    user.QuestTimersDate.clear();
    for (const int64_t seconds : user.QuestTimers)
        user.QuestTimersDate.push_back(now.AddSeconds(double(seconds)));

    user.DailyQuestTimersDate.clear();
    if (user.DailyQuestTimers) {
        for (const int64_t seconds : *user.DailyQuestTimers)
            user.DailyQuestTimersDate.push_back(now.AddSeconds(double(seconds) + 1));
        return;
    }
    const float wait = Shared::sharedData().Quests.DailyWaitTimeSeconds;
    user.DailyQuestTimersDate = {now, now.AddSeconds(wait), now.AddSeconds(2 * wait)};
}

/// A record that comes during a save, or after one that has failed, may be older than what is posted, or than what the
/// player has changed since. That of a login doesn't know what the last run could no longer save.
void KeepUnsavedData(const User& old, User& fresh) {
    if (old.HasUserDataChanged && old.UserGuid == fresh.UserGuid && old.UserData != fresh.UserData) {
        fresh.UserData = old.UserData;
        fresh.HasUserDataChanged = true;
    }
}

} // namespace

const std::shared_ptr<User>& Backend::User() {
    if (!current)
        Load();
    return current;
}

bool Backend::HasLoggedIn() {
    return !User()->Token.empty();
}

void Backend::Load() {
    std::optional<::User> stored;
    if (Settings::Has(userKey))
        stored = JsonExtensions::ParseJson<::User>(Settings::Text(userKey));
    current = std::make_shared<::User>(stored ? std::move(*stored) : GetDefaultUser());
    if (!stored)
        SaveLocalUser();
    current->UnlockedCar.clear();
}

User Backend::GetDefaultUser() {
    const Json document = Content::ReadJson("Backend/DefaultUser.json");
    Log::Info("Load default user from resources: " + document.Text());
    auto user = Read<::User>(document);
    user.Id = 0;
    user.Token.clear();
    return user;
}

void Backend::SaveLocalUser() {
    Json record = Write(*User());
    record.Remove("Token");
    Settings::Set(userKey, record.Text());
    Settings::Save();
}

void Backend::SaveUserGuid(const std::string& guid) {
    Settings::Set(guidKey, guid);
    Log::Info("Stored the player's GUID " + Masked(guid));
}

std::string Backend::GetExistingUserGuid() {
    const std::string guid = Settings::Text(guidKey);
    Log::Info(guid.empty() ? "Found no stored player GUID" : "Found a stored player GUID");
    return guid;
}

std::string Backend::UserGuid() const {
    return OverrideUserGuid.empty() ? Settings::Text(guidKey) : OverrideUserGuid;
}

bool Backend::CarriesRecord(const HttpRequest& request) {
    return request.Response().starts_with(R"({"User":)");
}

void Backend::HandleHttpSuccessResponse(const HttpRequest& request) {
    if (!CarriesRecord(request)) {
        Log::Info("Not trying to parse user for response from " + request.Url());
        return;
    }
    const Json* reply = request.ResponseJsonObject();
    if (!reply)
        return;
    const std::shared_ptr<::User> old = User();
    const auto fresh = Read<std::shared_ptr<::User>>((*reply)["User"]);
    if (!fresh) {
        Log::Error(fmt::format("User was null when parsed from backend response!. Response: {}", request.Response()));
        old->Token.clear();
        return;
    }
    // Storing an empty GUID would cut the player off from the account for good.
    if (fresh->UserGuid.empty()) {
        Log::Error("The player record from " + request.Url() + " has no GUID");
        return;
    }

    // Calls run side by side, and a resend is answered as it was at first. Such a record would undo newer ones, but
    // what its call granted is still news. A login sets the count anew, should the server have gone back to a backup.
    const int revision = (*reply)["Revision"].IsNumber() ? reply->Get<int>("Revision") : 0;
    if (revision < recordRevision && !reply->Has("ServerTime") && old->UserGuid == fresh->UserGuid) {
        old->Rewards = fresh->Rewards;
        if (!fresh->UnlockedCar.empty())
            old->UnlockedCar = fresh->UnlockedCar;
        Log::Info("Kept the player record, which is newer than that from " + request.Url());
        return;
    }
    recordRevision = revision;

    SetTimerDates(*fresh, Time::UtcNow());
    if (IsSaving() || hasSaveFailed || reply->Has("ServerTime"))
        KeepUnsavedData(*old, *fresh);
    // The menu clears it when it has presented the kart, and other replies may come first.
    if (fresh->UnlockedCar.empty() && old->UserGuid == fresh->UserGuid)
        fresh->UnlockedCar = old->UnlockedCar;
    current = fresh;
    tookOverRecord = true;
    SaveUserGuid(fresh->UserGuid);
    GetExistingUserGuid();
    SaveLocalUser();
    if (old->UserGuid == fresh->UserGuid && old->SkillRating != fresh->SkillRating)
        OnSkillRatingChanged.Raise(old->SkillRating, fresh->SkillRating);
    OnBackendUpdate.Raise();
    Log::Info("Took over the player record from " + request.Url());
}
