/*
 * Shows the charge of the start boost by playing one particle system per exhaust. Initialize
 * collects the systems, one group for each exhaust, and UpdateStartBoostValue turns a charge into
 * a stage whose number picks the system within each group. The limits between stages belong to
 * StartBoostController, which is reached through the UI and looked up again for as long as it is
 * missing.
 */
#include "presentation/karts/KartExhaustController.h"

#include "engine/render/Particles.h"
#include "engine/scene/SceneObject.h"
#include "race/ui/StartBoostController.h"
#include "race/ui/UIController.h"

namespace {

using BoostValue = KartExhaustController::BoostValue;

// The tests run upwards, so the limits must ascend. A charge equal to a limit already belongs to
// the higher stage.
BoostValue StageOf(float charge, const StartBoostController& limits) {
    if (charge < limits.smallBoostStart)
        return BoostValue::NoBoost;
    if (charge < limits.mediumBoostStart)
        return BoostValue::SmallBoost;
    if (charge < limits.largeBoostStart)
        return BoostValue::MediumBoost;
    return charge < limits.dangerPoint ? BoostValue::LargeBoost : BoostValue::DangerPoint;
}

} // namespace

void KartExhaustController::OnStart() {
    FindStartBoostController();
    UpdateStartBoostValue(0);
}

void KartExhaustController::FindStartBoostController() {
    if (const Ref<UIController>& display = UIController::Instance())
        startBoostController = display->GetStartBoostController();
}

void KartExhaustController::Initialize(const std::vector<Ref<SceneObject>>& parents) {
    exhaustGroups.clear();
    for (const Ref<SceneObject>& parent : parents) {
        // Children without particles take no place, so the order of the others decides which stage
        // each one shows.
        std::vector<Ref<Particles>>& group = exhaustGroups.emplace_back();
        for (const SceneObject* child : parent->ChildView())
            if (Ref<Particles> particles = child->Get<Particles>())
                group.push_back(std::move(particles));
    }
    StopEmit();
    PlayGroup(BoostValue::NoBoost);
}

void KartExhaustController::StopEmit() {
    for (const std::vector<Ref<Particles>>& group : exhaustGroups)
        for (const Ref<Particles>& particles : group)
            particles->Stop();
    currentBoostValue = BoostValue::NoBoost;
}

void KartExhaustController::PlayGroup(BoostValue boostValue) {
    // A stage that is already showing is left running, since calls come with every change of the
    // charge.
    if (currentBoostValue == boostValue)
        return;
    // StopEmit also resets the current stage, so the new one has to be stored after it.
    StopEmit();
    currentBoostValue = boostValue;
    const auto index = static_cast<std::size_t>(boostValue);
    for (const std::vector<Ref<Particles>>& group : exhaustGroups)
        if (index < group.size())
            group[index]->Play();
}

// A call that finds no controller is spent on the search, and its value is not shown.
void KartExhaustController::UpdateStartBoostValue(float value) {
    if (startBoostController)
        PlayGroup(StageOf(value, *startBoostController));
    else
        FindStartBoostController();
}
