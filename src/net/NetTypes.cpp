#include "engine/describe/Types.h"
#include "net/GameHelper.h"
#include "net/InterpolateData.h"
#include "net/MultiplayerCar.h"
#include "net/MyInterpolateController.h"

void AddNetTypes(Types& types) {
    types.Add<GameHelper>();
    types.Add<MultiplayerCar>();
    types.Add<InterpolateData>();
    // Cameras, name tags and effects follow the pose that is drawn.
    types.Add<MyInterpolateController>().Order(Pass::Late, -100);
}
