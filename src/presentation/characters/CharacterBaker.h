#pragma once

#include "engine/render/Mesh.h"

class Animator;
class CharacterBuilder;
class Material;
class MeshRenderer;
class SceneObject;
class SkinnedRenderer;
struct BakeOptions;

/// Turns a soft figure into one mesh with one material for CharacterBuilder. Only eyes and mouth stay apart.
class CharacterBaker {
public:
    CharacterBaker(const CharacterBuilder& builder, SceneObject& figure, const BakeOptions& options);

    void Bake();

private:
    void SkinAccessories();
    /// All renderers but those of the face, which are given their expressions.
    std::vector<Ref<SkinnedRenderer>> SetFaceApart();
    Ref<SkinnedRenderer> Combine(std::span<const Ref<SkinnedRenderer>> items);
    /// The item's mesh in the rig's space, on the combined bones, with its uvs in `cell`.
    Ref<Mesh> Fitted(const SkinnedRenderer& item, Rect cell);
    std::uint8_t IndexOfBone(Ref<SceneObject> bone, Matrix bindPose);
    Ref<Material> AtlasMaterial(std::span<const Ref<SkinnedRenderer>> items) const;
    void Freeze(SkinnedRenderer& combined, Animator& animator) const;

    const CharacterBuilder& builder;
    SceneObject& figure;
    SceneObject& armature;
    const BakeOptions& options;
    Ref<SceneObject> trimRoot;
    std::vector<Ref<SceneObject>> bones;
    std::vector<Matrix> bindPoses;
};
