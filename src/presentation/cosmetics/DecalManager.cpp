/*
 * Turns decal JSON into projectors on a kart. GetDecalJSONForKart wraps a kart's stored list in
 * the form that ConvertDecalJsonArrayToList reads, and BuildDecalsToDecalRoot makes one holder
 * with a projector for each known decal, or two if it is mirrored.
 */
#include "presentation/cosmetics/DecalManager.h"

#include "engine/base/Log.h"
#include "engine/documents/Json.h"
#include "engine/documents/Settings.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ProjectedShadow.h"
#include "engine/scene/SceneObject.h"
#include "presentation/cosmetics/KartCustomizationDef.h"

#include <algorithm>

namespace {

// Stored as whole hundredths: 150 becomes 1.5, and an axis that is absent becomes 0.
Vec3 FromHundredths(const Json& json) {
    const auto axis = [&](std::string_view name) { return static_cast<float>(json.Get(name, 0)) / 100; };
    return {axis("x"), axis("y"), axis("z")};
}

Decal ReadDecal(const Json& json) {
    return {json.Get<std::string>("DecalId"), FromHundredths(json["Position"]), FromHundredths(json["Rotation"]),
            FromHundredths(json["Scale"]), json.Get("Mirrored", false)};
}

// Mirrors across the plane x = 0. A turn about x stays and those about y and z change sign: {10,
// 90, 0} becomes {10, -90, 0}.
Decal OnOtherSide(Decal decal) {
    decal.Position.x = -decal.Position.x;
    decal.Rotation = Scale(decal.Rotation, {1, -1, -1});
    return decal;
}

void ThrowOn(const Ref<MeshRenderer>& target, const Decal& decal, const Ref<Sprite>& picture, SceneObject& holder) {
    const Quat rotation = Quat::FromEuler(decal.Rotation);
    // Set back by half the depth, so that the projector's range has the decal's position in its
    // middle. With Scale.z 0.3 it begins 0.3 before that point and ends 0.3 behind it.
    holder.transform->SetLocalPose(decal.Position - rotation * Vec3::forward * decal.Scale.z, rotation, Vec3::one);

    ProjectedShadow& projector = *holder.Add<ProjectedShadow>();
    projector.sprite = picture;
    projector.color = Color::white;
    projector.size = decal.Scale.y;
    // Needs a height above 0, which ConvertDecalJsonArrayToList sees to by dropping other decals.
    projector.aspect = decal.Scale.x / decal.Scale.y;
    projector.depth = 2 * decal.Scale.z;
    projector.AddTarget(target);
}

} // namespace

std::string DecalManager::GetDecalJSONForKart(std::string_view kartID) {
    // Text that can't be parsed counts as nothing stored, so the result is empty.
    const Json stored = Json::Parse(Settings::Text("decals", "{}"), "Stored decals").value_or(Json());
    if (const Json& saves = stored["saves"]; saves.IsList())
        for (const Json& save : saves.Items())
            if (save["KartId"] == Json(kartID))
                return Json::Object({{"decals", save["decals"]}}).Text();
    return {};
}

std::vector<Decal> DecalManager::ConvertDecalJsonArrayToList(std::string_view text) {
    std::vector<Decal> decals;
    try {
        const Json wrapper = Json::ParseOrThrow(text);
        for (const Json& each : wrapper["decals"].Items())
            decals.push_back(ReadDecal(each));
    } catch (const JsonError& error) {
        Log::Warning(std::string("Ignoring a kart's decals: ") + error.what());
        // One unreadable entry discards the whole list, including the decals read before it.
        return {};
    }
    if (std::erase_if(decals,
                      [](const Decal& decal) { return std::min({decal.Scale.x, decal.Scale.y, decal.Scale.z}) <= 0; }))
        Log::Warning("Ignoring a kart's decal that has no size");
    return decals;
}

void DecalManager::BuildDecalsToDecalRoot(const std::vector<Decal>& decals, const Ref<SceneObject>& decalRoot,
                                          const std::vector<Ref<KartDecalDef>>& definitions, Layer layer,
                                          const Ref<MeshRenderer>& kartModel) {
    for (const Decal& decal : decals) {
        const auto definition = std::ranges::find_if(
            definitions, [&](const Ref<KartDecalDef>& each) { return each->skinID == decal.DecalId; });
        // A decal whose ID has no definition is passed over, and the others still show.
        if (definition == definitions.end())
            continue;
        ThrowOn(kartModel, decal, (*definition)->picture, *SceneObject::CreateEmpty(decal.DecalId, decalRoot));
        if (decal.Mirrored)
            ThrowOn(kartModel, OnOtherSide(decal), (*definition)->picture,
                    *SceneObject::CreateEmpty(decal.DecalId, decalRoot));
    }
    // Comes last so that the new holders get the layer too.
    decalRoot->SetLayer(layer, true);
}
