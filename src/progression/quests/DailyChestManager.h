#pragma once

#include "engine/scene/Component.h"
#include "progression/quests/DailyChestController.h"

#include <vector>

class CountdownTimer;
class Image;

/// One of the daily chests as the player sees it.
class DailyChestVisualHelper : public Component {
public:
    static void Describe(Description<DailyChestVisualHelper>& d);

    void Show(int slot);

private:
    /// One of these shows.
    Ref<SceneObject> claimableRoot, claimedRoot, waitingRoot, unavailableRoot;
    Ref<Image> chestIcon;
    Ref<CountdownTimer> timerText;
};

/// Shows the three daily chests and claims the one that is due.
class DailyChestManager : public Component {
public:
    static void Describe(Description<DailyChestManager>& d);

    void OnEnable() override { Start(KeepFresh()); }

    void OnSlotButtonPressed(int slot);

private:
    Routine KeepFresh();

    std::vector<Ref<DailyChestVisualHelper>> dailyChestVisualHelpers;
};
