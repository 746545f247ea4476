/*
 * Carries the setup of an offline race between four widgets and one static record. Creating the
 * screen fills the record with defaults, enabling it shows the record in the widgets, and the
 * handlers write each change back. The item mode differs: the record keeps its drop table and not
 * its index, so the widget itself remembers the selection.
 */
#include "race/menus/SinglePlayerMenuController.h"

#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "race/core/RaceRequest.h"
#include "ui/settings/SettingRows.h"
#include "weapons/core/WeaponManager.h"

void SinglePlayerMenuController::Describe(Description<SinglePlayerMenuController>& d) {
    using Self = SinglePlayerMenuController;
    d.Field("lapCountSlider", &Self::lapCountSlider, Mark::Required);
    d.Field("botCountSlider", &Self::botCountSlider, Mark::Required);
    d.Field("difficultySelection", &Self::difficultySelection, Mark::Required);
    d.Field("itemModeSelection", &Self::itemModeSelection, Mark::Required);
    d.Method("OnLapCountChanged", &Self::OnLapCountChanged);
    d.Method("OnBotCountChanged", &Self::OnBotCountChanged);
    d.Method("OnDifficultyChanged", &Self::OnDifficultyChanged);
    d.Method("OnItemModeChanged", &Self::OnItemModeChanged);
}

void SinglePlayerMenuController::OnCreate() {
    // Replaces whatever an earlier screen left behind. The handlers and OnEnable rely on it, since
    // value() throws on an empty optional.
    settings.emplace();
}

// Each time, since the language may have changed.
void SinglePlayerMenuController::OnEnable() {
    // A copy: a row that is being set up tells of the values that it passes through.
    const SinglePlayerSettings shown = settings.value();
    lapCountSlider->Init(Texts::Of("SETTINGS_LAP_COUNT"), 1, RaceRequest::mostLaps, float(shown.lapCount), true);
    botCountSlider->Init(Texts::Of("SETTINGS_BOT_COUNT"), 1, RaceRequest::mostBots, float(shown.botCount), true);
    // The position in this list is the stored difficulty: medium, for example, is 1.
    difficultySelection->Init(
        Texts::Of("SETTINGS_DIFFICULTY"),
        {Texts::Of("DIFFICULTY_EASY"), Texts::Of("DIFFICULTY_MEDIUM"), Texts::Of("DIFFICULTY_HARD")}, shown.difficulty);
    itemModeSelection->Init(Texts::Of("SETTINGS_ITEM_MODE"), WeaponManager::Instance()->GetItemModeNames(),
                            itemModeSelection->CurrentSelection());
}

void SinglePlayerMenuController::OnLapCountChanged(float value) {
    settings.value().lapCount = RoundToInt(value);
}

void SinglePlayerMenuController::OnBotCountChanged(float value) {
    settings.value().botCount = RoundToInt(value);
}

void SinglePlayerMenuController::OnDifficultyChanged(int index) {
    settings.value().difficulty = index;
}

void SinglePlayerMenuController::OnItemModeChanged(int index) {
    // Index 0 is stored as an empty table; any other mode is turned into its drops right away.
    settings.value().itemDrops = index == 0 ? DropTable{} : WeaponManager::Instance()->GetItemDrops(index);
}
