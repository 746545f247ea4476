#pragma once

#include "core/SingletonBehaviour.h"

#include <string>

class Image;
class Text;

/// The home screen. Whenever it appears it shows where the player stands, and brings up the most pressing of the
/// things that want attention. It goes with the menu's scene.
class MultiplayerMenuController : public SingletonBehaviour<MultiplayerMenuController> {
public:
    static void Describe(Description<MultiplayerMenuController>& d);

    bool DontDestroy() const override { return false; }
    void OnEnable() override;
    void OnDisable() override;

    /// Does again what it does when it appears.
    void Enable();
    /// Opens the screen of a league that has just been reached. False if there is none.
    bool CheckNewLeague();

    void OnQuestButton();
    void OnLeaderboardButton();
    void OnSettingsButton();
    void OnTimetrialButton();
    void OnTeamsButton();

private:
    void ShowLeague();
    void ShowNextReward();
    Routine OfferDownload();

    Ref<Text> playerName, leagueName;
    Ref<Image> leagueIcon;
    Ref<Text> leagueIconRank;
    Ref<Image> nextReward, rewardProgress;
    Ref<Text> rewardTrophies;
    /// One shows on the way to the next reward, the other when it can be claimed.
    Ref<SceneObject> normalRoot, claimRoot;
    Ref<SceneObject> timeTrialButton;
};
