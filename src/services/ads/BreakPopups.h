#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"

class Image;
class LocalizedText;
class Sprite;
class Text;

/// Offers an advertisement with a reward between two races. It begins by itself unless the player declines.
class RewardedInterstitialPopupHelper : public Component {
public:
    static inline Event<> OnRewardedInterstitialAdDeclined;

    static void Describe(Description<RewardedInterstitialPopupHelper>& d);

    void OnEnable() override;

    void DeclineRewardedInterstitial();
    /// For who doesn't want to wait for the countdown. It brings the same reward.
    void SkipToRewardedVideo();
    void ShowNoAds();

private:
    Routine DisplayTimerAndShowAd();
    void Close();

    Ref<Text> timer;
    Ref<Image> timerRing;
    Ref<LocalizedText> words;
    /// A chest, or coins while there is no slot for one.
    Ref<Image> prize;
    Ref<Sprite> chestSprite, coinSprite;
};

/// Announces an advertisement without a reward between two races, and goes when that is over.
class InterstitialPopupHelper : public Component {
public:
    void OnEnable() override { Start(ShowAd()); }

private:
    Routine ShowAd();
};

/// Sells a game without advertisements.
class NoAdsPopupHelper : public Component {
public:
    static void Describe(Description<NoAdsPopupHelper>& d);
    void OnEnable() override;
    void BuyProduct();

private:
    /// Stays empty while the store is closed.
    Ref<Text> priceText;
};
