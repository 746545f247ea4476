/*
 * Shows the sparks of a drift on both sides of the kart. `Emit` picks the pair of particle systems
 * for a stage and throws one burst left and right, with a flash when the stage differs from the
 * last. The parents are switched and moved separately.
 */
#include "presentation/karts/DriftParticleHelper.h"

#include "engine/describe/Description.h"
#include "engine/render/Particles.h"
#include "engine/scene/SceneObject.h"

void DriftParticleHelper::DriftParticlePair::Describe(Description<DriftParticlePair>& d) {
    d.Field("OneTime", &DriftParticlePair::OneTime);
    d.Field("Constant", &DriftParticlePair::Constant);
}

void DriftParticleHelper::DriftParticlePair::Emit() const {
    Constant->Emit(3);
    Constant->Play();
}

void DriftParticleHelper::Describe(Description<DriftParticleHelper>& d) {
    d.Field("leftParticles", &DriftParticleHelper::leftParticles);
    d.Field("rightParticles", &DriftParticleHelper::rightParticles);
    d.Field("leftParent", &DriftParticleHelper::leftParent, Mark::Required);
    d.Field("rightParent", &DriftParticleHelper::rightParent, Mark::Required);
}

// Each test shuts out just the opposite side, so `BOTH` passes the two of them.
void DriftParticleHelper::SetActive(bool active, Side side) {
    if (side != Side::RIGHT)
        leftParent->SetActive(active);
    if (side != Side::LEFT)
        rightParent->SetActive(active);
}

// Takes `LEFT` or `RIGHT`; `BOTH` would move the right parent alone.
void DriftParticleHelper::SetPosition(Side side, Vec3 position) {
    (side == Side::LEFT ? leftParent : rightParent)->transform->SetPosition(position);
}

void DriftParticleHelper::Emit(int index) {
    // With three stages, an index of 5 becomes 2 and one of -1 becomes 0. Both lists need a pair
    // for the stage, as `at` throws when there is none.
    const int stage = Clamp(index, 0, static_cast<int>(leftParticles.size()) - 1);
    const DriftParticlePair& left = leftParticles.at(stage);
    const DriftParticlePair& right = rightParticles.at(stage);
    // The stage is remembered even if it has no flash. `lastIndex` begins at 0, so the first burst
    // of stage 0 does not flash. The left pair answers for both: if it has a flash, the right one
    // must have it too.
    if (std::exchange(lastIndex, stage) != stage && left.OneTime) {
        left.OneTime->Play();
        right.OneTime->Play();
    }
    left.Emit();
    right.Emit();
}
