/*
 * Lets a new player choose a driver and a skin, and confirms the choice. The controller keeps
 * which driver is selected, puts each skin on both, and raises an event for each change. The popup
 * helper beside it on the same object runs the ending: a reaction, a wait, the saving, and then
 * the closing. AnnounceDriver is started apart from the popup and raises the final events.
 */
#include "garage/drivers/CharacterSelectionController.h"

#include "backend/player/PlayerDataHelper.h"
#include "backend/player/User.h"
#include "engine/describe/Description.h"
#include "engine/interface/Effects.h"
#include "engine/interface/Graphic.h"
#include "engine/program/Program.h"
#include "engine/scene/SceneObject.h"
#include "garage/drivers/FtueCharacterSelector.h"
#include "presentation/characters/CharacterDef.h"
#include "ui/popups/PopupManager.h"

#include <algorithm>

namespace {

// An index out of range is pulled to the nearest end: of five items, 7 gives the last and -1 the
// first. There has to be at least one item. The result refers into the given vector, so it lives
// no longer than that does.
template<class Item>
const Item& NearestTo(int index, const std::vector<Item>& items) {
    return items[static_cast<std::size_t>(std::clamp(index, 0, static_cast<int>(items.size()) - 1))];
}

/// It outlives the popup, whose own routines end with its closing.
Routine AnnounceDriver(std::string characterId) {
    // The id is a by-value parameter, so the routine holds its own copy when the popup is gone.
    // Waiting for the end of the frame lets Confirm reach ClosePopup first.
    co_await EndOfFrame();
    CharacterSelectionPopupHelper::OnCharacterSelectionConfirmed.Raise(characterId);
    CharacterSelectionPopupHelper::DriverChosen.Raise();
}

} // namespace

void CharacterSelectionController::Describe(Description<CharacterSelectionController>& d) {
    d.Field("defaultMaleCharacter", &CharacterSelectionController::defaultMaleCharacter, Mark::Required);
    d.Field("defaultFemaleCharacter", &CharacterSelectionController::defaultFemaleCharacter, Mark::Required);
    d.Field("initialCharacterSkins", &CharacterSelectionController::initialCharacterSkins);
    d.Field("maleCharacterSelector", &CharacterSelectionController::maleCharacterSelector, Mark::Required);
    d.Field("femaleCharacterSelector", &CharacterSelectionController::femaleCharacterSelector, Mark::Required);
    d.Field("maleGlow", &CharacterSelectionController::maleGlow, Mark::Required);
    d.Field("femaleGlow", &CharacterSelectionController::femaleGlow, Mark::Required);
    d.Field("selectSkinButtons", &CharacterSelectionController::selectSkinButtons);
    d.Field("defaultSkinColorId", &CharacterSelectionController::defaultSkinColorId);
    d.Method("SelectMaleCharacter", &CharacterSelectionController::SelectMaleCharacter);
    d.Method("SelectFemaleCharacter", &CharacterSelectionController::SelectFemaleCharacter);
    d.Method("SelectSkinColor", &CharacterSelectionController::SelectSkinColor);
}

void CharacterSelectionController::OnEnable() {
    // Each button takes the colour of the skin with the same index; at() throws if there are more
    // buttons than skins.
    for (std::size_t i = 0; i < selectSkinButtons.size(); ++i)
        selectSkinButtons[i]->SetColor(initialCharacterSkins.at(i)->skinColor);
    maleCharacterSelector->SetCharacterDef(defaultMaleCharacter);
    femaleCharacterSelector->SetCharacterDef(defaultFemaleCharacter);
    // Comes after both drivers have their defaults, so that the skin goes onto those. Unlike
    // SelectSkinColor, this raises no event for the default skin.
    ShowSkin(defaultSkinColorId);
    // Resets the choice at every opening, without a reaction.
    SelectMaleCharacter(false);
}

void CharacterSelectionController::SelectSkinColor(int index) {
    Log::Info(fmt::format("Select skin color: {}", index));
    ShowSkin(index);
    CharacterAppearanceChanged.Raise(fmt::format("skin{}", index));
}

void CharacterSelectionController::ShowSelectionConfirmReaction() {
    Selected().ShowCustomisationReaction(ExpressionType::Customisation3, true);
}

void CharacterSelectionController::SaveSelectedCharacterData() {
    // The look is first changed in the user's data and then saved from there, so the order
    // matters.
    User::Me()->ChangeUserData("CHARACTER", PlayerDataHelper::GetCharacterJson(Selected().GetCharacterDef()));
    PlayerDataHelper::SaveMyUserData();
}

void CharacterSelectionController::Select(bool female, bool showReaction) {
    // Set first, because SelectedCharacterId and Selected below both read it.
    isFemaleSelected = female;
    maleGlow->SetActive(!female);
    femaleGlow->SetActive(female);
    Log::Info("Selected character ID: " + SelectedCharacterId());
    CharacterAppearanceChanged.Raise(SelectedCharacterId());
    if (showReaction)
        Selected().ShowCustomisationReaction(ExpressionType::Customisation, false);
}

// Both drivers get the skin, so it stays the same when the player switches between them.
void CharacterSelectionController::ShowSkin(int index) {
    EnableSkinColorButtonOutline(index);
    maleCharacterSelector->UpdateSkin(GetCharacterSkinById(index));
    femaleCharacterSelector->UpdateSkin(GetCharacterSkinById(index));
}

const Ref<CharacterSkinDef>& CharacterSelectionController::GetCharacterSkinById(int index) const {
    return NearestTo(index, initialCharacterSkins);
}

void CharacterSelectionController::EnableSkinColorButtonOutline(int index) const {
    // Going through every button also switches off the former outline. The index is clamped as for
    // the skins, so with as many buttons as skins the outline marks the skin that is shown.
    for (const Ref<Graphic>& button : selectSkinButtons)
        button->Get<Outline>()->SetEnabled(button == NearestTo(index, selectSkinButtons));
}

FtueCharacterSelector& CharacterSelectionController::Selected() const {
    return *(isFemaleSelected ? femaleCharacterSelector : maleCharacterSelector);
}

void CharacterSelectionPopupHelper::Describe(Description<CharacterSelectionPopupHelper>& d) {
    d.Field("characterSelectionConfirmDelay", &CharacterSelectionPopupHelper::characterSelectionConfirmDelay);
    d.Method("OnClick", &CharacterSelectionPopupHelper::OnClick);
}

void CharacterSelectionPopupHelper::OnEnable() {
    Get<PopupController>()->EnableOkButton(true).EnableCanvasGroup();
}

void CharacterSelectionPopupHelper::OnClick() {
    // Further clicks during the wait are ignored, so the choice is saved and announced once.
    if (!confirming.Running())
        confirming = Start(Confirm());
}

Routine CharacterSelectionPopupHelper::Confirm() {
    // The popup's controls are switched off first, so that the choice stays put during the wait,
    // 2.5 s by default.
    Get<PopupController>()->DisableCanvasGroup();
    const Ref<CharacterSelectionController> choice = Get<CharacterSelectionController>();
    choice->ShowSelectionConfirmReaction();
    co_await Seconds(characterSelectionConfirmDelay);
    choice->SaveSelectedCharacterData();
    // Runs on the program and not on this component, whose routines stop when the popup closes.
    // The id is read while the controller is still there, so closing has to be the last step.
    Program::Start(AnnounceDriver(choice->SelectedCharacterId()));
    PopupManager::Instance()->ClosePopup();
}
