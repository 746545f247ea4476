#pragma once

#include "backend/client/HttpRequest.h"
#include "engine/scene/Component.h"

#include <string>

class EmoteDisplay;
class Image;
class OpenTooltip;
class Text;
class VanityAction;

/// One of a tier's two chests. A press claims it, or tells why that can't be done yet.
class ZestPassBaseReward : public Component {
public:
    static void Describe(Description<ZestPassBaseReward>& d);

    void OnEnable() override { PlayEmote(); }

    void Initialize(int ofTier, const std::string& chest, bool enoughTokens);
    virtual bool IsClaimed() const = 0;
    /// The player may have it, once there are enough tokens.
    virtual bool IsAvailable() const = 0;
    bool CanClaim() const { return isReached && IsAvailable() && !IsClaimed(); }
    void OnButtonClick();

protected:
    virtual void BackendClaim(HttpCallback reply) const = 0;
    virtual void SetClaimed() const = 0;

    int tier = 0;

private:
    void ShowContents();
    void PlayEmote() const;
    void TryClaimReward();

    Ref<Image> sprite;
    Ref<Text> currencyAmount;
    /// For a chest with an emote of its own, in place of the picture.
    Ref<EmoteDisplay> emoteDisplay;
    Ref<OpenTooltip> toolTip;
    std::vector<Ref<SceneObject>> claimObjs, claimedObj;
    /// For as long as the tier isn't reached, or the pass isn't bought.
    Ref<SceneObject> lockImage;

    std::string chestId;
    Ref<VanityAction> emoteReward;
    bool isReached = false;
};

/// For everybody.
class ZestPassFreeReward : public ZestPassBaseReward {
public:
    static void Describe(Description<ZestPassFreeReward>& d);

    bool IsClaimed() const override;
    bool IsAvailable() const override { return true; }

protected:
    void BackendClaim(HttpCallback reply) const override;
    void SetClaimed() const override;
};

/// For who has bought the pass.
class ZestPassPremiumReward : public ZestPassBaseReward {
public:
    static void Describe(Description<ZestPassPremiumReward>& d);

    bool IsClaimed() const override;
    bool IsAvailable() const override;

protected:
    void BackendClaim(HttpCallback reply) const override;
    void SetClaimed() const override;
};

/// Shows the emote that the season's pass holds, and hides if there is none.
class ZestPassEmotePlayer : public Component {
public:
    static void Describe(Description<ZestPassEmotePlayer>& d);

    void OnEnable() override;

private:
    Ref<EmoteDisplay> emoteDisplay;
};

/// The chest behind the last tier, which may be claimed again and again.
class ZestPassBonusChestHelper : public Component {
public:
    static void Describe(Description<ZestPassBonusChestHelper>& d);

    void Refresh();
    void OnClaim();

private:
    Ref<Image> chestImage;
    Ref<Text> tokenText;
    std::vector<Ref<SceneObject>> claimObjs;
};
