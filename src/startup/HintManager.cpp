/*
 * Describes the hints to the engine and picks one at random, for which the list must not be empty.
 */
#include "startup/HintManager.h"

#include "engine/base/Random.h"
#include "engine/describe/Description.h"

void HintDef::Describe(Description<HintDef>& d) {
    d.Field("descriptionText", &HintDef::descriptionText);
}

void HintManager::Describe(Description<HintManager>& d) {
    d.Field("hints", &HintManager::hints);
}

const HintDef& HintManager::GetRandomHint() const {
    return *hints.at(Random::looks.Int(0, static_cast<int>(hints.size())));
}
