#include "engine/describe/Types.h"
#include "garage/scene/GarageCameraController.h"
#include "garage/scene/GarageController.h"
#include "garage/scene/GarageDecoration.h"
#include "garage/scene/RotationController.h"

void AddGarageSceneTypes(Types& types) {
    types.Add<FakeGarageLight>();
    types.Add<GarageCameraController>();
    types.Add<GarageController>();
    types.Add<RotationController>();
    types.Add<SmoothRotationController>();
    types.Add<StateMoveController>();
}
