#include "kart/data/KartDef.h"

#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "engine/animation/Animator.h"
#include "engine/assets/Assets.h"
#include "engine/base/Random.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Particles.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"
#include "kart/data/KartManager.h"
#include "kart/data/KartStatsDef.h"
#include "kart/data/KartUpgradeDef.h"
#include "kart/physics/KartPhysicsController.h"
#include "kart/physics/KartPhysicsSettings.h"
#include "net/game/MyInterpolateController.h"
#include "presentation/characters/CharacterBuilder.h"
#include "presentation/characters/KartCharacterController.h"
#include "presentation/cosmetics/KartCustomizationDef.h"
#include "presentation/decals/DecalManager.h"
#include "presentation/karts/DriftParticleHelper.h"
#include "presentation/karts/KartEffectsController.h"
#include "presentation/karts/KartExhaustController.h"
#include "presentation/karts/KartShaker.h"
#include "presentation/karts/KartVisualController.h"
#include "presentation/karts/TireVisualController.h"
#include "presentation/sound/EngineSound.h"
#include "progression/career/FtueCupController.h"
#include "startup/assets/AssetManager.h"

#include <algorithm>

namespace {

template<class Cosmetic>
int IndexOf(const std::vector<Ref<Cosmetic>>& cosmetics, std::string_view id) {
    const auto found = std::ranges::find_if(cosmetics, [&](const Ref<Cosmetic>& each) { return each->skinID == id; });
    return found != cosmetics.end() ? static_cast<int>(found - cosmetics.begin()) : 0;
}

template<class Cosmetic>
const Cosmetic& AtClamped(const std::vector<Ref<Cosmetic>>& cosmetics, int index) {
    return *cosmetics.at(Clamp(index, 0, static_cast<int>(cosmetics.size()) - 1));
}

template<class Cosmetic, class Test>
const std::string& DrawID(std::vector<Ref<Cosmetic>> candidates, Test isAllowed) {
    std::erase_if(candidates, [&](const Ref<Cosmetic>& each) { return !isAllowed(*each); });
    return candidates.at(Random::looks.Int(0, static_cast<int>(candidates.size())))->skinID;
}

Ref<Texture> LoadPicture(const std::string& name) {
    return AssetManager::LoadByAddress<Texture>(name, ".png");
}

Ref<Texture> LoadAndTell(const std::string& name, std::string_view what) {
    Ref<Texture> texture = LoadPicture(name);
    Log::Info(fmt::format("{} is null: {}", what, texture ? "False" : "True"));
    return texture;
}

/// Leaves `group` with one child for each alignment.
void PlaceExhausts(SceneObject& group, const std::vector<ExhaustAlignment>& alignments) {
    const int count = static_cast<int>(alignments.size());
    while (group.ChildCount() > count)
        group.Child(group.ChildCount() - 1)->DestroyNow();
    while (group.ChildCount() < count)
        SceneObject::Create(group.Child(0), &group);
    for (int i = 0; i < count; ++i) {
        group.Child(i)->transform->SetLocalPosition(alignments[i].LocalPosition);
        group.Child(i)->transform->SetLocalEuler(alignments[i].LocalRotation);
    }
}

} // namespace

void KartDef::Describe(Description<KartDef>& d) {
    d.Field("kartID", &KartDef::kartID);
    d.Field("friendlyName", &KartDef::friendlyName);
    d.Field("description", &KartDef::description);
    d.Field("kartIcon", &KartDef::kartIcon);
    d.Field("hideShoes", &KartDef::hideShoes);
    d.Field("kartStats", &KartDef::kartStats);
    d.Field("kartUpgrades", &KartDef::kartUpgrades);
    d.Field("engineSound", &KartDef::engineSound, Mark::Required);
    d.Field("kartSkins", &KartDef::kartSkins);
    d.Field("shadowSprite", &KartDef::shadowSprite);
    d.Field("characterRoot", &KartDef::characterRoot);
    d.Field("visualRoot", &KartDef::visualRoot);
    d.Field("trailRoot", &KartDef::trailRoot, Mark::Required);
    d.Field("kartModel", &KartDef::kartModel, Mark::Required);
    d.Field("modelRoot", &KartDef::modelRoot, Mark::Required);
    d.Field("decalRoot", &KartDef::decalRoot, Mark::Required);
    d.Field("GlideParticles", &KartDef::GlideParticles);
    d.Field("driftParticles", &KartDef::driftParticles);
    d.Field("driftParticleDistance", &KartDef::driftParticleDistance);
    d.Field("blueBoost", &KartDef::blueBoost);
    d.Field("yellowBoost", &KartDef::yellowBoost);
    d.Field("violetBoost", &KartDef::violetBoost);
    d.Field("damageTrailParticles", &KartDef::damageTrailParticles);
    d.Field("tireVisuals", &KartDef::tireVisuals);
    d.Field("DefaultMesh", &KartDef::DefaultMesh);
    d.Field("ExhaustParents", &KartDef::ExhaustParents);
    d.Field("shakeSpeed", &KartDef::shakeSpeed);
    d.Field("shakeAmountY", &KartDef::shakeAmountY);
    d.Field("shakeAmountX", &KartDef::shakeAmountX);
    d.Field("shakeDuringDriving", &KartDef::shakeDuringDriving);
}

void KartDef::OnFieldsRead() {
    // A template without an id is only the pattern that karts are made from.
    if (object->IsTemplate() && !kartID.empty() && (kartSkins.empty() || !kartSkins.front()->IncludedInFtue))
        Log::Error(object->name + " Default skin missing or not included in FTUE!");
}

void KartDef::AttachToParent() {
    Get<MyInterpolateController>()->target = transform->Parent();
    InParents<KartCharacterController>()->characterRoot = characterRoot;
    modelRoot->object->Add<KartShaker>()->InitializeRaceShakeSettings(shakeSpeed, shakeAmountX, shakeAmountY,
                                                                      shakeDuringDriving);
    AttachTyres();
    AttachEffects();
    InParents<KartExhaustController>()->Initialize(ExhaustParents);

    const Ref<KartPhysicsSettings> settings = InParents<KartPhysicsSettings>();
    settings->KartStatsDef = kartStats;
    settings->KartUpgradeDef = kartUpgrades;

    settings->InChildren<EngineSound>(Inactive::Include)->engineSounds = engineSound->engineSounds;
}

void KartDef::AttachTyres() {
    const Ref<KartPhysicsController> physics = InParents<KartPhysicsController>();
    for (std::size_t i = 0; i < tireVisuals.size(); ++i)
        tireVisuals[i]->wheel = physics->wheels.at(i);
    InParents<KartVisualController>()->tireVisuals = tireVisuals;
}

void KartDef::AttachEffects() {
    KartEffectsController& effects = *InParents<KartEffectsController>();
    effects.rearRight = tireVisuals.at(2);
    effects.rearLeft = tireVisuals.at(3);
    effects.DriftParticles = driftParticles;
    effects.blueBoost = blueBoost;
    effects.yellowBoost = yellowBoost;
    effects.violetBoost = violetBoost;
    effects.damageTrailParticles = damageTrailParticles->Get<Particles>();
    effects.GlideParticles = GlideParticles;
    effects.DriftParticleDistance = driftParticleDistance;
}

Ref<SceneObject> KartDef::SeatDriver(const Ref<CharacterDef>& character) {
    Ref<SceneObject> driver = CharacterBuilder::Instance()->Build(character, characterRoot->object, hideShoes);
    driver->InChildren<Animator>(Inactive::Include)->BeginWith("character_menu");
    return driver;
}

bool KartDef::IsUnLocked() const {
    return User::Me()->GetBlueprintCount(kartID) >= Shared::GetBlueprintCount(kartID);
}

std::string KartDef::GetLocalizedName() const {
    const std::string translated = Texts::Of(friendlyName);
    return translated.empty() ? friendlyName : translated;
}

std::string KartDef::GetLocalizedDescription() const {
    return Texts::Of(description);
}

const KartSkinDef& KartDef::SkinAt(int index) const {
    return AtClamped(kartSkins, index);
}

Ref<Texture> KartDef::GetSkinTexture(int index) const {
    return LoadAndTell(SkinAt(index).TextureName, "Kart Tex");
}

Ref<Texture> KartDef::GetEffectMap(int index) const {
    return LoadAndTell(SkinAt(index).EffectMapName, "Kart Effect Map Tex");
}

Ref<Mesh> KartDef::GetSkinModel(int index) const {
    return SkinAt(index).CarModel;
}

const std::string& KartDef::GetSkinID(int index) const {
    return SkinAt(index).skinID;
}

int KartDef::GetSkinIndex(std::string_view id) const {
    return IndexOf(kartSkins, id);
}

int KartDef::GetTrailIndex(std::string_view id) const {
    return IndexOf(KartTrails(), id);
}

const std::string& KartDef::GetTrailId(int index) const {
    return AtClamped(KartTrails(), index).skinID;
}

Ref<SceneObject> KartDef::GetTrail(int index) const {
    return KartTrails().empty() ? nullptr : AtClamped(KartTrails(), index).trail;
}

int KartDef::GetDecalIndex(std::string_view id) const {
    return IndexOf(KartDecals(), id);
}

void KartDef::UseSkin(std::string_view id) {
    const int index = GetSkinIndex(id);
    const KartSkinDef& skin = SkinAt(index);
    if (!skin.ExhaustAlignments.empty())
        AlignExhausts(skin);
    if (const Ref<Mesh> model = GetSkinModel(index))
        kartModel->mesh = model;

    const Ref<Material> material = kartModel->Own();
    material->Set("_MainTex", LoadPicture(skin.TextureName));
    material->Set("_EffectMap", LoadPicture(skin.EffectMapName));
}

void KartDef::AlignExhausts(const KartSkinDef& skin) {
    const Ref<SceneObject> exhausts = ExhaustParents.at(0)->Parent();
    for (const Ref<SceneObject>& group : {blueBoost, yellowBoost, violetBoost, exhausts})
        PlaceExhausts(*group, skin.ExhaustAlignments);
    ExhaustParents = exhausts->Children();
    if (const Ref<KartExhaustController> controller = InParents<KartExhaustController>())
        controller->Initialize(ExhaustParents);
}

void KartDef::UseTrail(std::string_view id) {
    if (id.empty())
        return;
    if (const Ref<SceneObject> trail = GetTrail(GetTrailIndex(id)))
        SceneObject::Create(trail, trailRoot->object);
}

void KartDef::UseDecal(std::string_view decalJson) {
    if (!decalJson.empty())
        DecalManager::Instance()->BuildDecalsToDecalRoot(DecalManager::ConvertDecalJsonArrayToList(decalJson),
                                                         *decalRoot->object, KartDecals(), "player", kartModel);
}

const std::string& KartDef::GetRandomSkinID() const {
    int count = static_cast<int>(kartSkins.size());
    if (const Ref<FtueCupController>& firstCup = FtueCupController::Instance();
        firstCup && !firstCup->IsFtueCupFinished()) {
        const auto marked =
            std::ranges::count_if(kartSkins, [](const Ref<KartSkinDef>& skin) { return skin->IncludedInFtue; });
        if (marked > 0)
            count = static_cast<int>(marked);
    }
    return GetSkinID(Random::looks.Int(0, count - 1));
}

const std::string& KartDef::GetRandomTrailID(bool allowIAPOnly) const {
    return DrawID(KartTrails(),
                  [&](const KartTrailDef& trail) { return allowIAPOnly || trail.Rarity() != Rarity::IAPONLY; });
}

const std::string& KartDef::GetRandomDecalID(bool allowIAPOnly) const {
    return DrawID(KartDecals(), [&](const KartDecalDef& decal) {
        return allowIAPOnly || (decal.Rarity() != Rarity::IAPONLY && decal.skinID != Decal::none);
    });
}

const std::vector<Ref<KartTrailDef>>& KartDef::KartTrails() {
    return KartManager::Instance()->kartTrails;
}

const std::vector<Ref<KartDecalDef>>& KartDef::KartDecals() {
    return KartManager::Instance()->kartDecals;
}
