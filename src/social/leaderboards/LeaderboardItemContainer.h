#pragma once

#include "core/widgets/InfiniteScrollContent.h"
#include "engine/math/Color.h"

#include <memory>

class HighscoreItem;
class Image;
class Text;

/// The row of a leaderboard: place, name, and time or trophies.
class LeaderboardItemContainer : public InfiniteScrollContainer<std::shared_ptr<HighscoreItem>> {
public:
    static void Describe(Description<LeaderboardItemContainer>& d);

    void SetData(const std::shared_ptr<HighscoreItem>& entry) override;
    /// Offers the entry's ghost.
    void OnClick();
    /// Opens the entry's profile.
    void OnClickTopPlayer();

private:
    Ref<Text> position, name, time;
    Ref<Image> positionImage, bgImage;
    /// By place, from 0. The last is that of all others.
    std::vector<Color> positionColors;
    Color playerTint, otherTint;
    std::shared_ptr<HighscoreItem> data;
};

class LeaderboardContent : public InfiniteScrollContent<std::shared_ptr<HighscoreItem>> {};
