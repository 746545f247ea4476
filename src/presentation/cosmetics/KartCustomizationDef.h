#pragma once

#include "backend/data/Rarity.h"
#include "engine/assets/Asset.h"
#include "engine/math/Vectors.h"

#include <optional>
#include <string>
#include <vector>

class Material;
class Mesh;
class SceneObject;
class Sprite;

/// Something that changes how a kart looks and nothing else: a paint job, a trail or a decal.
class KartCustomizationDef : public Asset {
public:
    static void Describe(Description<KartCustomizationDef>& d);

    /// As the game data has it; common for what that doesn't list.
    ::Rarity Rarity() const;

    std::string skinID;
    std::string friendlyNameTranslationKey;
    Ref<Sprite> icon;
    /// May be seen in a new player's first cup.
    bool IncludedInFtue = false;

private:
    mutable std::optional<::Rarity> rarity;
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

    /// Its kart in these colours.
    Ref<Sprite> kartIcon;
    /// Paths without ".png".
    std::string TextureName, EffectMapName;
    Ref<Mesh> CarModel;
    std::vector<ExhaustAlignment> ExhaustAlignments;
};

class KartTrailDef : public KartCustomizationDef {
public:
    static void Describe(Description<KartTrailDef>& d);

    /// Empty for the one that stands for none, like a decal's material.
    Ref<SceneObject> trail;
};

class KartDecalDef : public KartCustomizationDef {
public:
    static void Describe(Description<KartDecalDef>& d);

    Ref<Material> DecalMaterial;
};
