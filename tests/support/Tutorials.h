#pragma once

#include "engine/documents/Settings.h"

/// The player has had all the tutorials and prompts that come once, so that none gets in a test's way.
inline void MarkTutorialsSeen() {
    for (const char* key : {"tutorial_adventure_shown", "tutorial_shop_shown", "tutorial_trophy_road_shown",
                            "tutorial_enter_a_team_shown", "tutorial_custom_shown", "tutorial_time_trial_shown",
                            "chest_open_garage_tutorial", "REVIEW_POPUP_DISPLAYED"})
        Settings::Set(key, 1);
    // In the year 9999.
    Settings::Set("NextZestPassPopupTime", "3155378975999999999");
}
