#pragma once

#include "backend/data/Rarity.h"
#include "engine/assets/Asset.h"
#include "engine/math/Vectors.h"

#include <optional>
#include <string>
#include <vector>

class Mesh;
class SceneObject;
class Sprite;

/// Something that changes how a kart looks and nothing else: a paint job, a trail or a decal.
class KartCustomizationDef : public Asset {
public:
    static void Describe(Description<KartCustomizationDef>& d);

    /// As the game data has it, else as authored.
    ::Rarity Rarity() const;

    std::string skinID;
    /// May be seen in a new player's first cup.
    bool IncludedInFtue = false;
    ::Rarity rarity = ::Rarity::COMMON;

private:
    mutable std::optional<::Rarity> knownRarity;
};

/// Where a paint job that has a model of its own puts one exhaust.
struct ExhaustAlignment {
    static void Describe(Description<ExhaustAlignment>& d);

    Vec3 LocalPosition;
    Vec3 LocalRotation;
};

class KartSkinDef : public KartCustomizationDef {
public:
    static void Describe(Description<KartSkinDef>& d);

    /// Paths without ".png".
    std::string TextureName, EffectMapName;
    Ref<Mesh> CarModel;
    std::vector<ExhaustAlignment> ExhaustAlignments;
};

class KartTrailDef : public KartCustomizationDef {
public:
    static void Describe(Description<KartTrailDef>& d);

    Ref<SceneObject> TrailObject;
};

class KartDecalDef : public KartCustomizationDef {
public:
    static void Describe(Description<KartDecalDef>& d);

    Ref<Sprite> picture;
};
