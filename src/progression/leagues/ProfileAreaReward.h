#pragma once

#include "engine/scene/Component.h"

#include <string>
#include <vector>

class Image;

/// The marker of the next reward on the bar in the home screen's header. It leads to that step of the trophy road.
class ProfileAreaReward : public Component {
public:
    static void Describe(Description<ProfileAreaReward>& d);

    void GoToReward();

    /// The header sets both.
    std::vector<Ref<Image>> images;
    int RewardRank = 0;

private:
    void OnMenuStateChanged(const std::string& menuState);
};
