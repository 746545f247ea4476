#include "presentation/karts/ShadowTarget.h"

#include "engine/render/ProjectedShadow.h"
#include "engine/scene/SceneObject.h"

void ShadowTarget::Initialize(const Ref<Transform>& projectorTransform) {
    projectorTransform->Get<ProjectedShadow>()->AddTarget(Get<MeshRenderer>());
}
