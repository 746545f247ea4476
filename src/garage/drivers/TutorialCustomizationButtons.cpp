#include "garage/drivers/TutorialCustomizationButtons.h"

#include "engine/base/Random.h"
#include "engine/describe/Description.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "presentation/characters/CharacterBuilder.h"

namespace {

template<class Def, class Slot>
std::vector<Ref<CharacterCustomizationDef>> ItemsOfSlot(const std::vector<Ref<Def>>& items, Slot slot) {
    std::vector<Ref<CharacterCustomizationDef>> found;
    for (const Ref<Def>& item : items)
        if (item->type == slot)
            found.push_back(item);
    return found;
}

} // namespace

void TutorialCustomizationButtonBase::Describe(Description<TutorialCustomizationButtonBase>& d) {
    d.Field("icon", &TutorialCustomizationButtonBase::icon, Mark::Required);
    d.Field("indexText", &TutorialCustomizationButtonBase::indexText, Mark::Required);
    d.Method("SetNextDef", &TutorialCustomizationButtonBase::SetNextDef);
}

void TutorialCustomizationButtonBase::OnEnable() {
    defs = GetCharacterCustomizationDefs();
    std::erase_if(defs, [](const Item& item) { return !item->alwaysUnlocked; });
    Select(selectedIndex);
}

void TutorialCustomizationButtonBase::SetToDef(const CharacterDef& look) {
    for (std::size_t index = 0; index < defs.size(); ++index)
        if (look.IsEquipped(defs[index]))
            Select(index);
}

void TutorialCustomizationButtonBase::SetRandom() {
    Select(Random::looks.Int(0, static_cast<int>(defs.size())));
}

void TutorialCustomizationButtonBase::Select(std::size_t index) {
    selectedIndex = index;
    indexText->SetText(std::to_string(index + 1));
    icon->SetSprite(GetSelectedDef()->menuIcon);
    icon->SetColor(GetSelectedDef()->GetSpriteColor());
}

void TutorialCharacterPieceButton::Describe(Description<TutorialCharacterPieceButton>& d) {
    d.Base<TutorialCustomizationButtonBase>();
    d.Field("slot", &TutorialCharacterPieceButton::type);
}

auto TutorialCharacterPieceButton::GetCharacterCustomizationDefs() const -> std::vector<Item> {
    return ItemsOfSlot(CharacterBuilder::Instance()->GetCharacterPieces(), type);
}

void TutorialAccessoryPieceButton::Describe(Description<TutorialAccessoryPieceButton>& d) {
    d.Base<TutorialCustomizationButtonBase>();
    d.Field("slot", &TutorialAccessoryPieceButton::type);
}

auto TutorialAccessoryPieceButton::GetCharacterCustomizationDefs() const -> std::vector<Item> {
    return ItemsOfSlot(CharacterBuilder::Instance()->GetAccessories(), type);
}

void TutorialHairColorButton::Describe(Description<TutorialHairColorButton>& d) {
    d.Base<TutorialCustomizationButtonBase>();
}

auto TutorialHairColorButton::GetCharacterCustomizationDefs() const -> std::vector<Item> {
    const auto& colors = CharacterBuilder::Instance()->GetHairColors();
    return {colors.begin(), colors.end()};
}

void TutorialSkinButton::Describe(Description<TutorialSkinButton>& d) {
    d.Base<TutorialCustomizationButtonBase>();
}

auto TutorialSkinButton::GetCharacterCustomizationDefs() const -> std::vector<Item> {
    const auto& skins = CharacterBuilder::Instance()->GetCharacterSkins();
    return {skins.begin(), skins.end()};
}
