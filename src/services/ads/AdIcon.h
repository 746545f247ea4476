#pragma once

#include "engine/scene/Component.h"

class Sprite;

/// Shows on its image whether the player still has advertisements.
class AdIcon : public Component {
public:
    static void Describe(Description<AdIcon>& d);
    void OnEnable() override;
    void OnDisable() override;

private:
    void Refresh();

    Ref<Sprite> adsOnSprite, adsOffSprite;
};
