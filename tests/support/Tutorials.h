#pragma once

#include "core/StoredTime.h"
#include "engine/documents/Settings.h"
#include "engine/time/Time.h"

/// The player has had all the tutorials and prompts that come once, so that none gets in a test's way.
inline void MarkTutorialsSeen() {
    for (const char* key : {"tutorial_adventure_shown", "tutorial_shop_shown", "tutorial_trophy_road_shown",
                            "tutorial_enter_a_team_shown", "tutorial_custom_shown", "tutorial_time_trial_shown",
                            "chest_open_garage_tutorial", "REVIEW_POPUP_DISPLAYED"})
        Settings::Set(key, 1);
    StoredTime::Set("NextZestPassPopupTime", Time::UtcNow().AddSeconds(7 * 24 * 3600));
}
