#include "engine/describe/Types.h"
#include "presentation/environment/FollowPosition.h"
#include "presentation/environment/RotateController.h"

void AddEnvironmentTypes(Types& types) {
    types.Add<FollowPosition>();
    types.Add<RotateController>();
}
