#include "engine/describe/Types.h"
#include "social/textfilter/CheckBadWords.h"

void AddTextFilterTypes(Types& types) {
    types.Add<CheckBadWords>();
}
