/*
 * Fills one reused popup for whatever is on offer. `SetData` first draws the price and a neutral
 * card, then lets the kind of a single reward add its own name, amount and preview, and finally
 * hides the lines that stayed empty. Because the popup is reused, each call has to overwrite or
 * clear what the previous one left. Previewing an item also changes what the driver wears, so that
 * the item can be seen.
 */
#include "economy/purchase/PurchasePopupHelper.h"

#include "backend/player/PlayerDataHelper.h"
#include "backend/player/User.h"
#include "core/Extensions.h"
#include "core/RichTextExtensions.h"
#include "economy/currencies/CurrencyManager.h"
#include "economy/purchase/KartPartCounter.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Sprite.h"
#include "garage/karts/GarageKartController.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "kart/data/PartDef.h"
#include "kart/physics/PartHelper.h"
#include "presentation/characters/CharacterBuilder.h"
#include "startup/assets/CommonAssetManager.h"

#include <algorithm>

namespace {

using enum AccessoryType;

bool IsOneOf(AccessoryType type, std::initializer_list<AccessoryType> types) {
    return std::ranges::count(types, type) > 0;
}

// A helmet covers the hair even if its own list does not say so.
bool HidesPiece(const AccessoryDef& worn, CharacterPieceType slot) {
    return std::ranges::count(worn.hidePieceTypes, slot) > 0 ||
           (slot == CharacterPieceType::HAIR && worn.type == HELMET);
}

// Adds fixed rules to the item's own list: headwear, masks and helmets cover the eyes slot, but
// only the latter two cover the beard. Trying on a beard thus leaves a hat in place and removes a
// mask.
bool HidesAccessory(const AccessoryDef& worn, AccessoryType slot) {
    return std::ranges::count(worn.hideAccessoryTypes, slot) > 0 ||
           (slot == EYES && IsOneOf(worn.type, {HEADWEAR, MASK, HELMET})) ||
           (slot == BEARD && IsOneOf(worn.type, {MASK, HELMET}));
}

} // namespace

// All of these are marked required, and the methods use them without a check, apart from
// `OnDisable`.
void PurchasePopupHelper::Describe(Description<PurchasePopupHelper>& d) {
    using Self = PurchasePopupHelper;
    d.Field("rarityImage", &Self::rarityImage, Mark::Required);
    d.Field("icon", &Self::icon, Mark::Required);
    d.Field("rarityText", &Self::rarityText, Mark::Required);
    d.Field("nameText", &Self::nameText, Mark::Required);
    d.Field("reward", &Self::reward, Mark::Required);
    d.Field("rewardIcon", &Self::rewardIcon, Mark::Required);
    d.Field("plainBackground", &Self::plainBackground, Mark::Required);
    d.Field("price", &Self::price, Mark::Required);
    d.Field("priceIcon", &Self::priceIcon, Mark::Required);
    d.Field("partCounter", &Self::partCounter, Mark::Required);
    d.Field("previewRoot", &Self::previewRoot, Mark::Required);
    d.Field("characterRoot", &Self::characterRoot, Mark::Required);
    d.Field("kartDisplay", &Self::kartDisplay, Mark::Required);
    d.Field("blueprintRoot", &Self::blueprintRoot, Mark::Required);
    d.Field("bluePrintText", &Self::bluePrintText, Mark::Required);
    d.Field("unlockProgressBar", &Self::unlockProgressBar, Mark::Required);
}

// Changes the given driver in place. What hides the item goes first and the item is put on after
// that, so the new item itself is never tested by these rules.
void PurchasePopupHelper::DressToShow(CharacterDef& driver, const Ref<CharacterCustomizationDef>& item) {
    const auto takeOff = [&](auto hides) {
        std::erase_if(driver.accessoryDefs, [&](const Ref<AccessoryDef>& worn) { return hides(*worn); });
    };
    if (const auto piece = item.As<CharacterPieceDef>()) {
        takeOff([&](const AccessoryDef& worn) { return HidesPiece(worn, piece->type); });
        driver.ChangePiece(piece);
    } else if (const auto accessory = item.As<AccessoryDef>()) {
        takeOff([&](const AccessoryDef& worn) { return HidesAccessory(worn, accessory->type); });
        driver.ChangeAccessory(accessory);
    } else if (const auto hairColor = item.As<CharacterHairColorDef>()) {
        // Stricter than for a hair piece: headwear and masks go as well, even if they do not list
        // the hair as hidden, so that the colour shows.
        takeOff([](const AccessoryDef& worn) {
            return HidesPiece(worn, CharacterPieceType::HAIR) || IsOneOf(worn.type, {HEADWEAR, MASK});
        });
        driver.characterHairColor = hairColor;
    } else if (const auto skin = item.As<CharacterSkinDef>()) {
        takeOff([](const AccessoryDef& worn) { return worn.type == HELMET; });
        driver.characterSkinDef = skin;
    } else {
        // A null item ends here too, and the driver stays as he was.
        Log::Error("DID NOT FIND TYPE FOR: " + (item ? item->name : "null"));
    }
}

// The amounts stay until the next call, so each kart needs its own.
void PurchasePopupHelper::SetBlueprintAmount(int amount, int requiredAmount) {
    bluePrintAmount = amount;
    bluePrintRequired = requiredAmount;
}

void PurchasePopupHelper::SetData(const ShopItemVisualDef& look) {
    // A bundle of several rewards, or none at all, has no kind and gets the plain card without a
    // preview.
    const std::string kind = look.rewards.size() == 1 ? look.rewards[0].type : "";
    SetBuyButton(look);
    // Must come before the methods for each kind: it clears the name and amount and resets the
    // icon's colour, which they then set.
    ShowCard(look);
    // Both places are emptied whatever the kind, or the driver or kart of the last offer would
    // remain beside the new one.
    Extensions::DestroyChildren(*characterRoot);
    Extensions::DestroyChildren(*kartDisplay->kartRoot);
    partCounter->object->SetActive(kind == "PART");
    blueprintRoot->SetActive(kind == "BLUEPRINT");
    previewRoot->SetActive(kind == "SKIN" || kind == "BLUEPRINT");
    // A blueprint takes its kart from `itemID`, while a part and a skin are found by their reward.
    if (kind == "PART")
        ShowPart(look.rewards[0]);
    else if (kind == "SKIN")
        PreviewSkin(look.rewards[0]);
    else if (kind == "BLUEPRINT")
        PreviewKart(look.itemID);
    // Has to wait until all texts are set. A skin without a rarity, for instance, loses the rarity
    // line but keeps its name.
    for (const Ref<Text>& line : {rarityText, nameText})
        line->object->SetActive(!line->GetText().empty());
    // The amount is hidden through its parent, so whatever else stands in there disappears with
    // it.
    reward->object->Parent()->SetActive(!reward->GetText().empty());
}

// A popup is kept for good, and its driver would be, too.
void PurchasePopupHelper::OnDisable() {
    // The kart's place is not emptied here; the next `SetData` does that.
    if (characterRoot)
        Extensions::DestroyChildren(*characterRoot);
}

void PurchasePopupHelper::SetBuyButton(const ShopItemVisualDef& look) const {
    // A price of 0 counts as free only among the daily deals; elsewhere `priceAmount` is shown as
    // it is, with its icon.
    const bool isFree = look.category == ShopController::ShopCategory::DAILYDEALS && look.priceValue == 0;
    RichTextExtensions::SetCurrencyText(*price, isFree ? Texts::Of("BUTTON_FREE") : look.priceAmount);
    priceIcon->SetSprite(look.costSprite);
    priceIcon->object->SetActive(!isFree);
}

void PurchasePopupHelper::ShowCard(const ShopItemVisualDef& look) const {
    // Null if the item has no rarity; then the background is plain and the rarity text empty,
    // which hides its line later.
    const RarityData* rarity = look.Rarity ? &CommonAssetManager::Instance()->LookOf(*look.Rarity) : nullptr;
    rarityImage->SetSprite(rarity ? rarity->BackgroundSprite : plainBackground);
    rarityText->SetText(rarity ? rarity->RarityText() : "");
    rarityText->SetColor(rarity ? rarity->Color : Color::white);
    icon->SetSprite(look.itemSprite);
    icon->SetColor(Color::white);
    nameText->SetText({});

    // Tests the first reward alone, whatever their number, so a bundle that begins with a currency
    // shows that amount.
    const bool isCurrency = !look.rewards.empty() && look.rewards[0].type == "CURRENCY";
    reward->SetText(isCurrency ? RichTextExtensions::GetCurrencyString(look.rewards[0].min) : "");
    rewardIcon->object->SetActive(isCurrency);
    if (isCurrency)
        rewardIcon->SetSprite(CurrencyManager::Instance()->GetCurrencyDef(look.rewards[0])->CurrencyIcon);
}

void PurchasePopupHelper::ShowPart(const ShopReward& part) const {
    partCounter->SetPart(part.typeInfo);
    reward->SetText(fmt::format("x{}", part.min));
    // An unknown part leaves the name empty, and `SetData` hides the line.
    if (const Ref<PartDef> definition = PartHelper::Instance()->GetPart(part.typeInfo))
        nameText->SetText(definition->GetFriendlyName());
}

void PurchasePopupHelper::PreviewSkin(const ShopReward& skin) const {
    CharacterBuilder& builder = *CharacterBuilder::Instance();
    const Ref<CharacterDef> driver = PlayerDataHelper::LoadCharacter(User::Me()->UserData.Find("CHARACTER"));
    const Ref<CharacterCustomizationDef> item = builder.GetCharacterCustomizationDef(skin.typeInfo);
    DressToShow(*driver, item);
    // Built before the check for null, so that an unknown item still shows the player's driver.
    builder.Build(driver, characterRoot);
    if (!item)
        return;
    icon->SetColor(item->GetSpriteColor());
    nameText->SetText(item->GetLocalizedName());
    reward->SetText(Texts::Of(item->localization));
}

void PurchasePopupHelper::PreviewKart(const std::string& kartID) const {
    kartDisplay->SpawnKart(kartID);
    nameText->SetText(KartManager::Instance()->GetKartDef(kartID)->GetLocalizedName());
    bluePrintText->SetText(fmt::format("{}/{}", bluePrintAmount, bluePrintRequired));
    // 15 blueprints of 60 fill a quarter. A requirement of 0 gives a full bar instead of a
    // division by zero.
    unlockProgressBar->SetFill(bluePrintRequired > 0 ? float(bluePrintAmount) / float(bluePrintRequired) : 1);
}
