/*
 * Ties the sections of the game-data document to the fields of `SharedData` and finds the chest
 * behind a kart offer. The chest's name is put together from an amount, chosen by the last digit
 * of the text, and a word chosen by the kart; `ChestTypes` is then searched for it.
 */
#include "backend/data/SharedData.h"

#include "backend/FindBy.h"
#include "engine/describe/Description.h"

namespace {

// The words can't be derived from the ids: KART_DIRT gives "buggy" while KART_BUGGY gives
// "offroader". A kart that isn't listed gets "kart". The views point at literals, so they stay
// valid after the return.
std::string_view OfferWordOf(std::string_view kartId) {
    static const OrderedMap<std::string_view, std::string_view> words = {
        {"KART_HOTROD", "hotrod"}, {"KART_ROCKET", "rocket"},   {"KART_DIRT", "buggy"},   {"KART_BUGGY", "offroader"},
        {"KART_QUAD", "muscle"},   {"KART_FORMULA", "formula"}, {"KART_SPORT", "drifter"}};
    const std::string_view* word = words.Find(kartId);
    return word ? *word : "kart";
}

} // namespace

const SharedChestType* SharedData::GetKartOfferChest(std::string_view text, std::string_view kartId) const {
    // Ten entries, one for each digit that the check below lets through.
    constexpr int amountsBySegment[] = {5, 10, 20, 30, 50, 80, 5, 5, 5, 5};
    // The prefix is tested first, so `back()` never meets an empty text. The bare prefix ends in a
    // letter and gives null.
    if (!text.starts_with("KARTOFFER") || text.back() < '0' || text.back() > '9')
        return nullptr;
    // "KARTOFFER3" with KART_DIRT looks for "kartpartoffer30_buggy"; the result is null if no
    // chest has that name.
    return FindBy(ChestTypes, &SharedChestType::Name,
                  fmt::format("kartpartoffer{}_{}", amountsBySegment[text.back() - '0'], OfferWordOf(kartId)));
}

void SharedData::Describe(Description<SharedData>& d) {
    d.Field("AdSettings", &SharedData::AdSettings);
    d.Field("BotNames", &SharedData::BotNames);
    d.Field("Settings", &SharedData::Settings);
    d.Field("Weapons", &SharedData::Weapons);
    // `Shared` takes a document in which this list is empty for none, so changing the name here
    // would make it refuse the backend's replies.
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
    // Daily deals find a part's rarity in this list, not in the lists of the single karts.
    d.Field("Parts", &SharedData::Parts);
    d.Field("PartRequestSettings", &SharedData::PartRequestSettings);
    d.Field("PartySettings", &SharedData::PartySettings);
    d.Field("CarCustomizationDefs", &SharedData::CarCustomizationDefs);
    d.Field("DailyRewards", &SharedData::DailyRewards);
}
