#pragma once

#include "backend/data/SharedCars.h"
#include "backend/data/SharedEconomy.h"
#include "backend/data/SharedProgression.h"
#include "backend/data/SharedSettings.h"
#include "backend/data/SharedSocial.h"
#include "backend/data/SharedWeapons.h"

/// The game-data document that the backend serves: the same for every player. `Shared` holds the current one.
struct SharedData {
    SharedAdSettings AdSettings;
    SharedBotNames BotNames;
    SharedSettings Settings;
    BackendWeaponManager Weapons;
    std::vector<SharedCar> Cars;
    SharedCarSettings CarSettings;
    std::vector<SharedChestType> ChestTypes;
    SharedRank Rank;
    SharedQuests Quests;
    std::vector<SharedLeague> Leagues;
    std::vector<SharedLevel> Levels;
    OrderedMap<std::string, std::string> Links;
    std::vector<SharedLoginReward> LoginRewards;
    std::optional<SharedNews> News;
    std::vector<SharedPlayerSkinRarity> PlayerSkinRarities;
    std::vector<SharedPurchasableItem> PurchasableItems;
    std::vector<SharedShopItem> ShopItems;
    std::vector<SharedLeagueReward> LeagueRewards;
    std::vector<SharedCurrency> Currencies;
    SharedPurchaserSegmentation PurchaserSegmentation;
    SharedClans Clans;
    ::Seasons Seasons;
    SharedZestPassData ZestPassData;
    SharedSpecialEvents SpecialEvents;
    SharedEvents Events;
    /// Numbers that take the place of those in the parts' definitions, by their `SharedValue`.
    Json PartBalance = Json::Object();
    std::vector<SharedCarPart> Parts;
    ::PartRequestSettings PartRequestSettings;
    ::PartySettings PartySettings;
    SharedCustomizationDef CarCustomizationDefs;
    SharedDailyRewards DailyRewards;

    /// The chest behind "KARTOFFER" and the digit of a purchaser segment, for that kart. Null if there is none.
    const SharedChestType* GetKartOfferChest(std::string_view text, std::string_view kartId) const;

    static void Describe(Description<SharedData>& d);
};
