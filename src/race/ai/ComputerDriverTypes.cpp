/*
 * Registers the computer drivers' asset and component types with the engine's type list, so that
 * they can be described by their fields.
 */
#include "engine/describe/Types.h"
#include "race/ai/AIDef.h"
#include "race/ai/AIObstacle.h"
#include "race/ai/AIPathDef.h"
#include "race/ai/DrivingLaneController.h"
#include "race/ai/KartAIController.h"
#include "race/ai/SelfPlayingAI.h"

void AddComputerDriverTypes(Types& types) {
    types.Add<AIDef>();
    types.Add<AIObstacle>();
    types.Add<AIPathDef>();
    types.Add<DrivingLaneController>();
    types.Add<KartAIController>();
    types.Add<SelfPlayingAI>();
}
