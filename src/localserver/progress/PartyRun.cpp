#include "localserver/progress/PartyRun.h"

#include "backend/FindBy.h"
#include "localserver/economy/Loot.h"
#include "localserver/economy/Wallet.h"
#include "localserver/league/RaceRewards.h"
#include "localserver/progress/LoginRewards.h"
#include "localserver/progress/QuestBook.h"
#include "localserver/store/Transaction.h"

namespace {

const Party* RunningParty(const Transaction& transaction) {
    for (const Party& party : transaction.data.PartySettings.Parties)
        if (party.StartDate < transaction.now && transaction.now < party.EndDate)
            return &party;
    return nullptr;
}

const Party& RequireParty(const Transaction& transaction) {
    const Party* party = RunningParty(transaction);
    Require(party != nullptr, "No party is running");
    return *party;
}

void BeginChallenge(const Transaction& transaction, Account& player, const Party& party) {
    std::vector<QuestData::QuestSlot>& quests = QuestBook::ListOf(player, QuestBook::Kind::Party);
    quests.clear();
    const int challenge = player.PartyProgress->CurrentChallenge;
    if (challenge >= std::ssize(party.Challenges))
        return;
    const std::string& id = party.Challenges[challenge].Quest;
    if (const SharedQuestDef* quest = FindBy(transaction.data.Quests.PartyQuestDefs, &SharedQuestDef::QuestId, id))
        quests.push_back({.QuestId = id, .TargetProgress = quest->TargetProgress});
}

/// A challenge that was met and not claimed is paid at the next login.
void OweMetChallenge(const Transaction& transaction, Account& player) {
    std::vector<QuestData::QuestSlot>& quests = QuestBook::ListOf(player, QuestBook::Kind::Party);
    const Party* party = transaction.world.PartyKind(player.PartyProgress->PartyId);
    const size_t challenge = player.PartyProgress->CurrentChallenge;
    if (quests.empty() || quests[0].Progress < quests[0].TargetProgress || !party ||
        challenge >= party->Challenges.size())
        return;
    player.hidden.partyChestsOwed.push_back(party->Challenges[challenge].Reward);
    LoginRewards::Add(player, LoginRewards::party);
    ++player.PartyProgress->CurrentChallenge;
    quests.clear();
}

void EndParty(const Transaction& transaction, Account& player) {
    OweMetChallenge(transaction, player);
    std::vector<QuestData::QuestSlot>& quests = QuestBook::ListOf(player, QuestBook::Kind::Party);
    player.hidden.left.party = {*player.PartyProgress, std::exchange(quests, {})};
    player.PartyProgress.reset();
}

} // namespace

void PartyRun::Update(const Transaction& transaction, Account& player) {
    const Party* party = RunningParty(transaction);
    const std::optional<LeftParty> earlier = player.hidden.left.party;
    if (player.PartyProgress && (!party || player.PartyProgress->PartyId != party->Id))
        EndParty(transaction, player);
    if (!party || player.PartyProgress)
        return;
    const bool isKnown = earlier && earlier->progress.PartyId == party->Id;
    player.PartyProgress =
        isKnown ? earlier->progress : PartyProgress{party->Id, 0, party->MatchmakingSettings.MaxLives.value_or(0)};
    if (isKnown && !earlier->quests.empty())
        QuestBook::ListOf(player, QuestBook::Kind::Party) = earlier->quests;
    else
        BeginChallenge(transaction, player, *party);
}

void PartyRun::ClaimChest(Transaction& transaction, Account& player) {
    const Party& party = RequireParty(transaction);
    const std::vector<QuestData::QuestSlot>& quests = QuestBook::ListOf(player, QuestBook::Kind::Party);
    Require(!quests.empty(), "All challenges have been met", Refusal::Status::Conflict);
    Require(quests[0].Progress >= quests[0].TargetProgress, "The challenge hasn't been met");
    const std::string chest = party.Challenges.at(player.PartyProgress->CurrentChallenge++).Reward;
    BeginChallenge(transaction, player, party);
    Loot::Grant(transaction, player, chest, "party");
}

void PartyRun::BuyLives(const Transaction& transaction, Account& player, const std::string& currency) {
    const PartyMatchmakingSettings& rules = RequireParty(transaction).MatchmakingSettings;
    const std::optional<int> price = currency == Currency::coins  ? rules.LivesResetCoins
                                     : currency == Currency::gems ? rules.LivesResetGems
                                                                  : std::nullopt;
    Require(price.has_value(), "Lives are not for sale for this");
    Require(player.PartyProgress->LivesLeft < rules.MaxLives.value_or(0), "No life has been lost");
    Wallet::Charge(player, currency, *price);
    player.PartyProgress->LivesLeft = *rules.MaxLives;
}

bool PartyRun::HasLives(const Account& player, const Party& party) {
    const std::optional<PartyProgress>& progress = player.PartyProgress;
    return !party.MatchmakingSettings.MaxLives || !progress || progress->PartyId != party.Id || progress->LivesLeft > 0;
}

void PartyRun::SettleRace(const Transaction& transaction, Account& player, const std::string& partyId,
                          const RaceOutcome& outcome) {
    const Party* party = RunningParty(transaction);
    if (!party || party->Id != partyId || !party->MatchmakingSettings.MaxLives)
        return;
    const PartyMatchmakingSettings& rules = party->MatchmakingSettings;
    const bool hasWon = outcome.hasFinished && outcome.place < rules.LowestWinPlacement.value_or(outcome.racerCount);
    int& lives = player.PartyProgress->LivesLeft;
    if (!hasWon)
        lives = std::max(lives - 1, 0);
    else if (rules.GainLivesOnWin)
        lives = std::min(lives + 1, *rules.MaxLives);
}
