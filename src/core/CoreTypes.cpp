/*
 * Adds three core types to the table that the caller passes in.
 */
#include "core/FrameDistributor.h"
#include "core/InvokeHelper.h"
#include "core/TextDef.h"
#include "engine/describe/Types.h"

void AddCoreTypes(Types& types) {
    types.Add<FrameDistributor>();
    types.Add<InvokeHelper>();
    types.Add<TextDef>();
}
