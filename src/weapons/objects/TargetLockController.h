#pragma once

#include "engine/scene/Component.h"

class Image;

/// The race display's warning that a rocket is locked on the player: an image that flickers red and white.
class TargetLockController : public Component {
public:
    static void Describe(Description<TargetLockController>& d);

    void OnFrame() override;

    void ShowTargetLock();
    void HideTargetLock();

    Ref<Image> targetLockImage;
    /// Seconds for one red and one white.
    float flickerTime = 0.25f;

private:
    float flickerTimer = 0;
};
