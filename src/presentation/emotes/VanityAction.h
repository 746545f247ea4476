#pragma once

#include "engine/assets/Asset.h"

#include <string>

class SceneObject;
class Sprite;

enum class VanityType { EMOTE };

/// An emote that a driver can show to the others.
class VanityAction : public Asset {
public:
    static void Describe(Description<VanityAction>& d);

    /// Whether the player owns it.
    bool IsUnlocked() const;

    VanityType ActionType = VanityType::EMOTE;
    std::string Id;
    /// The still picture, for the choice and the map.
    Ref<Sprite> ActionSprite;
    /// The moving one, with an Animator that knows the trigger.
    Ref<SceneObject> EmoteTemplate;
    std::string AnimationTriggerName;
    /// Seconds that displays keep it up.
    float ActionDuration = 3;
    bool AlwaysUnlocked = false;
};
