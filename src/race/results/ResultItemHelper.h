#pragma once

#include "engine/scene/Component.h"

#include <vector>

class EmoteBubble;
class Image;
class NameColorer;
class Player;
class RectTransform;
class Sprite;
class Text;
struct RaceResult;

/// One driver's row in the standings.
class ResultItemHelper : public Component {
public:
    static void Describe(Description<ResultItemHelper>& d);

    void SetData(const RaceResult& result);

    /// All that slides in.
    Ref<RectTransform> moveRoot;
    Ref<SceneObject> playerBackground, otherPlayerBackground;
    Ref<Image> positionImage;
    /// For the first three, and for all others.
    std::vector<Ref<Sprite>> positionSprites;
    Ref<Text> position, name, time, lapTimes, levelText;
    Ref<NameColorer> nameColorer;
    Ref<Image> kartImage;
    Ref<EmoteBubble> emoteBubble;

    /// What ranked races pay. The tokens' text is shown and hidden with its parent.
    Ref<SceneObject> rankRoot, chestContainer;
    Ref<Text> rankText, deltaText, passTokensGainedText;

private:
    void ShowTimes(const RaceResult& result);
    void ShowDriver(const Player& player);
    void ShowRankChange(const RaceResult& result);
};
