#include "economy/opening/ChestContents.h"

#include "backend/player/User.h"
#include "economy/chests/ChestManager.h"
#include "economy/currencies/CurrencyManager.h"
#include "engine/describe/Enums.h"
#include "engine/documents/Texts.h"
#include "engine/render/Sprite.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "kart/data/PartDef.h"
#include "kart/physics/PartHelper.h"
#include "presentation/characters/CharacterBuilder.h"
#include "presentation/cosmetics/KartCustomizationDef.h"
#include "presentation/emotes/VanityActionManager.h"

#include <algorithm>

namespace {

Ref<KartCustomizationDef> FindKartCosmetic(const std::string& id) {
    for (const Ref<KartCustomizationDef>& cosmetic : KartManager::Instance()->GetAllCustomizationDefs())
        if (cosmetic->skinID == id)
            return cosmetic;
    return {};
}

// Used for sorting alone. Types without a rarity count as common, and so does an item that can't
// be found, so an unknown reward never stops the sort.
Rarity RarityOfReward(const BackendReward& reward) {
    if (reward.Type == RewardType::SKIN) {
        if (const auto item = CharacterBuilder::Instance()->GetCharacterCustomizationDef(reward.TypeInfo))
            return item->rarity;
    } else if (reward.Type == RewardType::CAR_SKIN) {
        if (const Ref<KartCustomizationDef> cosmetic = FindKartCosmetic(reward.TypeInfo))
            return cosmetic->Rarity();
    } else if (reward.Type == RewardType::PART) {
        // The part is looked up among the player's own, and either it or its definition may be
        // missing.
        if (const BackendPart* part = User::Me()->GetPart(reward.TypeInfo); part && part->partDef())
            return part->partDef()->Rarity;
    }
    return Rarity::COMMON;
}

void FillAsMissing(ChestItemVisualDef& look, const Ref<Sprite>& missingContent) {
    look.icon = missingContent;
    look.description = Texts::Of("TOOLTIP_UPDATE_GAME");
}

void NameKart(ChestItemVisualDef& look, const KartDef& kart) {
    look.kartID = kart.kartID;
    look.kartIcon = kart.kartIcon;
}

// The icon stays the one that the look came with. The kart's own goes into a separate field.
void FillBlueprint(ChestItemVisualDef& look, const BackendReward& reward) {
    const KartDef& kart = *KartManager::Instance()->GetKartDef(reward.TypeInfo);
    NameKart(look, kart);
    look.description = kart.GetLocalizedName();
    look.amount = std::to_string(reward.Amount);
}

void FillDriverItem(ChestItemVisualDef& look, const std::string& id, const Ref<Sprite>& missingContent) {
    const Ref<CharacterCustomizationDef> item = CharacterBuilder::Instance()->GetCharacterCustomizationDef(id);
    if (!item) {
        Log::Error("Didn't find any character customization defs for: " + id);
        // The card is still shown, so that the player learns of a reward that this game can't
        // draw.
        return FillAsMissing(look, missingContent);
    }
    look.icon = item->menuIcon;
    look.description = item->GetLocalizedName();
    look.customizationDef = item;
    // Without a color of its own, the item leaves both color fields as they came.
    if (const std::optional<Color> color = CharacterBuilder::Instance()->GetItemColor(id)) {
        look.isColored = true;
        look.color = *color;
    }
}

void FillKartCosmetic(ChestItemVisualDef& look, const std::string& id, const Ref<Sprite>& missingContent) {
    const Ref<KartCustomizationDef> cosmetic = FindKartCosmetic(id);
    if (!cosmetic) {
        Log::Error("Didn't find any car skin for: " + id);
        return FillAsMissing(look, missingContent);
    }
    look.kartCustomizationDef = cosmetic;
    look.icon = cosmetic->icon;
    look.description = Texts::Of(cosmetic->friendlyNameTranslationKey);
    // What is neither a trail nor a decal keeps the label of its look, unless the loop below finds
    // it among a kart's skins.
    if (cosmetic.As<KartTrailDef>())
        look.localization = "REWARD_TYPE_TRAIL";
    else if (cosmetic.As<KartDecalDef>())
        look.localization = "REWARD_TYPE_DECAL";
    // A paint doesn't know its kart, so the karts are searched for it. The loop doesn't stop at a
    // match: if several karts list the paint, the last one gives the id and the icon.
    for (const Ref<KartDef>& kart : KartManager::Instance()->karts) {
        if (std::ranges::count(kart->kartSkins, cosmetic.As<KartSkinDef>()) > 0) {
            look.localization = "REWARD_TYPE_PAINT";
            NameKart(look, *kart);
        }
    }
}

/// False if there is no card to show.
bool FillPart(ChestItemVisualDef& look, const BackendReward& reward) {
    Log::Info("part name: " + reward.TypeInfo);
    const Ref<PartDef> part = PartHelper::Instance()->GetPart(reward.TypeInfo);
    if (!part) {
        Log::Error("part not found: " + reward.TypeInfo);
        return false;
    }
    Log::Info("part name2: " + part->Name());
    look.icon = part->Icon;
    look.amount = std::to_string(reward.Amount);
    look.description = part->GetFriendlyName();
    look.partID = part->Name();
    // A part with an amount of zero gets no card, though its look has been filled by now.
    return reward.Amount != 0;
}

void FillEmote(ChestItemVisualDef& look, const std::string& id, const Ref<Sprite>& missingContent) {
    const Ref<VanityAction> emote = VanityActionManager::Instance()->GetEmoteDef(id);
    look.icon = emote && emote->ActionSprite ? emote->ActionSprite : missingContent;
    look.description = Texts::Of("REWARD_TYPE_EMOTE");
}

void FillKart(ChestItemVisualDef& look, const std::string& id) {
    const Ref<KartDef> kart = KartManager::Instance()->GetKartDef(id);
    look.icon = kart->kartIcon;
    look.description = kart->GetLocalizedName();
}

/// Empty for a reward without a card.
Ref<ChestItemVisualDef> LookOfReward(const BackendReward& reward, const Ref<Sprite>& missingContent) {
    const bool isCurrency = reward.Type == RewardType::CURRENCY;
    // Currencies have a look each, found by their name in capitals. Other rewards share one for
    // their type, so a skin asks for `SKIN` whatever its id is.
    const Ref<ChestItemVisualDef> look = ChestManager::Instance()->GetChestItemVisualDef(
        isCurrency ? Texts::Upper(reward.TypeInfo) : std::string(EnumName(reward.Type)));
    switch (reward.Type) {
    case RewardType::BLUEPRINT:
        FillBlueprint(*look, reward);
        break;
    case RewardType::CURRENCY:
        look->description = std::to_string(reward.Amount);
        break;
    case RewardType::SKIN:
        FillDriverItem(*look, reward.TypeInfo, missingContent);
        break;
    case RewardType::CAR_SKIN:
        FillKartCosmetic(*look, reward.TypeInfo, missingContent);
        break;
    case RewardType::PART:
        // The one type that can end without a card. Null tells `ParseChestContents` to leave it
        // out.
        return FillPart(*look, reward) ? look : nullptr;
    case RewardType::EMOTE:
        FillEmote(*look, reward.TypeInfo, missingContent);
        break;
    case RewardType::CAR:
        FillKart(*look, reward.TypeInfo);
        break;
    default:
        // Types without a case show their raw id as the text.
        look->description = reward.TypeInfo;
    }
    return look;
}

} // namespace

// Sorts upwards, so what should come last gets the higher key. Legendary rewards go to the end
// whatever their type. Before them the place in `order` decides, then coins go ahead of the rest,
// then the rarity. With an order of CURRENCY and PART, an emote comes first, then coins, a rare
// part and last a legendary part.
void ChestContents::Sort(std::vector<BackendReward>& rewards, std::span<const RewardType> order) {
    const auto priority = [order](const BackendReward& reward) {
        // A type that isn't listed gets -1 and so comes ahead of the listed ones.
        const auto listed = std::ranges::find(order, reward.Type);
        const Rarity rarity = RarityOfReward(reward);
        return std::tuple(rarity == Rarity::LEGENDARY, listed == order.end() ? -1 : listed - order.begin(),
                          reward.TypeInfo != Currency::coins, rarity);
    };
    // The key is worked out anew for the comparisons, so it must not change during the sort.
    // Rewards with equal keys keep their order.
    std::ranges::stable_sort(rewards, {}, priority);
}

// The result may be shorter than `rewards`, since those without a card are left out. An index into
// one doesn't fit the other.
std::vector<Ref<ChestItemVisualDef>> ChestContents::ParseChestContents(std::span<const BackendReward> rewards,
                                                                       const Ref<Sprite>& missingContent) {
    std::vector<Ref<ChestItemVisualDef>> looks;
    for (const BackendReward& reward : rewards)
        if (const Ref<ChestItemVisualDef> look = LookOfReward(reward, missingContent))
            looks.push_back(look);
    return looks;
}
