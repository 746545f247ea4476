#pragma once

#include "engine/assets/Asset.h"

#include <string>

class Sprite;

/// A gesture that a standing driver makes in the line-up or on the podium, with a speech bubble.
class EmoteDef : public Asset {
public:
    static void Describe(Description<EmoteDef>& d);

    /// Also the state of the rig's Animator.
    std::string emoteID;
    /// The key of what the bubble says.
    std::string emoteText;
    Ref<Sprite> emoteIcon;
};
