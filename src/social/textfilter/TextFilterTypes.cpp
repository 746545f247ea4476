/*
 * Registers the text filter's component and its word list with the engine.
 */
#include "engine/describe/Types.h"
#include "social/textfilter/CheckBadWords.h"
#include "social/textfilter/WordMatcher.h"

void AddTextFilterTypes(Types& types) {
    types.Add<CheckBadWords>();
    types.Add<WordMatcher>();
}
