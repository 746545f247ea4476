#pragma once

#include "engine/assets/Asset.h"

#include <string>

class Material;

/// One driver: the shared figure in one outfit, with one crest on its helmet.
class CharacterDef : public Asset {
public:
    static void Describe(Description<CharacterDef>& d);

    /// What a player's record names it by.
    const std::string& Name() const { return name; }

    Ref<Material> outfit;
    /// The name of its object in the figure.
    std::string crest;
};
