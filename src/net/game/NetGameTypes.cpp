#include "engine/describe/Types.h"
#include "net/game/ExtrapolateController.h"
#include "net/game/ExtrapolationToggler.h"
#include "net/game/GameHelper.h"
#include "net/game/InterpolateData.h"
#include "net/game/MultiplayerCar.h"
#include "net/game/MyInterpolateController.h"

void AddNetGameTypes(Types& types) {
    types.Add<ExtrapolateController>();
    types.Add<ExtrapolationToggler>();
    types.Add<GameHelper>();
    types.Add<InterpolateData>();
    types.Add<MultiplayerCar>();
    // Cameras, name tags and effects follow the pose that is drawn.
    types.Add<MyInterpolateController>().Order(Pass::Late, -100);
}
