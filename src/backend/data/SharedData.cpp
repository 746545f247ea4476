#include "backend/data/SharedData.h"

#include "engine/describe/Description.h"

void SharedData::Describe(Description<SharedData>& d) {
    d.Field("AdSettings", &SharedData::AdSettings);
    d.Field("BotNames", &SharedData::BotNames);
    d.Field("Settings", &SharedData::Settings);
    d.Field("Weapons", &SharedData::Weapons);
    d.Field("Cars", &SharedData::Cars);
    d.Field("CarSettings", &SharedData::CarSettings);
    d.Field("ChestTypes", &SharedData::ChestTypes);
    d.Field("Rank", &SharedData::Rank);
    d.Field("Quests", &SharedData::Quests);
    d.Field("Leagues", &SharedData::Leagues);
    d.Field("Levels", &SharedData::Levels);
    d.Field("Links", &SharedData::Links);
    d.Field("LoginRewards", &SharedData::LoginRewards);
    d.Field("News", &SharedData::News);
    d.Field("PlayerSkinRarities", &SharedData::PlayerSkinRarities);
    d.Field("PurchasableItems", &SharedData::PurchasableItems);
    d.Field("ShopItems", &SharedData::ShopItems);
    d.Field("LeagueRewards", &SharedData::LeagueRewards);
    d.Field("Currencies", &SharedData::Currencies);
    d.Field("PurchaserSegmentation", &SharedData::PurchaserSegmentation);
    d.Field("Clans", &SharedData::Clans);
    d.Field("Seasons", &SharedData::Seasons);
    d.Field("ZestPassData", &SharedData::ZestPassData);
    d.Field("SpecialEvents", &SharedData::SpecialEvents);
    d.Field("Events", &SharedData::Events);
    d.Field("PartBalance", &SharedData::PartBalance);
    d.Field("Parts", &SharedData::Parts);
    d.Field("PartRequestSettings", &SharedData::PartRequestSettings);
    d.Field("PartySettings", &SharedData::PartySettings);
    d.Field("CarCustomizationDefs", &SharedData::CarCustomizationDefs);
    d.Field("DailyRewards", &SharedData::DailyRewards);
}
