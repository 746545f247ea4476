#pragma once

#include "engine/scene/Component.h"

class Image;
class Text;
class ZestPassFreeReward;
class ZestPassPremiumReward;
struct SharedZestPassReward;

/// One tier on the season pass's track: its number, its two rewards, and its piece of the road between the tiers.
class ZestPassRewardHelper : public Component {
public:
    static void Describe(Description<ZestPassRewardHelper>& d);

    /// `tokenAmount` is what the tier takes beyond the one before it, as the bar above the track counts.
    void Initialize(int tier, int tokenAmount, const SharedZestPassReward& reward, int tokens);
    bool CanClaim() const;
    void SetFill(float share);
    /// Rows beyond the edges of the screen needn't be drawn.
    void SetInSight(bool inSight);

private:
    Ref<SceneObject> rootObject;
    Ref<Text> positionText, tokenText;
    Ref<Image> fillImage;
    Ref<SceneObject> reachedMark;
    Ref<ZestPassFreeReward> freeReward;
    Ref<ZestPassPremiumReward> premiumReward;
};
