#include "localserver/economy/Loot.h"

#include "backend/FindBy.h"
#include "engine/describe/Enums.h"
#include "localserver/economy/Deals.h"
#include "localserver/economy/Wallet.h"
#include "localserver/economy/Workshop.h"
#include "localserver/store/Transaction.h"

#include <climits>
#include <cmath>

namespace {

using Names = std::vector<std::string>;

bool Holds(const Names& names, const std::string& name) {
    return std::ranges::count(names, name) > 0;
}

const SharedChestType& TypeOfChest(const SharedData& data, const std::string& chestName) {
    const SharedChestType* type = FindBy(data.ChestTypes, &SharedChestType::Name, chestName);
    Require(type != nullptr, "There is no such chest", Refusal::Status::NotFound);
    return *type;
}

/// One opening of a chest.
class Opening {
public:
    Opening(Transaction& transaction, Account& player, const std::string& source)
        : data(transaction.data), balance(transaction.world.balance), random(transaction.random), player(player),
          source(source) {}

    void Open(const std::string& chestName) {
        if (Holds(opened, chestName))
            throw std::runtime_error("The chest " + chestName + " holds itself");
        opened.push_back(chestName);
        for (const std::vector<SharedChestDrop>& group : TypeOfChest(data, chestName).Drops)
            DrawFrom(group);
        opened.pop_back();
    }

    void Give(const SharedChestDrop& drop) { Give(drop, random.Int(drop.min, drop.max + 1)); }

    /// Money as it was paid for, without the factors that hold for chests.
    void Give(const SharedPurchasableItemReward& bought, const std::string& offerKart) {
        if (bought.type == "CURRENCY")
            return GiveCurrency(bought.typeInfo, bought.min);
        if (bought.type != "DYNAMIC_CHEST")
            return Give({.max = bought.max, .min = bought.min, .type = bought.type, .typeInfo = bought.typeInfo});
        const SharedChestType* chest = data.GetKartOfferChest(bought.typeInfo, offerKart);
        Require(chest != nullptr, "There is no such chest", Refusal::Status::NotFound);
        Open(chest->Name);
    }

private:
    void DrawFrom(const std::vector<SharedChestDrop>& group) {
        float roll = random.Float();
        for (const SharedChestDrop& drop : group)
            if (roll -= drop.chance; drop.chance > 0 && roll <= 0)
                return Give(drop);
    }

    void Give(const SharedChestDrop& drop, int amount) {
        using enum RewardType;
        switch (ParseEnum<RewardType>(drop.type).value_or(LOGIN)) {
        case CURRENCY:
            return GiveCurrency(drop.typeInfo, Multiplied(drop.typeInfo, amount));
        case PART:
            return GiveParts(Choose(drop.partName, UsefulParts(drop.typeInfo, drop.carName)), amount);
        case BLUEPRINT:
            return GiveBlueprints(drop.carName, amount);
        case CAR:
            return GiveKart(drop.carName);
        case SKIN:
            return Collect(SKIN, player.CharacterPieces, Choose(drop.skinName, MissingDriverItems(drop.typeInfo)));
        case CAR_SKIN:
            return GiveKartLook(Choose(drop.carSkinName, MissingKartLooks(drop.typeInfo)));
        case EMOTE:
            return Collect(EMOTE, player.Emotes, Choose(drop.emoteName, MissingEmotes()));
        case CHEST:
            return Open(drop.typeInfo);
        case LOGIN:
            throw std::runtime_error("A chest can't hold a drop of the type " + drop.type);
        }
    }

    /// Empty when nothing is named and there is no choice.
    std::string Choose(const std::string& named, const Names& choices) {
        return !named.empty() || choices.empty() ? named : choices[random.Int(0, int(choices.size()))];
    }

    /// Of that kart, if one is named and still has any.
    Names UsefulParts(const std::string& rarity, const std::string& kartId) const {
        const SharedCar* kart = FindBy(data.Cars, &SharedCar::Name, kartId);
        Names all, ofKart;
        for (const SharedCarPart& part : data.Parts) {
            if (EnumName(part.Rarity) != rarity || !Loot::IsUseful(data, player, part))
                continue;
            all.push_back(part.Name);
            if (kart && FindBy(kart->Parts, &SharedCarPart::Name, part.Name))
                ofKart.push_back(part.Name);
        }
        return ofKart.empty() ? all : ofKart;
    }

    Names MissingDriverItems(const std::string& rarity) const {
        Names names;
        for (const SharedCarPart& item : balance.DriverItems)
            if (EnumName(item.Rarity) == rarity && !Holds(player.CharacterPieces, item.Name))
                names.push_back(item.Name);
        return names;
    }

    /// Trails, decals, and the paints of the karts that the player owns.
    Names MissingKartLooks(const std::string& rarity) const {
        Names names;
        const auto offer = [&](const std::vector<SharedCarSkin>& looks, const std::string& kartId) {
            for (const SharedCarSkin& look : looks)
                if (look.Rarity == rarity && !look.AlwaysUnlocked && !Holds(player.GetCarSkins(kartId), look.Name))
                    names.push_back(look.Name);
        };
        offer(data.CarCustomizationDefs.Trails, data.Cars.at(0).Name);
        offer(data.CarCustomizationDefs.Decals, data.Cars.at(0).Name);
        for (const SharedCar& kart : data.Cars)
            if (player.IsUnlocked(kart.Name))
                offer(kart.Skins, kart.Name);
        return names;
    }

    Names MissingEmotes() const {
        Names names = balance.Emotes;
        std::erase_if(names, [&](const std::string& name) { return Holds(player.Emotes, name); });
        return names;
    }

    /// As the client previews it for the player's economy segment.
    int Multiplied(const std::string& currency, int amount) const {
        const EconomyABSetting* segment =
            FindBy(data.Settings.EconomyABSettings, &EconomyABSetting::SegmentName, player.hidden.economySegment);
        if (!segment || !segment->IsSegmentEnabled || (currency != Currency::coins && currency != Currency::gems))
            return amount;
        const float factor = currency == Currency::coins ? segment->CoinMultiplier : segment->GemMultiplier;
        return int(std::nearbyint(float(amount) * factor));
    }

    void GiveCurrency(const std::string& currency, int amount) {
        Wallet::Credit(player, currency, amount);
        List(RewardType::CURRENCY, currency, amount);
    }

    void GiveParts(const std::string& name, int amount) {
        if (name.empty())
            return GiveCoinsFor(RewardType::PART, amount);
        Workshop::AddParts(player, name, amount);
        List(RewardType::PART, name, amount);
    }

    void GiveBlueprints(const std::string& kartId, int amount) {
        const int taken = Workshop::AddBlueprints(data, player, kartId, amount);
        List(RewardType::BLUEPRINT, kartId, taken);
        GiveCoinsFor(RewardType::BLUEPRINT, amount - taken);
    }

    void GiveKart(const std::string& kartId) {
        if (player.IsUnlocked(kartId))
            return GiveCoinsFor(RewardType::CAR, 1);
        Workshop::AddBlueprints(data, player, kartId, INT_MAX);
        List(RewardType::CAR, kartId, 1);
    }

    /// A paint belongs to its kart; a trail or a decal goes to all of them, also to those that are still locked.
    void GiveKartLook(const std::string& name) {
        for (const SharedCar& kart : data.Cars)
            if (FindBy(kart.Skins, &SharedCarSkin::Name, name))
                return Collect(RewardType::CAR_SKIN, player.Kart(kart.Name).Skins, name);
        Collect(RewardType::CAR_SKIN, player.Kart(data.Cars.at(0).Name).Skins, name);
        for (BackendCar& kart : player.Cars)
            if (!name.empty() && !Holds(kart.Skins, name))
                kart.Skins.push_back(name);
    }

    void Collect(RewardType type, Names& owned, const std::string& name) {
        if (name.empty() || Holds(owned, name))
            return GiveCoinsFor(type, 1);
        owned.push_back(name);
        List(type, name, 1);
    }

    void GiveCoinsFor(RewardType spare, int count) {
        if (const int* coins = balance.CoinsForSpare.Find(EnumName(spare)))
            GiveCurrency(Currency::coins, *coins * count);
    }

    /// Each thing is one card, however many drops brought it.
    void List(RewardType type, const std::string& name, int amount) {
        const auto card = std::ranges::find_if(
            player.Rewards, [&](const BackendReward& each) { return each.Type == type && each.TypeInfo == name; });
        if (card != player.Rewards.end())
            card->Amount += amount;
        else if (amount > 0)
            player.Rewards.push_back({type, name, source, amount});
    }

    const SharedData& data;
    const ServerBalance& balance;
    Random& random;
    Account& player;
    const std::string& source;
    /// The chest, and those inside it that are being opened.
    Names opened;
};

} // namespace

void Loot::Grant(Transaction& transaction, Account& player, const std::string& chestName, const std::string& source) {
    Opening(transaction, player, source).Open(chestName);
}

void Loot::Grant(Transaction& transaction, Account& player, const SharedChestDrop& reward, const std::string& source) {
    Opening(transaction, player, source).Give(reward);
}

void Loot::Grant(Transaction& transaction, Account& player, const SharedPurchasableItem& item,
                 const std::string& source) {
    Opening opening(transaction, player, source);
    for (const SharedPurchasableItemReward& reward : item.rewards)
        opening.Give(reward, Deals::OfferKart(transaction));
}

bool Loot::IsUseful(const SharedData& data, const Account& player, const SharedCarPart& part) {
    const BackendPart* owned = player.GetPart(part.Name);
    const int copies = owned ? owned->Count + owned->UsedCount : 0;
    return copies < data.Cars.at(0).GetFullPartCount(part.Rarity);
}
