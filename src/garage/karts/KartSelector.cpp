/*
 * Keeps one kart model on the stage and dresses it in the looks stored for it. A change of kart
 * goes through `Show`, which replaces the model, seats the driver and ends in `UpdateSkin`;
 * `Equip` stores a choice and then takes that same last step. The shown index is separate from the
 * manager's selected one, and `SelectCurrent` carries the first over to the second.
 */
#include "garage/karts/KartSelector.h"

#include "backend/client/Backend.h"
#include "backend/player/PlayerDataHelper.h"
#include "backend/player/User.h"
#include "engine/documents/Settings.h"
#include "engine/scene/SceneObject.h"
#include "garage/karts/GarageKartController.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "presentation/characters/CharacterDef.h"
#include "presentation/characters/ExpressionController.h"
#include "presentation/cosmetics/KartCustomizationDef.h"
#include "startup/assets/AssetManager.h"

namespace {

constexpr float headingOnStage = 250;

/// What follows a kart's id in the key under which this kind of choice is stored.
const char* KeySuffixOf(const KartCustomizationDef& cosmetic) {
    // For a kart with the id `abc`, the paint lies under `abc`, the trail under `abcTRAIL` and the
    // decal under `abcDECAL`. The getters at the end build the same keys, so both places must
    // change together.
    if (dynamic_cast<const KartSkinDef*>(&cosmetic))
        return "";
    return dynamic_cast<const KartTrailDef*>(&cosmetic) ? "TRAIL" : "DECAL";
}

} // namespace

void KartSelector::ShowSelectedKart() {
    const int selected = KartManager::Instance()->SelectedKartIndex();
    // The driver is seated when the model is built, so another driver calls for a new model even
    // if the kart is the same.
    if (!kartObj || currentKart != selected || shownDriver != User::Me()->UserData["CHARACTER"].Text())
        Show(selected);
}

void KartSelector::SetCurrentKart(std::string_view kartID) {
    Show(KartManager::Instance()->GetKart(kartID));
}

void KartSelector::Show(int index) {
    const KartManager& karts = *KartManager::Instance();
    // Stepping past either end stays on the last kart there: with 8 karts, -1 becomes 0 and 8
    // becomes 7. The list must hold at least one.
    currentKart = Clamp(index, 0, static_cast<int>(karts.karts.size()) - 1);
    if (kartObj)
        kartObj->Destroy();
    kartObj = karts.GetVisualKartInstance(currentKart);
    kartObj->SetParent(object, Keep::Local);
    kartObj->transform->SetLocalEuler({0, headingOnStage, 0});
    // Added before `UpdateSkin`, which fetches it to put on trail and decals.
    kartObj->Add<GarageKartController>();
    kartObj->SetLayer(Layer::Named("garage"), true);

    const Json& data = User::Me()->UserData;
    shownDriver = data["CHARACTER"].Text();
    GetCurrentKart().SeatDriver(PlayerDataHelper::LoadCharacter(data.Find("CHARACTER")));
    UpdateSkin();
}

void KartSelector::UpdateSkin() {
    KartDef& kart = GetCurrentKart();
    // A texture that the new look shares with the old one is still in use, so it is given back
    // only when the address differs.
    if (const std::string& paint = kart.kartSkins.at(GetCurrentSkin())->TextureName; paint != shownPaint)
        AssetManager::ReleaseAsset(std::exchange(shownPaint, paint));
    kart.UseSkin(kart.GetSkinID(GetCurrentSkin()));
    GarageKartController& model = *kartObj->Get<GarageKartController>();
    model.SetTrail(kart.GetTrail(GetCurrentTrail()));
    model.SetDecals();
}

void KartSelector::SelectCurrent() const {
    // Set first, because `PublishSelectedKart` reads the index back from the manager.
    KartManager::Instance()->SetSelectedKartIndex(currentKart);
    PublishSelectedKart();
}

void KartSelector::PublishSelectedKart() {
    KartManager& karts = *KartManager::Instance();
    karts.SelectKart(karts.SelectedKartIndex());
    // At once: a window that is closed in the garage passes no other moment of saving.
    if (Backend::HasLoggedIn())
        PlayerDataHelper::SaveMyUserData();
}

void KartSelector::Cheer() const {
    if (const Ref<ExpressionController> face = kartObj->InChildren<ExpressionController>())
        face->SetExpression(ExpressionType::Victory);
}

void KartSelector::PublishLooks() const {
    // Changing the looks of a kart that is merely being looked at must not make it the selected
    // one.
    if (currentKart == KartManager::Instance()->SelectedKartIndex())
        KartManager::Instance()->SelectKart(currentKart);
}

void KartSelector::Equip(const KartCustomizationDef& cosmetic) {
    // Stored before `UpdateSkin`, which reads the choices from the settings and isn't told of the
    // cosmetic.
    Settings::Set(GetCurrentKart().kartID + KeySuffixOf(cosmetic), cosmetic.skinID);
    Settings::Save();
    UpdateSkin();
    PublishLooks();
}

bool KartSelector::IsEquipped(const KartCustomizationDef& cosmetic) const {
    const KartDef& kart = GetCurrentKart();
    // The id is compared with paint, trail and decal in turn without asking its kind, which relies
    // on no two kinds sharing an id.
    return cosmetic.skinID == kart.GetSkinID(GetCurrentSkin()) ||
           cosmetic.skinID == kart.GetTrailId(GetCurrentTrail()) ||
           cosmetic.skinID == KartDef::KartDecals().at(GetCurrentDecal())->skinID;
}

KartDef& KartSelector::GetCurrentKart() const {
    // This is the definition on the shown model itself, so a kart must have been shown before this
    // or the getters below are called.
    return *kartObj->Get<KartDef>();
}

int KartSelector::GetCurrentSkin() const {
    return GetCurrentKart().GetSkinIndex(Settings::Text(GetCurrentKart().kartID));
}

int KartSelector::GetCurrentTrail() const {
    return GetCurrentKart().GetTrailIndex(Settings::Text(GetCurrentKart().kartID + "TRAIL"));
}

int KartSelector::GetCurrentDecal() const {
    return GetCurrentKart().GetDecalIndex(Settings::Text(GetCurrentKart().kartID + "DECAL"));
}
