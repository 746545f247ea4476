#include "engine/describe/Types.h"
#include "race/camera/CameraFollowController.h"
#include "race/camera/CameraPathHelper.h"
#include "race/camera/CameraPositionsGenerator.h"
#include "race/camera/ResultsCameraController.h"
#include "race/camera/ScenePrepareCamera.h"

void AddRaceCameraTypes(Types& types) {
    // After the karts, so that it follows where they are and not where they were.
    types.Add<CameraFollowController>().Order(Pass::Fixed, 100);
    types.Add<CameraPathHelper>();
    types.Add<CameraPathSet>();
    types.Add<CameraPositionsGenerator>();
    types.Add<ResultsCameraController>();
    types.Add<ScenePrepareCamera>();
}
