#pragma once

#include "backend/client/HttpRequest.h"
#include "progression/quests/ChallengeHelper.h"

class AdButton;
class Backend;
class CountdownTimer;

/// The row of a daily quest. After its reward has been claimed, it counts down to the quest that takes its place. For
/// a token and an advertisement the player gets that at once, or another quest for one that isn't finished.
class DailyChallengeHelper : public ChallengeHelper {
public:
    static void Describe(Description<DailyChallengeHelper>& d);

    void Initialize(const QuestData::QuestSlot& slot, int index) override;
    void Claim() override;

private:
    Routine AwaitNextQuest();
    void ShowReward(const QuestData::QuestSlot& slot);
    void SetUp(AdButton& adButton, std::string_view token, void (Backend::*call)(int, HttpCallback));

    /// The chest and the tokens that the quest pays.
    Ref<SceneObject> rewardRoot, tokensRoot;
    Ref<Image> rewardImage;
    /// Shows in place of the progress.
    Ref<SceneObject> waitingRoot, progressRoot;
    Ref<CountdownTimer> timerText;
    Ref<Image> icon;
    Ref<AdButton> skipTimerButton, rerollButton;

    DateTime nextQuestTime;
    RoutineHandle waiting;
};
