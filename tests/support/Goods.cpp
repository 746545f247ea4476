#include "support/Goods.h"

#include "backend/FindBy.h"
#include "backend/data/SharedData.h"
#include "engine/assets/Content.h"
#include "engine/describe/Description.h"
#include "localserver/clans/ClanSettings.h"
#include "localserver/clans/Roster.h"
#include "localserver/economy/ChestSlots.h"
#include "localserver/store/Account.h"
#include "localserver/store/Transaction.h"

int GiveChest(Account& player, const std::string& name, ChestState state, int secondsLeft) {
    BackendChest& chest = ChestSlots::Add(player, name);
    chest.State = state;
    chest.SecondsLeft = secondsLeft;
    return chest.Id;
}

void GivePart(User& player, const std::string& name, int copies, int spent) {
    std::erase_if(player.Parts, [&](const BackendPart& part) { return part.Name == name; });
    player.Parts.push_back({name, copies, spent});
}

void GiveKart(User& player, const std::string& kartId) {
    // Not from `Shared`, which belongs to the game's thread.
    static const auto karts = Read<std::vector<SharedCar>>(Content::ReadJson("Backend/DefaultShared.json")["Cars"]);
    for (BackendCar& kart : player.Cars) {
        if (kart.Name != kartId)
            continue;
        kart.IsUnlocked = true;
        kart.BlueprintCount = FindBy(karts, &SharedCar::Name, kartId)->BlueprintCount;
    }
}

void GiveAllKarts(User& player) {
    for (const std::string& kartId : NamesOf(player.Cars))
        GiveKart(player, kartId);
}

int FoundTeam(Transaction& transaction, int founder, int minRank) {
    Account& player = transaction.Player(founder);
    player.Balance("diamonds") = 500;
    ClanSettings::Found(transaction, player,
                        Json::Object({{"Name", "Comets"},
                                      {"Location", "EUR"},
                                      {"Emblem", Json::List(std::vector<Json>{1, 2, 3})},
                                      {"Description", "Fast"},
                                      {"MinRank", minRank},
                                      {"Type", 0}}));
    return Roster::ClanOf(transaction.database, founder);
}
