#pragma once

#include "core/SingletonBehaviour.h"

struct SharedChestDrop;

/// Invites the player to the game's community, once, and gives a chest to who comes back from there. It offers nothing
/// while the game data has no link.
class SocialManager : public SingletonBehaviour<SocialManager> {
public:
    static bool CanShowDiscordPopup();
    void ShowDiscordPopup();
    /// The way there from the settings.
    void PressDiscordButton();

    static bool HasJoinedDiscord();
    /// The first thing in the chest.
    static SharedChestDrop GetDiscordJoinReward();
    /// "240", and the picture of the coin.
    static std::string RewardText();

private:
    void OpenDiscordLink() const;
    void GetDiscordReward();
};
