#pragma once

#include "engine/scene/Component.h"

/// Looks down on the whole track for one frame, under the picture of the other cameras, so that all of it has been
/// drawn once before the race needs it. Then it removes itself.
class ScenePrepareCamera : public Component {
public:
    void OnStart() override;
    void OnLateFrame() override;

private:
    bool rendered = false;
};
