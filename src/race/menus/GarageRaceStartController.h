#pragma once

#include "engine/scene/Component.h"

/// Shows the garage's button for going on only when the garage was opened on the way to something.
class GarageRaceStartController : public Component {
public:
    static void Describe(Description<GarageRaceStartController>& d);

    void OnEnable() override;

private:
    Ref<SceneObject> startRoot;
};
