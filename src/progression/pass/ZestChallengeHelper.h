#pragma once

#include "progression/quests/ChallengeHelper.h"

class ZestPassTokenAnimation;

/// A challenge of the season pass. It pays pass tokens, which fly from its row.
class ZestChallengeHelper : public ChallengeHelper {
public:
    static void Describe(Description<ZestChallengeHelper>& d);

    void Initialize(const QuestData::QuestSlot& slot, int index) override;
    /// Asks first when the allowance would not pay all of it.
    void Claim() override;

private:
    void SendClaim();

    int tokens = 0;
    /// Shown while only owners of the pass may claim it.
    Ref<SceneObject> zestPassExclusiveArea;
    Ref<Image> icon;
    /// The tokens' start.
    Ref<SceneObject> tokenAnimationTarget;
};
