#pragma once

#include "engine/assets/Asset.h"
#include "engine/math/Matrix.h"
#include "engine/math/Shapes.h"
#include "engine/scene/Component.h"
#include "engine/scene/Layers.h"

#include <span>

class Material;
class MeshRenderer;
class Texture;

namespace MeshDecals {

struct Patch;

enum class DecalMaterialType { TEXTURE_ATLAS, MATERIAL, MATERIAL_CUSTOM_UV };
enum class OffsetType { NORMAL, PROJECTOR };
enum class OptimizationType { DEFAULT, CUSTOM };
/// `QUALITY` welds vertices and keeps hard edges closed.
enum class DecalGenerationType { FAST, QUALITY };

/// Several decal pictures in one texture.
class DecalAtlas : public Asset {
public:
    static void Describe(Description<DecalAtlas>& d);

    Ref<Texture> atlasTexture;
    std::vector<std::string> textureNames;
    std::vector<Rect> uvRects;
    Ref<Material> atlasMaterial;
};

/// Cuts what lies inside its box out of other meshes, and hands it to the renderer of its own object with the picture
/// spread across it. The box reaches `decalScale` to each side and up and down, and twice that forward.
class DecalProjector : public Component {
public:
    static void Describe(Description<DecalProjector>& d);

    void BakeDecal(const Ref<MeshRenderer>& target) { BakeDecal(std::span(&target, 1)); }
    void BakeDecal(std::span<const Ref<MeshRenderer>> targets);
    /// Onto all that is drawn below `objectsRoot`, or without one in the open scenes.
    void BakeDecal();
    void Clear();

    Ref<SceneObject> objectsRoot;
    LayerMask layers = LayerMask::all;
    Vec3 decalScale = Vec3::one;

    DecalMaterialType decalMaterialType = DecalMaterialType::MATERIAL;
    Ref<DecalAtlas> decalAtlas;
    int decalTexture = 0;
    Ref<Material> decalMaterial;
    Vec2 uvBottomLeft, uvTopRight = Vec2::one;

    /// How far the decal is lifted off the surface.
    float offset = 0.01f;
    OffsetType offsetType = OffsetType::NORMAL;
    bool backfaceCulling = false;
    float cullThreshold = 0;
    DecalGenerationType decalGenerationType = DecalGenerationType::FAST;

    bool optimizeMesh = false;
    OptimizationType optimizationType = OptimizationType::DEFAULT;
    /// In degrees, for `CUSTOM`.
    float minNormalAngle = 2, minEdgeAngle = 178;

private:
    bool ProjectsOnto(const MeshRenderer& target) const;
    void BakeDecalFromTriangles(Patch& patch, const Matrix& decalToWorld) const;
    void OffsetVertices(Patch& patch) const;
    Rect PictureArea() const;
    void CreateAndSetMesh(const Patch& patch, const Matrix& worldToDecal) const;
};

} // namespace MeshDecals
