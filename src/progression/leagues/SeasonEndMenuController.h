#pragma once

#include "engine/scene/Component.h"

class Animator;
class CanvasGroup;
class Image;
class ParticleSystemUI;
class RectTransform;
class Text;

/// Shows how the season has ended for the player: the trophies that were taken back fly away, and a chest stays.
class SeasonEndMenuController : public Component {
public:
    static void Describe(Description<SeasonEndMenuController>& d);

    void OnEnable() override;

    void OnTap() { isTapped = true; }
    void OnClaimPressed();

private:
    void ShowLeagues();
    Routine PlayAnimation();
    Routine WaitForAnimationEnd();
    Routine FlyTrophies();
    Routine CountTrophies();
    Routine TurnIntoChest();

    /// By its triggers "SpreadNewRank", "BumpNewRank", "SpreadSeasonChest" and "FadeInClaimButton".
    Ref<Animator> animator;
    Ref<SceneObject> trophyTemplate;
    Ref<RectTransform> rankSequenceStart, rankSequenceTarget;
    Ref<CanvasGroup> oldSeasonRankCanvasGroup, chestCanvasGroup, claimButtonCanvasGroup;
    Ref<Text> seasonText;
    Ref<Text> oldRankText, oldLeagueNumberText, newRankText, newLeagueNumberText;
    Ref<Image> oldRankImage, newRankImage;
    Ref<Image> rewardChestImage;
    Ref<Text> rewardTierText;
    Ref<ParticleSystemUI> explosionParticles;
    Ref<SceneObject> tapToContinue;
    float explosionFadeSpeed = 0.15f;
    float waitTimeBeforeExplosion = 1;

    bool isTapped = false;
};
