/*
 * Turns the outfit of a CharacterDef into scene objects on a figure that already has its rig.
 * Dress first gathers what the accessories hide, then adds skinned pieces below the root and rigid
 * accessories below the bones that they name, and notes each object in the slots of the figure's
 * CharacterRef. Textures come from the CharacterBuilder, while colours come from the character,
 * which must have a skin. RepaintSkin later changes the skin values on the finished materials
 * without building anything again.
 */
#include "presentation/characters/CharacterDresser.h"

#include "engine/render/MeshRenderer.h"
#include "engine/render/SkinnedRenderer.h"
#include "presentation/characters/CharacterBuilder.h"
#include "presentation/characters/CharacterRef.h"

namespace {

constexpr std::string_view maskShader = "Unlit/CharMaskShader";
constexpr std::string_view hairShader = "Unlit/CharHairShader";
constexpr std::string_view cutoutShader = "Unlit/CutoutShader";

// Makes a new material on each call, so that the tint, mask and skin of one item do not spill over
// to another.
Ref<Material> ItemMaterial(std::string_view shader, const Ref<Texture>& texture) {
    const Ref<Material> material = Material::Create(Shader::Find(shader));
    material->Set("_MainTex", texture);
    // A face shows its other expressions by moving its texture round.
    material->wrap = shader == cutoutShader ? Wrap::Repeat : Wrap::Clamp;
    return material;
}

} // namespace

// The figure must already carry a CharacterRef, as it is dereferenced unchecked. All three
// references are kept, so the builder, figure and character have to outlive the dresser.
CharacterDresser::CharacterDresser(CharacterBuilder& builder, SceneObject& figure, CharacterDef& character)
    : builder(builder), built(*figure.Get<CharacterRef>()), character(character) {}

void CharacterDresser::Dress(bool hideShoes) {
    std::set<CharacterPieceType> hiddenPieces;
    std::set<AccessoryType> hiddenAccessories;
    // The hidden slots are gathered from all worn accessories before anything is built, so the
    // order of the list does not matter: an accessory can hide one that stands before it. The
    // lists of forced accessories are not read.
    for (const Ref<AccessoryDef>& accessory : character.accessoryDefs) {
        hiddenPieces.insert(accessory->hidePieceTypes.begin(), accessory->hidePieceTypes.end());
        hiddenAccessories.insert(accessory->hideAccessoryTypes.begin(), accessory->hideAccessoryTypes.end());
    }
    if (hideShoes)
        hiddenPieces.insert(CharacterPieceType::FEET);

    const auto isShown = [&](const Ref<CharacterPieceDef>& piece) {
        return piece && piece->characterPieceData && !hiddenPieces.contains(piece->type);
    };
    for (const Ref<CharacterPieceDef>& piece : character.characterPieceDefs) {
        // Skipping a piece also skips the one that it forces: if a hat hides HAIR, a forced piece
        // that hangs on that hair is not built either.
        if (!isShown(piece))
            continue;
        AddPiece(*piece);
        if (isShown(piece->forcedPiece))
            AddPiece(*piece->forcedPiece);
    }

    // The list is taken before any accessory is added. Accessories become children of bones, and a
    // list taken later would offer their objects as bones too.
    const std::vector<Ref<Transform>> bones = built.armature->AllInChildren<Transform>(Inactive::Include);
    for (const Ref<AccessoryDef>& accessory : character.accessoryDefs)
        AddOnItsBones(accessory, bones, hiddenAccessories);
}

// An accessory goes on the bones that bear its name. The forced one is tested apart from it, with
// a location and slot of its own, so it can appear even when the first is hidden or has no art.
// Unlike the first, it is placed once, as the walk ends there.
void CharacterDresser::AddOnItsBones(const Ref<AccessoryDef>& accessory, std::span<const Ref<Transform>> bones,
                                     const std::set<AccessoryType>& hidden) {
    const auto belongsOn = [&](const Ref<AccessoryDef>& item, const SceneObject& bone) {
        return item && item->accessoryData && item->location == bone.name && !hidden.contains(item->type);
    };
    for (const Ref<Transform>& bone : bones) {
        if (belongsOn(accessory, *bone->object))
            AddAccessory(accessory, *bone->object);
        if (belongsOn(accessory->forcedAccessory, *bone->object))
            return AddAccessory(accessory->forcedAccessory, *bone->object);
    }
}

void CharacterDresser::AddPiece(const CharacterPieceDef& piece) {
    if (!piece.characterPieceData)
        return;
    // Only the renderer is copied: the template's own skeleton just tells the names of the bones.
    const SceneObject& model = *piece.characterPieceData->skinnedMesh;
    const SkinnedRenderer& original = *model.InChildren<SkinnedRenderer>(Inactive::Include);
    const Ref<SceneObject> object = SceneObject::CreateEmpty(original.object->name, built.object);
    // The world pose in the template becomes the local pose on the figure, so the offsets of the
    // template's parent objects are kept although those objects are not copied.
    object->transform->SetLocalPose(original.transform->Position(), original.transform->Rotation(),
                                    original.transform->WorldScale());
    object->SetLayer(Layer::Named("garage"));
    // If two pieces share a slot, the map holds the one that was added last.
    built.pieceSlots[piece.type] = object;

    SkinnedRenderer& renderer = *object->Add<SkinnedRenderer>();
    renderer.mesh = original.mesh;
    renderer.influences = original.influences;
    // A fixed box in place of bounds measured from the mesh, which would not follow the limbs as
    // the rig moves.
    renderer.localBounds = CharacterRef::roomToMove;
    renderer.shared = {MaterialOf(piece)};
    // Influences refer to bones by their index, so the new list must keep the order and length of
    // the original. A bone that the rig lacks is therefore filled with the template's own rather
    // than left out.
    for (const Ref<SceneObject>& bone : original.bones) {
        const Ref<SceneObject> namesake = built.armature->Find(bone->name);
        renderer.bones.push_back(namesake ? namesake : bone);
    }
}

void CharacterDresser::AddAccessory(const Ref<AccessoryDef>& accessory, SceneObject& bone) {
    if (!accessory->accessoryData)
        return;
    const Ref<SceneObject> object = SceneObject::CreateEmpty("Accessory", &bone);
    // Refers either to the accessory itself or to an entry of its overrides, so it must not be
    // held across a change of that list.
    const AccessoryPlacement& placement = PlacementOf(*accessory);
    object->transform->SetLocalPose(placement.tPosition, Quat::FromEuler(placement.tRotation), placement.tScale);
    object->SetLayer(Layer::Named("garage"));
    built.accessorySlots[accessory->type] = object;

    MeshRenderer& renderer = *object->Add<MeshRenderer>();
    renderer.mesh = accessory->accessoryData->mesh;
    renderer.shared = {MaterialOf(*accessory)};
    // The adjuster gets the shared definition, not a copy, so the values it writes reach
    // everything that uses this accessory.
    if (builder.adjustMode && accessory->adjusting)
        object->Add<AccessoryAdjuster>()->accessory = accessory;
}

// Relies on material 0 being the one that AddPiece and AddAccessory put there, and sets it in
// place. Inactive objects are included, so they show the right skin when they are switched on.
void CharacterDresser::RepaintSkin() {
    for (const Ref<Renderer>& renderer : built.AllInChildren<Renderer>(Inactive::Include))
        SetSkin(*renderer->shared.at(0));
}

// The order of the settings decides, not that of the pieces: if the first setting names a worn
// HAIR and the second a worn HEAD, the one for the hair is used. Slot and name must both match.
// Pieces that are merely forced are not looked at, and without a match the accessory's own place
// holds.
const AccessoryPlacement& CharacterDresser::PlacementOf(const AccessoryDef& accessory) const {
    for (const AccessoryOverrideSetting& setting : accessory.overrideSettings)
        for (const Ref<CharacterPieceDef>& piece : character.characterPieceDefs)
            if (piece->type == setting.pieceType && piece->name == setting.pieceID)
                return setting;
    return accessory;
}

Ref<Material> CharacterDresser::MaterialOf(const CharacterPieceDef& piece) {
    const CharacterPieceData& art = *piece.characterPieceData;
    const bool isHair = piece.type == CharacterPieceType::HAIR;
    const Ref<Material> material =
        ItemMaterial(isHair ? hairShader : maskShader, builder.GetCharacterTexture(art.textureName));
    // Hair differs from other pieces in its shader and tint; mask and skin are set for all of
    // them.
    if (isHair)
        material->Set("_Color", HairColor());
    SetMask(*material, art);
    SetSkin(*material);
    return material;
}

Ref<Material> CharacterDresser::MaterialOf(const AccessoryDef& accessory) {
    const AccessoryData& art = *accessory.accessoryData;
    const bool isOfFace = accessory.type == AccessoryType::EYES || accessory.type == AccessoryType::MOUTH;
    // Separate eyes and mouths need neither mask nor skin, so they leave here. With
    // combineEyesAndMouth set they fall through to the mask shader and the ordinary character
    // texture, like a helmet.
    if (isOfFace && !builder.combineEyesAndMouth)
        return ItemMaterial(cutoutShader, builder.GetCharacterExpressionTexture(art.textureName));

    Ref<Material> material;
    if (accessory.type == AccessoryType::BEARD) {
        material = ItemMaterial(hairShader, builder.GetCharacterExpressionTexture(art.textureName));
        material->Set("_Color", HairColor());
    } else {
        material = ItemMaterial(maskShader, builder.GetCharacterTexture(art.textureName));
        SetSkin(*material);
    }
    SetMask(*material, art);
    return material;
}

void CharacterDresser::SetMask(Material& material, const CharacterCustomizationData& art) {
    // Without a mask name the shader's own default for the mask stays in force.
    if (!art.maskTextureName.empty())
        material.Set("_MaskTex", builder.GetCharacterTexture(art.maskTextureName));
}

void CharacterDresser::SetSkin(Material& material) const {
    const CharacterSkinDef& skin = *character.characterSkinDef;
    material.Set("_SkinColor", skin.skinColor);
    material.Set("_SkinColor2", skin.darkTonesColor);
    material.Set("_Lightness", skin.lightness);
    material.Set("_Saturation", skin.saturation);
    material.Set("_MinValue", skin.minValue);
    material.Set("_MaxValue", skin.maxValue);
}

// Not a mere getter: a character without a hair colour is given the default driver's, and
// IsEquipped will report it from then on. The default driver must therefore have one.
Color CharacterDresser::HairColor() {
    if (!character.characterHairColor)
        character.characterHairColor = builder.defaultCharacter->characterHairColor;
    return character.characterHairColor->hairColor;
}
