#include "localserver/economy/ChestSlots.h"

#include "backend/FindBy.h"
#include "localserver/economy/Loot.h"
#include "localserver/economy/Wallet.h"
#include "localserver/league/LeagueEvents.h"
#include "localserver/store/Transaction.h"

namespace {

/// The client shows the chests of this source in its slots.
constexpr char slotSource[] = "matchmaking";
constexpr std::string_view starBalance = "chestTokens";

BackendChest& ChestInSlot(Account& player, int chestId) {
    const auto chest = std::ranges::find(player.Chests, chestId, &BackendChest::Id);
    Require(chest != player.Chests.end(), "There is no such chest", Refusal::Status::NotFound);
    return *chest;
}

/// The chest in that state whose time is still running, or null.
BackendChest* Waiting(Account& player, ChestState state) {
    const auto chest = std::ranges::find_if(
        player.Chests, [&](const BackendChest& each) { return each.State == state && each.SecondsLeft > 0; });
    return chest == player.Chests.end() ? nullptr : &*chest;
}

int WaitOf(const Transaction& transaction, const BackendChest& chest) {
    const SharedChestType* type = FindBy(transaction.data.ChestTypes, &SharedChestType::Name, chest.Name);
    const int usual = type ? type->WaitSeconds : 0;
    return LeagueEvents::At(transaction.now) == LeagueEvents::fastChests ? usual / 2 : usual;
}

/// A chest that the game data has dropped since must not block its slot for good.
void TakeOut(Transaction& transaction, Account& player, const BackendChest& chest) {
    const bool isKnown = FindBy(transaction.data.ChestTypes, &SharedChestType::Name, chest.Name) != nullptr;
    Loot::Grant(transaction, player, isKnown ? chest.Name : transaction.data.Settings.FallbackChest, chest.Source);
    std::erase_if(player.Chests, [id = chest.Id](const BackendChest& each) { return each.Id == id; });
}

} // namespace

BackendChest& ChestSlots::Add(Account& player, const std::string& chestName) {
    BackendChest& chest = player.Chests.emplace_back();
    chest.Id = ++player.hidden.lastChestId;
    chest.Name = chestName;
    chest.Source = slotSource;
    return chest;
}

bool ChestSlots::AddStars(Transaction& transaction, Account& player, int place) {
    const SharedSettings& settings = transaction.data.Settings;
    const std::vector<int>& byPlace = settings.Matchmaking.TokenAmounts;
    const std::vector<std::string>& names = settings.Matchmaking.ChestNames;
    if (std::ssize(player.Chests) >= count || byPlace.empty() || names.empty())
        return false;
    int& stars = player.Balance(starBalance);
    stars += byPlace[std::min<size_t>(place, byPlace.size() - 1)];
    if (stars < settings.TokensPerChest)
        return false;
    stars -= settings.TokensPerChest;
    Add(player, names[transaction.random.Int(0, int(names.size()))]);
    return true;
}

void ChestSlots::Start(const Transaction& transaction, Account& player, int chestId) {
    BackendChest& chest = ChestInSlot(player, chestId);
    if (chest.State == ChestState::OPENING)
        return;
    const int wait = WaitOf(transaction, chest);
    Require(wait == 0 || !Waiting(player, ChestState::OPENING), "Another chest is unlocking",
            Refusal::Status::Conflict);
    chest.State = ChestState::OPENING;
    chest.SecondsLeft = wait;
}

void ChestSlots::Queue(const Transaction& transaction, Account& player, int chestId) {
    BackendChest& chest = ChestInSlot(player, chestId);
    if (chest.State != ChestState::CLOSED)
        return;
    Require(player.ZestPassActive, "Only the season pass lets a chest queue");
    Require(!Waiting(player, ChestState::QUEUED), "Another chest is queued", Refusal::Status::Conflict);
    const BackendChest* ahead = Waiting(player, ChestState::OPENING);
    chest.SecondsLeft = (ahead ? ahead->SecondsLeft : 0) + WaitOf(transaction, chest);
    chest.State = ChestState::QUEUED;
}

void ChestSlots::Open(Transaction& transaction, Account& player, int chestId) {
    const BackendChest& chest = ChestInSlot(player, chestId);
    Require(chest.CanOpen, "The chest is still locked");
    TakeOut(transaction, player, chest);
}

void ChestSlots::OpenEarly(Transaction& transaction, Account& player, int chestId) {
    const BackendChest& chest = ChestInSlot(player, chestId);
    Require(chest.State == ChestState::OPENING, "The chest isn't unlocking");
    if (!chest.CanOpen)
        Wallet::Charge(player, Currency::gems,
                       transaction.data.Settings.EarlyChestPurchase.GetPrice(chest.SecondsLeft));
    TakeOut(transaction, player, chest);
}

void ChestSlots::Halve(Transaction& transaction, Account& player, int chestId) {
    constexpr int leastTimeHalved = 1800;
    BackendChest& chest = ChestInSlot(player, chestId);
    Require(chest.State == ChestState::OPENING, "The chest isn't unlocking");
    if (chest.SecondsLeft < leastTimeHalved)
        TakeOut(transaction, player, chest);
    else
        chest.SecondsLeft /= 2;
}

void ChestSlots::Update(const Transaction& transaction, Account& player, int seconds) {
    for (BackendChest& chest : player.Chests)
        chest.SecondsLeft = std::max(chest.SecondsLeft - seconds, 0);
    const bool isOneUnlocking = Waiting(player, ChestState::OPENING) != nullptr;
    for (int slot = 0; BackendChest & chest : player.Chests) {
        if (chest.State == ChestState::QUEUED && !isOneUnlocking) {
            chest.State = ChestState::OPENING;
            // The one ahead of it may have been opened early.
            chest.SecondsLeft = std::min(chest.SecondsLeft, WaitOf(transaction, chest));
        }
        chest.CanOpen = chest.State == ChestState::OPENING && chest.SecondsLeft == 0;
        chest.Placement = slot++;
    }
}
