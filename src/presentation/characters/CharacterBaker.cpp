/*
 * Merges the renderers of a dressed figure into one skinned mesh with one atlas material, or into
 * a rigid mesh for static bakes. `Bake` runs the steps in a fixed order: bind pose, accessories
 * made skinned, face set apart, everything combined, old items destroyed, animation resumed or
 * frozen. While `Combine` fits each item, `IndexOfBone` gathers the shared `bones` and
 * `bindPoses`, which the merged mesh then takes over. They are never cleared, so a baker serves
 * for one bake.
 */
#include "presentation/characters/CharacterBaker.h"

#include "engine/animation/Animator.h"
#include "engine/assets/Assets.h"
#include "engine/device/Screen.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/SkinnedRenderer.h"
#include "presentation/characters/CharacterAtlas.h"
#include "presentation/characters/CharacterBuilder.h"
#include "presentation/characters/CharacterRef.h"
#include "presentation/characters/ExpressionAccessory.h"
#include "presentation/characters/ExpressionController.h"
#include "presentation/meshes/MeshExtension.h"

namespace {

// A full atlas for each rival and for each distant copy would take 80 MB, and most of the time of the bake.
constexpr int fullAtlasSide = 1024, lowerAtlasSide = 512, distantAtlasSide = 128;

// A static bake gets the smallest atlas whatever else is set. A driver in a group gets 512 on a
// screen 720 high, but 1024 on one of 1080, unless lower quality is asked for.
int AtlasSide(const BakeOptions& options) {
    constexpr int lowScreen = 720;
    if (options.createStatic)
        return distantAtlasSide;
    return options.lowerQuality || (options.isInGroup && Screen::Height() <= lowScreen) ? lowerAtlasSide
                                                                                        : fullAtlasSide;
}

// Eyes and mouth are known only by names: the object's, its parent's and the start of the mesh's.
// Renaming any of these would bake the feature into the body.
bool ShowsFeature(const SkinnedRenderer& item, std::string_view feature) {
    return item.object->name == "Accessory" && item.object->Parent()->name == "Head" &&
           item.mesh->name.starts_with(feature);
}

} // namespace

CharacterBaker::CharacterBaker(const CharacterBuilder& builder, SceneObject& figure, const BakeOptions& options)
    : builder(builder), figure(figure), armature(*figure.Get<CharacterRef>()->armature), options(options),
      trimRoot(options.trimBonesFrom.empty() ? nullptr : figure.Find(options.trimBonesFrom)) {}

void CharacterBaker::Bake() {
    Animator& animator = *figure.InChildren<Animator>(Inactive::Include);
    // Kept so that the rig can go on at the same moment of the same state afterwards.
    const Animator::State before = animator.Current();
    animator.Play(CharacterBuilder::bindPoseState);
    // A step of no time applies the pose at once. The placements measured below are only right
    // while the bones stand in the bind pose.
    animator.Update(0);

    // Before the face is set apart, as that step and `Combine` look at skinned renderers only.
    SkinAccessories();
    const std::vector<Ref<SkinnedRenderer>> items = SetFaceApart();
    const Ref<SkinnedRenderer> combined = Combine(items);
    // Only now, because `Combine` reads the items' meshes, materials and transforms.
    for (const Ref<SkinnedRenderer>& item : items)
        item->object->DestroyNow();

    if (options.createStatic)
        return Freeze(*combined, animator);
    if (options.characterSelectorInit)
        animator.Play(CharacterBuilder::idleState);
    else
        animator.Play(before.name, 0, before.time);
    animator.Update(0);
}

void CharacterBaker::SkinAccessories() {
    for (const Ref<MeshRenderer>& rigid : figure.AllInChildren<MeshRenderer>(Inactive::Include)) {
        if (builder.adjustMode && rigid->Get<AccessoryAdjuster>())
            continue;
        const Ref<SceneObject> bone = rigid->object->Parent();
        SkinnedRenderer& skinned = *rigid->object->Add<SkinnedRenderer>();
        // A copy, since weights and bind poses are written to it and the original may be shared
        // with other figures.
        skinned.mesh = Assets::Copy(rigid->mesh);
        // `Fitted` reads the weights with `value()`, which throws if a mesh has none.
        skinned.mesh->weights.emplace(skinned.mesh->positions.size());
        // Takes a vertex from the accessory's space into its parent's. The parent is the only
        // bone, so the accessory follows it as rigidly as before.
        skinned.mesh->bindPoses = {MeshExtension::PlacementIn(*rigid->transform, *bone->transform)};
        skinned.mesh->MarkChanged();
        skinned.localBounds = skinned.mesh->bounds;
        skinned.bones = {bone};
        skinned.influences = 1;
        skinned.shared = rigid->shared;
        rigid->DestroyNow();
    }
}

std::vector<Ref<SkinnedRenderer>> CharacterBaker::SetFaceApart() {
    std::vector<Ref<SkinnedRenderer>> others;
    bool hasLivingFace = false;
    for (const Ref<SkinnedRenderer>& item : figure.AllInChildren<SkinnedRenderer>(Inactive::Include)) {
        const bool isEyes = ShowsFeature(*item, "Eye");
        if (builder.combineEyesAndMouth || !(isEyes || ShowsFeature(*item, "Mouth"))) {
            others.push_back(item);
        } else if (!options.createStatic) {
            item->object->Add(isEyes ? TypeOf<EyeExpressionAccessory>() : TypeOf<MouthExpressionAccessory>());
            hasLivingFace = true;
        }
    }
    // Once for the whole face, and only after the parts it concerns have their components.
    if (hasLivingFace)
        figure.Add<ExpressionController>();
    return others;
}

Ref<SkinnedRenderer> CharacterBaker::Combine(std::span<const Ref<SkinnedRenderer>> items) {
    std::vector<MeshPart> parts;
    for (std::size_t i = 0; i < items.size(); ++i) {
        // The index chooses the cell here and the place in the material list for `AtlasMaterial`,
        // so both must go through the same items in the same order. `Fitted` also fills `bones`
        // and `bindPoses`, so the mesh can take them only after this loop.
        const Ref<Mesh> fitted = Fitted(*items[i], CharacterAtlas::CellOf(i, items.size()));
        for (int subMesh = 0; subMesh < std::ssize(fitted->triangles); ++subMesh)
            parts.push_back({fitted, subMesh, MeshExtension::PlacementIn(*items[i]->transform, *figure.transform)});
    }
    const Ref<Material> material = AtlasMaterial(items);

    // Its space is the figure's, wherever the rig stands in that.
    const Ref<SceneObject> object = SceneObject::CreateEmpty("CombinedInstance", &figure);
    object->SetParent(&armature, Keep::World);
    object->SetLayer(Layer::Named("garage"));
    const Ref<SkinnedRenderer> combined = object->Add<SkinnedRenderer>();
    combined->mesh = Mesh::Merge(parts, true, true);
    combined->mesh->bindPoses = bindPoses;
    combined->bones = bones;
    // `Fitted` keeps no more than the first two bones of a vertex, so more influences would have
    // nothing to read.
    combined->influences = options.lowerQuality ? 1 : 2;
    combined->localBounds = CharacterRef::roomToMove;
    combined->shared = {material};
    return combined;
}

Ref<Mesh> CharacterBaker::Fitted(const SkinnedRenderer& item, Rect cell) {
    // `Combine` moves the vertices into the figure's space by the item's placement P. The bind
    // pose B expects them in the item's own space, so B * inverse(P) undoes this: B * inverse(P) *
    // P * v = B * v.
    const Matrix fromFigure = Inverse(MeshExtension::PlacementIn(*item.transform, *figure.transform));
    std::vector<std::uint8_t> newIndices;
    for (std::size_t bone = 0; bone < item.bones.size(); ++bone)
        newIndices.push_back(IndexOfBone(item.bones[bone], item.mesh->bindPoses.at(bone) * fromFigure));

    const Ref<Mesh> fitted = Assets::Copy(item.mesh);
    // From the item's own bone numbers to the combined ones. `at` throws for a bone that the item
    // doesn't have.
    for (BoneWeights& vertex : fitted->weights.value())
        vertex.bones = {newIndices.at(vertex.bones[0]), newIndices.at(vertex.bones[1]), 0, 0};
    // In the cell {0.5, 0.25, 0.25, 0.25} the uv (0.5, 1) becomes (0.625, 0.5). Uvs from 0 to 1
    // stay inside the cell.
    if (fitted->uvs[0])
        for (Vec2& uv : *fitted->uvs[0])
            uv = {Lerp(cell.x, cell.Max().x, uv.x), Lerp(cell.y, cell.Max().y, uv.y)};
    return fitted;
}

std::uint8_t CharacterBaker::IndexOfBone(Ref<SceneObject> bone, Matrix bindPose) {
    // A folded bone's vertices are carried on into the space of `trimRoot`, as the two stand to
    // each other in the bind pose. From then on they follow `trimRoot` alone.
    if (trimRoot && bone->IsWithin(*trimRoot)) {
        bindPose = MeshExtension::PlacementIn(*bone->transform, *trimRoot->transform) * bindPose;
        bone = trimRoot;
    }
    // Items that share a bone share one entry, and the first one's bind pose counts for all. That
    // fits as long as they were all modelled on the same bind pose.
    const auto index = std::ranges::find(bones, bone) - bones.begin();
    if (index == std::ssize(bones)) {
        bones.push_back(bone);
        bindPoses.push_back(bindPose);
    }
    // Vertices hold bone numbers as bytes, so the combined rig has room for 256 bones.
    return static_cast<std::uint8_t>(index);
}

Ref<Material> CharacterBaker::AtlasMaterial(std::span<const Ref<SkinnedRenderer>> items) const {
    std::vector<Ref<Material>> materials;
    // One material for each item, its first, even if the mesh has several parts. `at` throws for
    // an item without any.
    for (const Ref<SkinnedRenderer>& item : items)
        materials.push_back(item->shared.at(0));

    const Ref<Material> material = Material::Create(builder.CharacterShader);
    // So that filtering at the atlas's rim doesn't fetch colour from the opposite side.
    material->wrap = Wrap::Clamp;
    material->Set("_MainTex", CharacterAtlas::Paint(materials, AtlasSide(options)));
    return material;
}

void CharacterBaker::Freeze(SkinnedRenderer& combined, Animator& animator) const {
    constexpr float straightAhead = 0.5f;
    // Half is the middle both of the steering parameter and of the state's length. The pose must
    // be applied before the mesh is baked from it.
    animator.SetFloat("steering", straightAhead);
    animator.Play(builder.characterSteerAnimatorStateName, 0, straightAhead);
    animator.Update(0);

    MeshRenderer& frozen = *combined.object->Add<MeshRenderer>();
    frozen.mesh = combined.Bake();
    frozen.shared = combined.shared;
    // Last, as the frozen renderer has by now taken the mesh, the materials and the object from
    // it. With the shape fixed, the animator has nothing left to move.
    combined.DestroyNow();
    animator.DestroyNow();
}
