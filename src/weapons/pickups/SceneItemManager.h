#pragma once

#include "engine/scene/Component.h"

class FlyingCollectable;

/// Keeps those pick-ups of a track that the game type has a use for, and steps them.
class SceneItemManager : public Component {
public:
    void OnCreate() override;
    void OnLateFrame() override;

private:
    std::vector<Ref<FlyingCollectable>> pickUps;
};
