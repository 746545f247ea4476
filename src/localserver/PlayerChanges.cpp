/*
 * Maps a request's method and path to a function that edits a player's record in place from the
 * request's body. The functions share no state and store nothing themselves. Some assign before
 * they check, so a record must be thrown away, not saved, when its change throws.
 */
#include "localserver/PlayerChanges.h"

#include "backend/player/User.h"
#include "engine/describe/Enums.h"
#include "engine/documents/Unicode.h"
#include "localserver/Refusal.h"

#include <algorithm>
#include <climits>

namespace {

constexpr int longestName = 32;

void SaveUserData(User& player, std::string_view body) {
    player.UserData = Json::ParseOrThrow(body);
    if (!player.UserData.IsObject())
        throw Refusal("The user data must be an object");
}

void Rename(User& player, std::string_view body) {
    player.Username = Json::ParseOrThrow(body)["Username"].AsText();
    const std::u32string characters = Texts::ToCodePoints(player.Username);
    const auto isBlank = [](char32_t each) { return Texts::ClassOf(each) == Texts::CharacterClass::Space; };
    const auto isControl = [](char32_t each) { return each < U' '; };
    // `all_of` holds for no characters at all, so an empty name is refused along with a blank one.
    // "A B" passes, while a line break is a control character and doesn't.
    if (std::ranges::all_of(characters, isBlank) || std::ranges::any_of(characters, isControl) ||
        Texts::Length(player.Username) > longestName)
        throw Refusal("A name is one line of 1 to " + std::to_string(longestName) + " characters");
}

void AddProgress(User& player, std::string_view body) {
    const Json race = Json::ParseOrThrow(body)["Kart"];
    // The request's `Id` is compared with the kart's name, and only among the karts that the
    // player has.
    const auto car = std::ranges::find(player.Cars, race["Id"].AsText(), &BackendCar::Name);
    if (car == player.Cars.end())
        throw Refusal("There is no such kart");
    for (const PlayerCarStatType stat : EnumValues<PlayerCarStatType>()) {
        // The enumerator's name is the key both in the request and in the stored stats, so
        // renaming one changes both formats.
        const std::string name = EnumName(stat);
        const int amount = race.Get<int>(name);
        if (amount < 0)
            throw Refusal(name + " can't be negative");
        int& total = car->Stats.CurrentStats[name];
        // Stops at the largest int instead of overflowing: with 5 left to `INT_MAX`, an amount of
        // 20 adds 5.
        total += std::min(amount, INT_MAX - total);
    }
}

// Needs nothing from the body, though it does change the record despite being a GET.
void ResetMessage(User& player, std::string_view) {
    player.AdminMessage.clear();
}

struct Route {
    std::string_view method;
    std::string_view path;
    PlayerChange change;
};

constexpr Route routes[] = {
    {"POST", "/user/save", SaveUserData},
    {"POST", "/user/update", Rename},
    {"POST", "/user/progress", AddProgress},
    {"GET", "/user/resetmessage", ResetMessage},
};

} // namespace

PlayerChange FindPlayerChange(std::string_view method, std::string_view path) {
    // Both must match exactly, so a path with a query or a closing slash finds nothing.
    for (const Route& route : routes)
        if (route.method == method && route.path == path)
            return route.change;
    return nullptr;
}
