#include "presentation/karts/ShadowTarget.h"

#include "engine/render/ProjectedShadow.h"
#include "engine/scene/SceneObject.h"

void ShadowTarget::Initialize(const Ref<Transform>& projectorTransform) {
    if (projector)
        projector->RemoveTarget(Get<MeshRenderer>());
    projector = projectorTransform->Get<ProjectedShadow>();
    projector->AddTarget(Get<MeshRenderer>());
}
