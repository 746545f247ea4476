/*
 * Holds a map from kart id to that kart's decals and carries it between the device's settings, the
 * JSON text of a kart's record and the meshes on a kart. The map is filled when the manager is
 * enabled or the account changes, edited in place by the setters, and written back when the garage
 * closes, goes forward or is still open at quitting. Lists are cut to the allowed length as they
 * are read and written. Building takes a finished list rather than the map, spawns a projector for
 * each side that shows a decal, and lets it bake at once.
 */
#include "presentation/decals/DecalManager.h"

#include "backend/FindBy.h"
#include "backend/client/Backend.h"
#include "core/Extensions.h"
#include "core/JsonExtensions.h"
#include "core/Menus.h"
#include "engine/base/Random.h"
#include "engine/describe/Description.h"
#include "engine/documents/Settings.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/SceneObject.h"
#include "kart/data/KartDef.h"
#include "presentation/cosmetics/KartCustomizationDef.h"
#include "presentation/decals/DecalProjector.h"
#include "presentation/meshes/MaterialSafeMeshCombine.h"
#include "progression/career/FtueCupController.h"
#include "ui/menu/MenuStateController.h"

#include <algorithm>

namespace {

constexpr std::string_view decalsKey = "decals";
constexpr std::size_t allowedDecalCount = 1;
// Must stay below `allowedDecalCount`, since `SelectedDecal` indexes with it right after resizing
// the list to that count.
constexpr std::size_t selectedDecalSlot = 0;
constexpr float shareOfPlainBots = 0.2f;

std::vector<Decal> LimitListSize(std::vector<Decal> decals) {
    decals.resize(std::min(decals.size(), allowedDecalCount));
    return decals;
}

// Cuts first and filters afterwards, so a record behind the limit doesn't move up: of the ids ""
// and "A" nothing is left. An id that isn't set differs from an empty text, so its record stays.
std::vector<Decal> ConvertDecalListToArray(const std::vector<Decal>& decals) {
    std::vector<Decal> written = LimitListSize(decals);
    std::erase_if(written, [](const Decal& decal) { return decal.DecalId == ""; });
    return written;
}

std::string ConvertDecalArrayToJsonString(std::vector<Decal> decals) {
    return Write(DecalSaveWrapper{std::move(decals)}).Text();
}

// The first definition with the decal's id wins. An unset or unknown id gives an empty reference,
// and `BuildDecalsToDecalRoot` then skips the decal.
Ref<Material> MaterialOf(const Decal& decal, const std::vector<Ref<KartDecalDef>>& definitions) {
    for (const Ref<KartDecalDef>& definition : definitions)
        if (definition->skinID == decal.DecalId)
            return definition->DecalMaterial;
    return {};
}

/// Another device can send any size, and a box without volume can't be projected from.
bool HasSize(const Decal& decal) {
    return std::min({decal.Scale.x, decal.Scale.y, decal.Scale.z}) > 0;
}

} // namespace

// `DecalSaves` is left out, because it is filled from the settings.
void DecalManager::Describe(Description<DecalManager>& d) {
    d.Field("BotSaves", &DecalManager::BotSaves);
    d.Field("DefaultDecals", &DecalManager::DefaultDecals);
    d.Field("Decal", &DecalManager::decalTemplate);
    d.Field("decalOffsetFromSurface", &DecalManager::decalOffsetFromSurface);
    d.Field("mirroredDecalOffsetFromSurface", &DecalManager::mirroredDecalOffsetFromSurface);
}

void DecalManager::OnEnable() {
    MenuStateController::OnMenuStateClosed.Add(this, &DecalManager::SaveDecals);
    // A race that is started from the garage closes no menu state.
    MenuStateController::OnGarageForward.Add(this, &DecalManager::CreateJsonAndSaveToProtectedStore);
    Backend::OnAccountSwitched.Add(this, &DecalManager::LoadDecalFromProtectedStore);
    LoadDecalFromProtectedStore();
}

void DecalManager::OnDisable() {
    MenuStateController::OnMenuStateClosed.Remove(this, &DecalManager::SaveDecals);
    MenuStateController::OnGarageForward.Remove(this, &DecalManager::CreateJsonAndSaveToProtectedStore);
    Backend::OnAccountSwitched.Remove(this, &DecalManager::LoadDecalFromProtectedStore);
}

// While the garage is open, `SaveDecals` hasn't yet been told of its closing, so the edits are
// written here.
void DecalManager::OnQuit() {
    if (MenuStateController::Instance() && MenuStateController::Instance()->IsMenuStateOpen(Menus::garage))
        CreateJsonAndSaveToProtectedStore();
}

void DecalManager::SaveDecals(std::string closedState) {
    if (closedState == Menus::garage)
        CreateJsonAndSaveToProtectedStore();
}

// Empties the map first: edits that weren't written are dropped, and a text that can't be parsed
// leaves no decals. If a kart occurs twice, its later list wins.
void DecalManager::LoadDecalFromProtectedStore() {
    DecalSaves = {};
    const std::string text = Settings::Text(decalsKey);
    if (text.empty())
        return;
    if (const std::optional stored = JsonExtensions::ParseJson<KartDecalSaveWrapper>(text))
        for (const KartDecalSave& save : stored->saves)
            DecalSaves[save.KartId] = LimitListSize(save.decals);
}

void DecalManager::CreateJsonAndSaveToProtectedStore() {
    KartDecalSaveWrapper stored;
    // The inner braces fill the base `DecalSaveWrapper`; the kart's id follows as the second
    // value.
    for (const auto& [kartID, decals] : DecalSaves)
        stored.saves.push_back({{ConvertDecalListToArray(decals)}, kartID});
    // With no kart in the map, the stored text stays as it was.
    if (stored.saves.empty())
        return;
    Settings::Set(decalsKey, Write(stored).Text());
    Settings::Save();
}

// Asking is enough to make an entry: an unknown kart gets a list with one default record.
// `GetDecalWithKartId` looks without changing the map.
std::vector<Decal>& DecalManager::GetDecalDefsWithKartID(const std::string& kartID) {
    std::vector<Decal>& decals = DecalSaves[kartID];
    decals.resize(allowedDecalCount);
    return decals;
}

Decal& DecalManager::SelectedDecal(const std::string& kartID) {
    return GetDecalDefsWithKartID(kartID)[selectedDecalSlot];
}

const Decal* DecalManager::GetDecalWithKartId(std::string_view kartID) const {
    const std::vector<Decal>* decals = DecalSaves.Find(kartID);
    return decals && !decals->empty() ? &(*decals)[selectedDecalSlot] : nullptr;
}

bool DecalManager::IsDecalSelected(std::string_view kartID) const {
    const Decal* decal = GetDecalWithKartId(kartID);
    return decal && !decal->DecalId.value_or("").empty() && decal->DecalId != Decal::none;
}

void DecalManager::ChangeDecal(const std::string& kartID, const std::string& decalID) {
    Decal& decal = SelectedDecal(kartID);
    const auto first = std::ranges::find(DefaultDecals, kartID, &Decal::DecalId);
    // A position of zero stands for a decal that hasn't been placed, so one that sits exactly at
    // the root's origin is also reset to the default.
    if (decal.Position == TwoDecimalIntVector3() && first != DefaultDecals.end())
        decal = *first;
    // Has to follow the copy, which brings the kart's id along in `DecalId`.
    decal.DecalId = decalID;
}

void DecalManager::SetDecalTransform(const std::string& kartID, Vec3 position, Quat rotation, Vec3 scale,
                                     bool mirrored) {
    Decal& decal = SelectedDecal(kartID);
    decal.Position = TwoDecimalIntVector3(position);
    decal.Rotation = TwoDecimalIntVector3(rotation.Euler());
    decal.Scale = TwoDecimalIntVector3(scale);
    decal.Mirrored = mirrored;
}

void DecalManager::SetDecalMirrored(const std::string& kartID, bool mirrored) {
    SelectedDecal(kartID).Mirrored = mirrored;
}

std::string DecalManager::GetDecalJSONForKart(std::string_view kartID) const {
    const std::vector<Decal>* decals = DecalSaves.Find(kartID);
    return decals ? ConvertDecalArrayToJsonString(ConvertDecalListToArray(*decals)) : "";
}

std::string DecalManager::GetRandomDecalSettingForBot(const KartDef& kart) const {
    // One driver in five stays plain, and all do until the cup is finished.
    if (Random::looks.Float() < shareOfPlainBots || !FtueCupController::Instance()->IsFtueCupFinished())
        return {};
    const KartDecalSave* places = FindBy(BotSaves, &KartDecalSave::KartId, kart.kartID);
    if (!places || places->decals.empty())
        return {};
    Decal decal = places->decals[Random::looks.Int(0, static_cast<int>(places->decals.size()))];
    // `BotSaves` supplies only the place, size and mirroring; the picture is drawn from the kart's
    // own decals, and the turn below is random as well.
    decal.DecalId = kart.GetRandomDecalID(false);
    // Whole degrees, stored in hundredths: a draw of 90 becomes 9000.
    decal.Rotation.z = Random::looks.Int(0, 360) * 100;
    return ConvertDecalArrayToJsonString({decal});
}

std::vector<Decal> DecalManager::ConvertDecalJsonArrayToList(std::string_view text) {
    try {
        return text.empty() ? std::vector<Decal>()
                            : LimitListSize(Read<DecalSaveWrapper>(Json::ParseOrThrow(text)).decals);
    } catch (const JsonError& error) {
        Log::Warning(fmt::format("Ignoring a kart's decals: {}", error.what()));
        return {};
    }
}

void DecalManager::BuildDecalsToDecalRoot(const std::vector<Decal>& decals, SceneObject& decalRoot,
                                          const std::vector<Ref<KartDecalDef>>& definitions, std::string_view layer,
                                          const Ref<MeshRenderer>& kartModel) const {
    // Returns before anything is cleared, so a missing model also leaves the old decals standing.
    if (decals.empty() || !kartModel)
        return;
    Extensions::DestroyChildren(decalRoot);
    if (const Ref<MeshRenderer> merged = decalRoot.Get<MeshRenderer>())
        merged->mesh = {};

    for (const Decal& decal : decals) {
        const Ref<Material> material = MaterialOf(decal, definitions);
        if (!material || !HasSize(decal))
            continue;
        SpawnDecal(decalRoot, decal, false, material, kartModel);
        if (decal.Mirrored)
            SpawnDecal(decalRoot, decal, true, material, kartModel);
    }
    decalRoot.SetLayer(Layer::Named(layer), true);
    // In the garage the decals stay separate objects. The count matters because every decal may
    // have been skipped above, which leaves nothing to combine.
    if (layer != "garage" && decalRoot.ChildCount() > 0)
        MaterialSafeMeshCombine::MeshCombine(decalRoot, true);
}

void DecalManager::SpawnDecal(SceneObject& decalRoot, const Decal& decal, bool onOtherSide,
                              const Ref<Material>& material, const Ref<MeshRenderer>& kartModel) const {
    const float side = onOtherSide ? -1 : 1;
    const Vec3 mirror{side, 1, 1};
    const Ref<SceneObject> spawned = SceneObject::Create(decalTemplate, &decalRoot);
    spawned->transform->SetLocalPosition(Scale(decal.Position.ToVector3(), mirror));
    // A reflection across x keeps the turn about x and reverses the other two: (10, 30, 5) becomes
    // (10, -30, -5).
    spawned->transform->SetLocalEuler(Scale(decal.Rotation.ToVector3(), {1, side, side}));

    // A projector works in the world, where the kart may stand at any size.
    const float size = decalRoot.transform->WorldScale().y;
    MeshDecals::DecalProjector& projector = *spawned->Get<MeshDecals::DecalProjector>();
    projector.decalMaterial = material;
    // The negative width on the other side completes the reflection, so the picture is mirrored
    // too. A half width of 30 hundredths on a kart shown at twice its size gives 0.6, or -0.6
    // there.
    projector.decalScale = Scale(decal.Scale.ToVector3(), mirror) * size;
    projector.offset = (onOtherSide ? mirroredDecalOffsetFromSurface : decalOffsetFromSurface) * size;
    // Comes last, since baking reads the transform, size and offset set above.
    projector.BakeDecal(kartModel);
}
