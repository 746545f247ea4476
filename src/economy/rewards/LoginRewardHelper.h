#pragma once

#include "engine/scene/Component.h"

#include <string>

class Image;
class Text;

/// Remembers the reward that a login brought, until it has been shown.
class LoginRewardHelper {
public:
    /// Empty when there is none.
    static std::string ReceivedLoginReward();
    static bool HasLoginReward() { return !ReceivedLoginReward().empty(); }
    /// An empty id leaves the stored one in place.
    static void SetReceivedLoginReward(const std::string& rewardId);
    static void ShowReceivedLoginReward();
};

/// Tells about a reward that the player has been given already.
class LoginRewardPopupHelper : public Component {
public:
    static void Describe(Description<LoginRewardPopupHelper>& d);

    void ShowLoginReward(std::string_view rewardId);

private:
    Ref<Image> rewardImage;
    Ref<Text> headerField, subHeaderField;
};
