#pragma once

#include "engine/scene/Component.h"

#include <string>
#include <vector>

class Image;
class Sprite;

/// A picture of the next reward on the home screen, such as the marker on the header's bar. It leads to that step of
/// the trophy road.
class ProfileAreaReward : public Component {
public:
    static void Describe(Description<ProfileAreaReward>& d);

    void Show(int rank, const Ref<Sprite>& picture);
    void GoToReward();

    int RewardRank = 0;

private:
    void OnMenuStateChanged(const std::string& menuState);

    std::vector<Ref<Image>> images;
};
