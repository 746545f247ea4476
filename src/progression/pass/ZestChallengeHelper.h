#pragma once

#include "progression/quests/ChallengeHelper.h"

class ZestPassTokenAnimation;

/// A challenge of the season pass. It pays pass tokens, which fly from its row.
class ZestChallengeHelper : public ChallengeHelper {
public:
    static void Describe(Description<ZestChallengeHelper>& d);

    void Initialize(const QuestData::QuestSlot& slot, int index) override;
    void Claim() override;

private:
    /// Shown while only owners of the pass may claim it.
    Ref<SceneObject> zestPassExclusiveArea;
    Ref<Image> icon;
    /// The tokens' start.
    Ref<SceneObject> tokenAnimationTarget;
};
