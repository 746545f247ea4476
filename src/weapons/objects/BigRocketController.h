#pragma once

#include "weapons/objects/RocketController.h"

/// A rocket that passes everybody but the leader, and whose blast takes all who are near. The device that drives the
/// leader sets it off; the others only let their copy go.
class BigRocketController : public RocketController {
public:
    void OnDestroy() override;

protected:
    void OnSpawn() override;
    void Expire() override;
    bool IsWorthHunting(const LapCheck& other) const override;
    void CheckHit(SceneObject& target) override;
    int& MissilesOnPlayer() const override;

private:
    void Explode(const SceneObject& target);
};
