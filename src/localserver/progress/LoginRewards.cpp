#include "localserver/progress/LoginRewards.h"

#include "backend/FindBy.h"
#include "localserver/economy/Loot.h"
#include "localserver/store/Transaction.h"

namespace {

constexpr char welcomeBack[] = "welcomeBack", loginSource[] = "login";
constexpr TimeSpan longAbsence{7 * TimeSpan::ticksPerDay};

/// Any other reward has a chest of its own name.
std::vector<std::string> TakeChests(HiddenRecord& hidden, const std::string& id) {
    if (id == LoginRewards::seasonPass)
        return std::exchange(hidden.passChestsOwed, {});
    if (id == LoginRewards::party)
        return std::exchange(hidden.partyChestsOwed, {});
    return {id};
}

} // namespace

void LoginRewards::Add(Account& player, const std::string& id) {
    std::vector<std::string>& waiting = player.hidden.loginRewards;
    if (std::ranges::count(waiting, id) == 0)
        waiting.push_back(id);
}

std::string LoginRewards::Grant(Transaction& transaction, Account& player) {
    if (player.LastLogin != DateTime() && transaction.now - player.LastLogin >= longAbsence)
        Add(player, welcomeBack);
    std::vector<std::string>& waiting = player.hidden.loginRewards;
    if (waiting.empty())
        return {};
    const std::string id = waiting.front();
    waiting.erase(waiting.begin());
    // What the game data has dropped since must not keep the player out.
    for (const std::string& chest : TakeChests(player.hidden, id)) {
        const bool isKnown = FindBy(transaction.data.ChestTypes, &SharedChestType::Name, chest) != nullptr;
        Loot::Grant(transaction, player, isKnown ? chest : transaction.data.Settings.FallbackChest, loginSource);
    }
    // The announcement has no cards.
    player.Rewards.clear();
    return id;
}
