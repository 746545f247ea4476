#pragma once

#include "engine/math/Vectors.h"
#include "engine/scene/Component.h"

#include <vector>

class Particles;

/// The sparks at a kart's rear tyres, whose colour tells how far a drift has charged its boost.
class DriftParticleHelper : public Component {
public:
    enum class Side { BOTH, LEFT, RIGHT };

    struct DriftParticlePair {
        static void Describe(Description<DriftParticlePair>& d);

        void Emit() const;

        /// A flash when the stage is reached; may be empty.
        Ref<Particles> OneTime;
        /// The sparks. The systems below it are their light: short bursts, played again for as long as sparks fly.
        Ref<Particles> Constant;
    };

    static void Describe(Description<DriftParticleHelper>& d);

    void SetActive(bool active, Side side);
    void SetPosition(Side side, Vec3 position);
    void Emit(int index);

    /// One pair for each stage.
    std::vector<DriftParticlePair> leftParticles, rightParticles;
    Ref<SceneObject> leftParent, rightParent;

private:
    int lastIndex = 0;
};
