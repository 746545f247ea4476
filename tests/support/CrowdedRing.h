#pragma once

#include "support/ProvingGround.h"

/// Eight karts that weave, drift and bump round a walled, rolling ring of 50,000 triangles: the load on which the
/// driving model's speed is measured.
class CrowdedRing {
public:
    static constexpr int kartCount = 8;

    CrowdedRing();

    /// Before each step.
    void Steer();

    std::vector<TestKart> karts;

private:
    ProvingGround ground;
    int step = 0;
};
