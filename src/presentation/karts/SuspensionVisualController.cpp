#include "presentation/karts/SuspensionVisualController.h"

#include "core/FrameDistributor.h"
#include "engine/describe/Description.h"
#include "kart/data/KartDef.h"
#include "presentation/karts/KartVisibilityController.h"

void SuspensionVisualController::Describe(Description<SuspensionVisualController>& d) {
    d.Field("startPoint", &SuspensionVisualController::startPoint);
    d.Field("endPoint", &SuspensionVisualController::endPoint);
    d.Field("length", &SuspensionVisualController::length);
}

void SuspensionVisualController::OnCreate() {
    scale = transform->LocalScale();
}

void SuspensionVisualController::OnStart() {
    kartVisibility = InParents<KartDef>()->InChildren<KartVisibilityController>();
    Stretch();
    if (const Ref<FrameDistributor>& distributor = FrameDistributor::Instance())
        distributor->AddLateUpdateMethod(this, &SuspensionVisualController::UpdateVisuals, 2);
}

void SuspensionVisualController::UpdateVisuals() {
    if (kartVisibility->isVisible && kartVisibility->playerDistance <= KartVisibilityController::detailDistance)
        Stretch();
}

void SuspensionVisualController::Stretch() {
    const Vec3 span = endPoint->Position() - startPoint->Position();
    transform->SetPose(startPoint->Position() + span * 0.5f, LookRotation(span));
    transform->SetLocalScale(scale.WithZ(Length(span) / length));
}
