#pragma once

#include "economy/slots/ChestSlotState.h"
#include "engine/animation/Ease.h"
#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "engine/time/DateTime.h"

#include <string>
#include <vector>

class CanvasGroup;
class ClipPlayer;
class Image;
class Sprite;
class Text;

/// One chest slot as the player sees it. `ChestSlotManager` tells it its state; it counts down by itself.
class ChestSlotVisualHelper : public Component {
public:
    static inline Event<> onChestLanded;

    static void Describe(Description<ChestSlotVisualHelper>& d);

    void OnLateFrame() override;
    void OnDisable() override;

    /// `chestTokens` is how many stars a filling slot lights.
    void SetVisualState(ChestSlotState state, const std::string& chestName = {}, int chestTokens = 0);
    ChestSlotState GetState() const { return currentState; }
    void SetChestWaitTime(int seconds);
    void SetOpenTime(DateTime time) { CanOpenTime = time; }
    /// In seconds; negative once the time has passed.
    double RemainingTime() const;
    int GetDiamondPrice() const;
    /// The chest drops into the slot.
    void PlaySpawnAnimation();
    /// Invites a tap on a waiting chest, if what the other slots are doing lets it start.
    void SetCanOpen(bool someUnlocking, bool someQueueing);

private:
    void ShowCountdown();
    /// The price, and in turns with it that an advertisement helps, too.
    void ShowChoices();
    void ShowTapHint(bool isShown);
    void PlayChestAnimation();
    void Play(std::string_view clip, bool loops);
    Routine Arrive();

    Ref<SceneObject> emptyRoot, fillingRoot, startUnlockRoot, unlockingRoot, queuingRoot, readyRoot;
    Ref<Image> ChestIcon;
    Ref<ClipPlayer> chestIconAnimation;
    std::vector<Ref<Image>> chestTokenStarImages;
    Ref<Sprite> activeStar, emptyStar;
    Ref<Text> chestTimeText, timerText, queueTimerText, diamondCostText, adTitleText;
    Ref<CanvasGroup> openNowHcGroup, openNowAdGroup;
    Ref<SceneObject> tapToOpenIndicator;
    Ref<Text> tapToText;
    std::string tapToUnlockLocalizationKey, tapToQueueLocalizationKey;
    float idleAnimationDelay = 2;
    Ease moveEaseType = Ease::OutElastic, scaleEaseType = Ease::OutElastic;
    float moveDuration = 1;

    ChestSlotState currentState = ChestSlotState::EMPTY;
    std::string currentChestName;
    DateTime CanOpenTime;
    int waitTime = 0;
    bool canOpen = false;
    std::string_view currentClip;
    RoutineHandle arrival;
};
