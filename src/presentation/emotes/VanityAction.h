#pragma once

#include "engine/assets/Asset.h"

#include <string>

class Sprite;

/// An emote that a driver can show to the others.
class VanityAction : public Asset {
public:
    static void Describe(Description<VanityAction>& d);

    std::string Id;
    Ref<Sprite> ActionSprite;
    /// Seconds that displays keep it up.
    float ActionDuration = 3;
};
