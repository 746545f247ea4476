#include "race/core/TrackMirroringController.h"

#include "engine/render/Camera.h"
#include "engine/render/Render.h"
#include "engine/scene/SceneObject.h"

// Each frame anew, since the field of view keeps changing.
void TrackMirroringController::OnLateFrame() {
    if (!mirrored)
        return;
    const Ref<Camera> camera = Get<Camera>();
    camera->ResetProjection();
    camera->SetProjection(camera->Projection() * Matrix::Scaling({-1, 1, 1}));
}

void TrackMirroringController::OnBeforeRender() {
    Render::invertCulling = mirrored;
}

void TrackMirroringController::OnAfterRender() {
    Render::invertCulling = false;
}
