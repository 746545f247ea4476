#include "backend/client/ServerAccounts.h"

#include "backend/client/Authorization.h"
#include "engine/documents/Codes.h"
#include "engine/documents/Json.h"
#include "engine/documents/Settings.h"

#include <algorithm>
#include <optional>

namespace {

constexpr std::string_view currentServerKey = "ACCOUNT_SERVER";
constexpr std::string_view asidePrefix = "ACCOUNT_AT_";
/// Where each server elsewhere answers.
constexpr std::string_view addressPrefix = "ADDRESS_OF_";

/// A server at a new address, while the player is asked about it.
struct Newcomer {
    std::string host, id;
    /// What is stored for it, if it is the one that the player knows, and otherwise.
    std::string known, other;
};
std::optional<Newcomer> unsure;

/// The beginnings of the keys that belong to an account and not to the device. A kart's paint, trail and parts are
/// stored under its id.
constexpr std::string_view accountKeys[] = {
    "tutorial_", "PLAYER_GUID", "user", "KART_", "KartToRestore", "decals", "loginRewardId", "LevelUnlocked",
    "AccountDeleted", "selected-emotes", "highscoreCache", "NewCustomizationItems", "NewPaintjobs", "NewKartParts",
    "NewKarts", "careerCache", "CareerLevelProgress",
    // What waits to be saved there.
    "UnsavedProgress", "UnsavedQuestProgress",
    // Offers, purchases and gifts.
    "purchaser-segment", "sponsorChestAdViews", "last-shown-offer", "current-league-bundle", "previous-league-bundle",
    "previous-bundle-timer", "STARTER_BUNDLE_POPUP_SHOWN", "PREREG_REWARD", "kartOfferLastCar", "DAILY_REWARD_VIEWED",
    // Team and friends.
    "WasInClan", "SeenFriendRequests", "LastPartRequestTime", "popup_discord_shown"};

Json TakeOutAccount() {
    Json account = Json::Object();
    for (const std::string& key : Settings::Keys()) {
        if (std::ranges::none_of(accountKeys, [&](std::string_view start) { return key.starts_with(start); }))
            continue;
        const std::string text = Settings::Text(key);
        const bool isNumber = text != Settings::Text(key, "?");
        account.Set(key, isNumber ? Json(Settings::Int(key)) : Json(text));
        Settings::Remove(key);
    }
    return account;
}

Json BringBack(const std::string& server) {
    const std::string key = std::string(asidePrefix) + server;
    const Json account = Json::Parse(Settings::Text(key, "{}"), key).value_or(Json::Object());
    Settings::Remove(key);
    for (const auto& [name, value] : account.Members())
        value.IsText() ? Settings::Set(name, value.AsText()) : Settings::Set(name, value.As<int>());
    return account;
}

/// What was stored before secrets counted belongs to the first that is typed for that server.
void BringOver(const std::string& unguarded, const std::string& server) {
    const std::string from = std::string(asidePrefix) + unguarded, to = std::string(asidePrefix) + server;
    // Whoever forgets the secret once has an account without it, too, which mustn't replace the real one.
    if (Settings::Has(to))
        return;
    if (Settings::Text(currentServerKey) == unguarded)
        Settings::Set(currentServerKey, server);
    if (!Settings::Has(from))
        return;
    Settings::Set(to, Settings::Text(from));
    Settings::Remove(from);
}

/// Until 0.2.0 the secret counted at home, too, and the account may still be stored with it.
void TakeOffSecret(const std::string& server) {
    const std::string current = Settings::Text(currentServerKey), aside = std::string(asidePrefix) + server;
    if (current == server || Settings::Has(aside))
        return;
    if (current.starts_with(server + ":"))
        return Settings::Set(currentServerKey, server);
    for (const std::string& key : Settings::Keys()) {
        if (!key.starts_with(aside + ":"))
            continue;
        Settings::Set(aside, Settings::Text(key));
        return Settings::Remove(key);
    }
}

bool HasAccountAt(const std::string& server) {
    constexpr std::string_view guidKey = "PLAYER_GUID";
    return Settings::Text(currentServerKey) == server
               ? Settings::Has(guidKey)
               : Settings::Text(std::string(asidePrefix) + server).contains(guidKey);
}

/// Home addresses change, and so may a friend's, but the account doesn't follow by itself.
std::string AtAddress(const std::string& host, const std::string& id, const std::string& server) {
    const std::string key = std::string(addressPrefix) + server;
    const std::string other = server + "@" + host;
    if (!Settings::Has(key) || !HasAccountAt(server))
        Settings::Set(key, host);
    if (Settings::Text(key) == host)
        return server;
    if (!Settings::Has(std::string(addressPrefix) + other))
        unsure = {host, id, server, other};
    return other;
}

} // namespace

bool ServerAccounts::Select(const std::string& host, const std::string& id) {
    // An id is no secret: a server elsewhere must not get at this machine's accounts by claiming one of theirs.
    const bool isHere = host == "localhost" || host.starts_with("127.");
    std::string server = (isHere ? "here:" : "away:") + (id.empty() ? host : id);
    // At home the secret changes nothing, so that a friend's window on this machine doesn't take the account along.
    if (!isHere && !Authorization::givenSalt.empty()) {
        // Nor must one get at a friend's by claiming the friend's id: it doesn't know the friend's secret.
        const std::string unguarded = std::exchange(server, server + ":" + Codes::Sha1(Authorization::givenSalt));
        BringOver(unguarded, server);
    }
    unsure.reset();
    if (isHere)
        TakeOffSecret(server);
    else
        server = AtAddress(host, id, server);
    const std::string earlier = Settings::Text(currentServerKey);
    if (server == earlier)
        return false;

    const Json before = TakeOutAccount();
    Settings::Set(std::string(asidePrefix) + earlier, before.Text());
    // What was stored before any server had answered belongs to the first on this machine.
    const bool isKnown = Settings::Has(std::string(asidePrefix) + server);
    const Json after = BringBack(isKnown || !isHere ? server : "");
    Settings::Set(currentServerKey, server);
    Settings::Save();
    return after != before;
}

bool ServerAccounts::IsUnsure() {
    return unsure.has_value();
}

bool ServerAccounts::TellWhetherSame(bool isSame) {
    const Newcomer server = unsure.value();
    Settings::Set(std::string(addressPrefix) + (isSame ? server.known : server.other), server.host);
    return Select(server.host, server.id);
}

std::string ServerAccounts::CurrentId() {
    const std::string server = Settings::Text(currentServerKey);
    const size_t start = server.find(':') + 1;
    // Behind it may stand the secret's digest and the address.
    return server.substr(start, server.find_first_of(":@", start) - start);
}
