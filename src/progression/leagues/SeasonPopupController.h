#pragma once

#include "engine/scene/Component.h"

class Image;
class Text;

/// Tells what a season is, how long this one still lasts, and by which league the player's chest will go.
class SeasonPopupController : public Component {
public:
    static void Describe(Description<SeasonPopupController>& d);

    void OnEnable() override;

private:
    Routine KeepTimeFresh();

    Ref<Text> subHeaderText, rankText;
    Ref<Image> rankImage;
};
