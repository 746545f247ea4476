#include "engine/describe/Types.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "kart/data/KartStatsDef.h"
#include "kart/data/Part.h"
#include "kart/data/PartDef.h"
#include "kart/data/PartStatRow.h"

void AddKartDataTypes(Types& types) {
    types.Add<KartDef>();
    types.Add<KartManager>();
    types.Add<KartStatsDef>();
    types.Add<Part>();
    types.Add<PartDef>();
    types.Add<PartStatRow>();
}
