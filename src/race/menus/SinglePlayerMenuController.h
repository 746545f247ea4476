#pragma once

#include "engine/scene/Component.h"
#include "weapons/drops/DropTable.h"

#include <optional>

class SelectionSettingController;
class SliderSettingController;

/// What the player has chosen for an offline race against computer drivers.
struct SinglePlayerSettings {
    int lapCount = 3;
    int botCount = 5;
    /// From 0, easy, to 2, hard.
    int difficulty = 0;
    /// Empty for the game data's table.
    DropTable itemDrops{};
};

/// The screen that sets up such a race. It leaves the settings where the race finds them.
class SinglePlayerMenuController : public Component {
public:
    /// Nothing until somebody has chosen.
    static inline std::optional<SinglePlayerSettings> settings;

    static void Describe(Description<SinglePlayerMenuController>& d);

    void OnCreate() override;
    void OnEnable() override;

    void OnLapCountChanged(float value);
    void OnBotCountChanged(float value);
    void OnDifficultyChanged(int index);
    void OnItemModeChanged(int index);

private:
    Ref<SliderSettingController> lapCountSlider, botCountSlider;
    Ref<SelectionSettingController> difficultySelection, itemModeSelection;
};
