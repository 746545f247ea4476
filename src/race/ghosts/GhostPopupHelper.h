#pragma once

#include "engine/scene/Component.h"

#include <memory>

class AnimatedButton;
class HighscoreItem;
class TrackDef;

/// The popup of a leaderboard's entry, which offers to watch its ghost or to race against it.
class GhostPopupHelper : public Component {
public:
    static void Describe(Description<GhostPopupHelper>& d);

    void OnDisable() override { cancelRequest = true; }

    void SetData(std::shared_ptr<HighscoreItem> entry);
    void OnWatchButton();
    void OnRaceButton();
    void OnProfileButton();

    Ref<AnimatedButton> watchButton, raceButton, profileButton;

private:
    void ToggleButtons(bool interactable);
    /// `then` gets the ghost's track, unless the player has gone on or the ghost is of no use.
    void FetchGhost(Function<void(const TrackDef&)> then);

    std::shared_ptr<HighscoreItem> leaderboardData;
    bool cancelRequest = false;
};
