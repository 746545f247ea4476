#include "garage/drivers/CharacterSelector.h"

#include "backend/client/Backend.h"
#include "backend/player/PlayerDataHelper.h"
#include "backend/player/User.h"
#include "engine/assets/Assets.h"
#include "engine/scene/SceneObject.h"
#include "garage/parts/UpgradeMenuController.h"
#include "presentation/characters/CharacterBuilder.h"
#include "startup/assets/AssetDownloadManager.h"

#include <algorithm>

void CharacterSelector::OnEnable() {
    UpgradeMenuController::OnPartUpgraded.Add(this, &CharacterSelector::OnPartUpgraded);
}

void CharacterSelector::OnDisable() {
    UpgradeMenuController::OnPartUpgraded.Remove(this, &CharacterSelector::OnPartUpgraded);
}

void CharacterSelector::OnStart() {
    ShowStoredLook();
    AssetDownloadManager::Instance()->CompletionEvent.Add(this, [this](bool) { UpdateCharacter(); });
}

void CharacterSelector::ShowStoredLook() {
    const Json& data = User::Me()->UserData;
    if (Character() && storedLook == data["CHARACTER"].Text())
        return;
    storedLook = data["CHARACTER"].Text();
    previousDef = nullptr;
    characterDef = PlayerDataHelper::LoadCharacter(data.Find("CHARACTER"));
    // Without one, each save would draw another at random.
    if (!characterDef->characterHairColor)
        characterDef->characterHairColor = CharacterBuilder::Instance()->defaultCharacter->characterHairColor;
    UpdateCharacter();
}

void CharacterSelector::SelectDef(const Item& item, bool temporary) {
    if (previousDef)
        characterDef = previousDef;
    previousDef = temporary ? Assets::Copy(characterDef) : nullptr;
    characterDef->Wear(item);
    UpdateCharacter();
    ReactTo(item);
    if (temporary)
        return;
    Json look = PlayerDataHelper::GetCharacterJson(characterDef);
    storedLook = look.Text();
    User::Me()->ChangeUserData("CHARACTER", std::move(look));
    // The game may be closed on this screen.
    if (Backend::HasLoggedIn())
        PlayerDataHelper::SaveMyUserData();
}

void CharacterSelector::UnequipTemporary() {
    if (!previousDef)
        return;
    characterDef = std::exchange(previousDef, nullptr);
    UpdateCharacter();
}

bool CharacterSelector::IsEquipped(const Item& item) const {
    if (const auto piece = item.As<CharacterPieceDef>(); piece && !characterDef->PieceIn(piece->type))
        return !piece->characterPieceData;
    if (const auto accessory = item.As<AccessoryDef>(); accessory && !characterDef->AccessoryIn(accessory->type))
        return !accessory->accessoryData;
    return characterDef->IsEquipped(item);
}

bool CharacterSelector::IsCovered(const Item& item) const {
    const auto piece = item.As<CharacterPieceDef>();
    const auto accessory = item.As<AccessoryDef>();
    return std::ranges::any_of(characterDef->accessoryDefs, [&](const Ref<AccessoryDef>& worn) {
        if (accessory)
            return accessory->accessoryData && std::ranges::count(worn->hideAccessoryTypes, accessory->type) > 0;
        if (piece)
            return std::ranges::count(worn->hidePieceTypes, piece->type) > 0;
        return item.As<CharacterHairColorDef>() &&
               std::ranges::count(worn->hidePieceTypes, CharacterPieceType::HAIR) > 0;
    });
}

void CharacterSelector::UpdateCharacter() {
    driver.Dress(characterDef, object, Layer::Named("garage"));
}

void CharacterSelector::ReactTo(const Item& item) {
    struct Reaction {
        Slot slot;
        ExpressionType expression;
    };
    static constexpr Reaction reactions[] = {{AccessoryType::HEADWEAR, ExpressionType::Customisation},
                                             {AccessoryType::HELMET, ExpressionType::Customisation},
                                             {AccessoryType::MASK, ExpressionType::Customisation},
                                             {AccessoryType::BEARD, ExpressionType::Customisation},
                                             {CharacterPieceType::BODY, ExpressionType::Customisation2},
                                             {CharacterPieceType::HANDS, ExpressionType::Customisation2},
                                             {CharacterPieceType::LEGS, ExpressionType::Customisation4},
                                             {CharacterPieceType::FEET, ExpressionType::Customisation4}};

    Slot slot;
    if (const auto piece = item.As<CharacterPieceDef>())
        slot = piece->type;
    else if (const auto accessory = item.As<AccessoryDef>())
        slot = accessory->type;
    const auto reaction = std::ranges::find(reactions, slot, &Reaction::slot);
    if (reaction != std::end(reactions) && std::exchange(lastReactionSlot, slot) != slot)
        driver.React(reaction->expression);
}

void CharacterSelector::OnPartUpgraded(const std::string&, int, int) {
    lastReactionSlot = {};
    driver.React(ExpressionType::Customisation);
}
