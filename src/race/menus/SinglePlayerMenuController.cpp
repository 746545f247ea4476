#include "race/menus/SinglePlayerMenuController.h"

#include "engine/describe/Description.h"
#include "engine/interface/controls/Slider.h"
#include "engine/interface/text/LocalizedText.h"
#include "engine/interface/text/Text.h"
#include "race/core/RaceRequest.h"
#include "weapons/core/WeaponManager.h"

#include <array>

namespace {

constexpr std::array difficultyKeys{"DIFFICULTY_EASY", "DIFFICULTY_MEDIUM", "DIFFICULTY_HARD"};

int Wrapped(std::ptrdiff_t index, std::ptrdiff_t count) {
    return static_cast<int>((index % count + count) % count);
}

} // namespace

void SinglePlayerMenuController::Describe(Description<SinglePlayerMenuController>& d) {
    using Self = SinglePlayerMenuController;
    d.Field("lapCountSlider", &Self::lapCountSlider);
    d.Field("botCountSlider", &Self::botCountSlider);
    d.Field("lapCountLabel", &Self::lapCountLabel);
    d.Field("botCountLabel", &Self::botCountLabel);
    d.Field("difficultySelection", &Self::difficultySelection);
    d.Field("itemModeSelection", &Self::itemModeSelection);
    d.Method("OnLapCountChanged", &Self::OnLapCountChanged);
    d.Method("OnBotCountChanged", &Self::OnBotCountChanged);
    d.Method("StepDifficulty", &Self::StepDifficulty);
    d.Method("StepItemMode", &Self::StepItemMode);
}

void SinglePlayerMenuController::OnStart() {
    const SinglePlayerSettings defaults;
    settings = defaults;
    lapCountSlider->SetRange(1, RaceRequest::mostLaps);
    botCountSlider->SetRange(1, RaceRequest::mostBots);
    lapCountSlider->SetValue(defaults.lapCount);
    botCountSlider->SetValue(defaults.botCount);
    OnDifficultyChanged(defaults.difficulty);
    OnItemModeChanged(0);
}

void SinglePlayerMenuController::OnLapCountChanged(float value) {
    settings.value().lapCount = static_cast<int>(Round(value));
    lapCountLabel->SetText(std::to_string(settings->lapCount));
}

void SinglePlayerMenuController::OnBotCountChanged(float value) {
    settings.value().botCount = static_cast<int>(Round(value));
    botCountLabel->SetText(std::to_string(settings->botCount));
}

void SinglePlayerMenuController::OnDifficultyChanged(int index) {
    difficultySelection->SetKey(difficultyKeys.at(index));
    settings.value().difficulty = index;
}

void SinglePlayerMenuController::OnItemModeChanged(int index) {
    const WeaponsMode& mode = WeaponManager::Instance()->weaponsModes.at(index);
    itemMode = index;
    itemModeSelection->SetKey(mode.localization);
    settings.value().itemDrops = index == 0 ? DropTable{} : mode.itemList;
}

void SinglePlayerMenuController::StepDifficulty(int steps) {
    OnDifficultyChanged(Wrapped(settings.value().difficulty + steps, std::ssize(difficultyKeys)));
}

void SinglePlayerMenuController::StepItemMode(int steps) {
    OnItemModeChanged(Wrapped(itemMode + steps, std::ssize(WeaponManager::Instance()->weaponsModes)));
}
