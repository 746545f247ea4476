/*
 * Lets the player choose a track, with an empty reference standing for a random one throughout.
 * LevelManager holds the choice: the buttons write to it, and both the screen and the button that
 * opens it read it back when they are enabled. The buttons are built once and only refreshed
 * afterwards.
 */
#include "race/menus/LevelSelectController.h"

#include "core/widgets/FillImage.h"
#include "engine/describe/Description.h"
#include "engine/documents/Unicode.h"
#include "engine/interface/controls/Button.h"
#include "engine/interface/text/LocalizedText.h"
#include "engine/render/Sprite.h"
#include "race/core/LevelManager.h"
#include "race/menus/TimeTrialMenuController.h"
#include "ui/menu/MenuLink.h"
#include "ui/menu/MenuStateController.h"

namespace {

/// Empty for a random one.
Ref<TrackDef> ChosenTrack() {
    const LevelManager& levels = *LevelManager::Instance();
    return levels.IsRandomLevel() ? nullptr : levels.SelectedLevel();
}

void ChooseTrack(const Ref<TrackDef>& track) {
    if (track)
        LevelManager::Instance()->SelectLevel(*track);
    else
        LevelManager::Instance()->SelectRandomLevel();
    MenuStateController::Instance()->BackInHierarchy();
}

} // namespace

void LevelButton::Describe(Description<LevelButton>& d) {
    d.Field("TrackNameLocalizer", &LevelButton::TrackNameLocalizer, Mark::Required);
    d.Field("TrackImage", &LevelButton::TrackImage, Mark::Required);
    // These two stay optional because a LevelButton that merely shows the current choice does
    // without them. RefreshButtons uses both, so levelButtonPrefab must have them.
    d.Field("timeTrialMedals", &LevelButton::timeTrialMedals);
    d.Field("selectedMark", &LevelButton::selectedMark);
}

void LevelButton::Show(const Ref<TrackDef>& shown) {
    track = shown;
    TrackNameLocalizer->SetKey(track ? Texts::Upper(track->friendlyName) : "TRACK_TITLE_RANDOM");
    TrackImage->SetSprite(track ? track->trackImage : LevelManager::Instance()->randomIcon);
}

void LevelSelectController::Describe(Description<LevelSelectController>& d) {
    d.Field("buttonRoot", &LevelSelectController::buttonRoot);
    d.Field("levelButtonPrefab", &LevelSelectController::levelButtonPrefab);
}

void LevelSelectController::OnEnable() {
    // Only the first opening builds the buttons; later ones reuse them, so a track added to the
    // list afterwards gets none.
    if (buttons.empty()) {
        Log::Info("loaded levels: ");
        for (const Ref<TrackDef>& track : LevelManager::Instance()->Levels)
            AddButton(track);
        // The empty track makes the button for a random choice, placed after all the others.
        AddButton(nullptr);
    }
    RefreshButtons();
}

void LevelSelectController::AddButton(const Ref<TrackDef>& track) {
    const Ref<LevelButton> button = CreateFrom(levelButtonPrefab, buttonRoot);
    button->Show(track);
    button->Get<Button>()->clicked.Add(this, [track] { ChooseTrack(track); });
    buttons.push_back(button);
}

void LevelSelectController::RefreshButtons() {
    for (const Ref<LevelButton>& button : buttons) {
        // Time trial hides the random button, as its medals need a definite track.
        button->object->SetActive(button->Track() || !showTimeTrial);
        button->timeTrialMedals->object->SetActive(button->Track() && showTimeTrial);
        if (button->Track() && showTimeTrial)
            button->timeTrialMedals->ShowMedalsForTrack(*button->Track());
        // Two empty references are equal, so the random button gets the mark when the choice is
        // random.
        button->selectedMark->SetActive(button->Track() == ChosenTrack());
    }
}

void LevelSelectButton::Describe(Description<LevelSelectButton>& d) {
    d.Field("timeTrial", &LevelSelectButton::timeTrial);
    d.Method("OpenLevelSelectMenu", &LevelSelectButton::OpenLevelSelectMenu);
}

void LevelSelectButton::OnEnable() {
    Get<LevelButton>()->Show(ChosenTrack());
}

void LevelSelectButton::OpenLevelSelectMenu() {
    // Set before the link is followed, because the screen reads it in OnEnable and clears it on
    // closing.
    LevelSelectController::showTimeTrial = timeTrial;
    Get<MenuLink>()->ActivateLink();
}
