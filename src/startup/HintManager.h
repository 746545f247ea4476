#pragma once

#include "core/SingletonBehaviour.h"
#include "engine/assets/Asset.h"

/// One piece of advice to read while a scene loads.
class HintDef : public Asset {
public:
    static void Describe(Description<HintDef>& d);

    /// A text's key.
    std::string descriptionText;
};

/// Holds the hints, of which there is at least one.
class HintManager : public SingletonBehaviour<HintManager> {
public:
    static void Describe(Description<HintManager>& d);

    const HintDef& GetRandomHint() const;

    std::vector<Ref<HintDef>> hints;
};
