#pragma once

#include "engine/scene/Component.h"

class FillImage;
class LocalizedText;
class Sprite;

/// Presents the track that the player's trophies have unlocked last.
class TrackUnlockedMenuController : public Component {
public:
    static void Describe(Description<TrackUnlockedMenuController>& d);

    void OnEnable() override;

private:
    Ref<LocalizedText> trackName;
    Ref<FillImage> trackIcon;
    Ref<Sprite> mirroredIcon;
};
