#pragma once

#include "core/SingletonBehaviour.h"
#include "engine/base/Event.h"

class Animator;
class ChestSlotManager;
class Image;
class Particles;
class ProfileAreaReward;
class ProfileItem;
class Text;

/// The home screen. Whenever it appears it shows where the player stands, brings up the most pressing of the things
/// that want attention, and flies in the trophies that were won meanwhile. It goes with the menu's scene.
class MultiplayerMenuController : public SingletonBehaviour<MultiplayerMenuController> {
public:
    /// With false when the last trophy has landed, and with true when none had to fly.
    static inline Event<bool> OnTrophyAnimationFinished;

    static void Describe(Description<MultiplayerMenuController>& d);

    bool DontDestroy() const override { return false; }
    void OnAwake() override;
    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;

    /// Does again what it does when it appears.
    void Enable();
    /// Opens the screen of a league or track that has just been reached, once its trophies have been shown. False if
    /// not.
    bool CheckNewLeague();
    void PlayTrophyGainAnimation(int oldTrophies, int newTrophies);

    /// Opens the trophy road, and goes to the reward if one waits: it may lie far behind the player.
    void OnRoadButton();
    void OnQuestButton();
    void OnLeaderboardButton();
    void OnSettingsButton();
    void OnStarterBundleButton();
    void OnTimetrialButton();
    void OnTeamsButton();

    Ref<ChestSlotManager> chestManager;
    /// A season's end has been shown since the menu's scene began. It advertises the pass by itself.
    bool zestPassPopupShowed = false;

private:
    void OnBackendUpdate();
    void OnCalendarReceived();
    /// All that home says by itself comes this way: what has been won lands, a new league is shown, and only then comes
    /// the notice. If a popup or an ad shows before, or the player goes on meanwhile, it is left to the next visit.
    void Speak();
    Routine SpeakWhileOpen();
    /// False if trophies will fly, or do.
    bool IsProfileUpToDate() const;
    void ShowNextReward(int trophies);
    void ShowModes();
    void ShowStarterBundle();
    Routine OfferDownload();
    /// What the tutorial is to teach about a first cup's chest in the first slot; 0 for nothing.
    int FirstChestLesson() const;
    /// If the server was away at the cup's end, its last chest comes when the player is home already.
    void TeachLateChest();
    void OnTrophyLanded(int trophies, bool isLast);
    /// Points out the quests that can be claimed, and then the next reward.
    Routine StartAnimations();

    Ref<ProfileItem> profileItem;
    Ref<Animator> questIndicator;
    Ref<ProfileAreaReward> nextReward;
    Ref<Image> rewardProgress;
    Ref<Text> rewardTrophies;
    /// One shows on the way to the next reward, the other when it can be claimed.
    Ref<SceneObject> normalRoot, claimRoot;
    Ref<SceneObject> timeTrialButton, starterBundleButton;
    /// Tells which race the race button starts.
    Ref<Text> raceCaption;
    Ref<SceneObject> trophyGainEffectTweenPrefab, trophyGainEffectsParent, trophyExplosionTarget;
    Ref<Particles> particle;

    /// What is to be said next, or null.
    void (*notice)() = nullptr;
    /// What this visit has taught about a chest.
    int chestLesson = 0;
    float updateTimer = 0;
};
