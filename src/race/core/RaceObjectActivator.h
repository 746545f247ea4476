#pragma once

#include "engine/scene/Component.h"

class LapCheck;

/// In the races of the first cup, switches pick-ups on or off once the player has come far enough, so that a beginner
/// meets one new thing at a time.
class RaceObjectActivator : public Component {
public:
    enum class TargetState { ENABLE, DISABLE };

    static void Describe(Description<RaceObjectActivator>& d);

    void OnStart() override;
    void OnFrame() override;

    void EnableItems(bool enable);

    /// The pick-ups and tutorial triggers below it are switched.
    Ref<SceneObject> itemBoxRoot;
    /// The race progress at which they get `targetState`; until then they have the other.
    float targetT = 0;
    TargetState targetState = TargetState::ENABLE;
    std::vector<Ref<SceneObject>> otherObjects;

private:
    std::vector<Ref<SceneObject>> targets;
    Ref<LapCheck> playerLapCheck;
};
