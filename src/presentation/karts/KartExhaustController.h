#pragma once

#include "engine/scene/Component.h"

#include <vector>

class Particles;
class StartBoostController;

/// What comes out of a kart's exhausts on the grid: it shows how far the start boost is charged.
class KartExhaustController : public Component {
public:
    /// Also the place of the system to play among those of each exhaust.
    enum class BoostValue { NoBoost, SmallBoost, MediumBoost, LargeBoost, DangerPoint };

    void OnStart() override;

    void Initialize(const std::vector<Ref<SceneObject>>& parents);
    void StopEmit();
    void PlayGroup(BoostValue boostValue);
    void UpdateStartBoostValue(float value);

private:
    void FindStartBoostController();

    std::vector<std::vector<Ref<Particles>>> exhaustGroups;
    Ref<StartBoostController> startBoostController;
    BoostValue currentBoostValue = BoostValue::NoBoost;
};
