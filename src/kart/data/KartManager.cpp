#include "kart/data/KartManager.h"

#include "backend/client/Backend.h"
#include "backend/data/Shared.h"
#include "backend/data/SharedCars.h"
#include "backend/player/PlayerDataHelper.h"
#include "backend/player/User.h"
#include "engine/describe/Description.h"
#include "engine/documents/Settings.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartStatsDef.h"
#include "presentation/cosmetics/KartCustomizationDef.h"
#include "presentation/decals/DecalManager.h"
#include "race/core/LevelManager.h"

#include <algorithm>

namespace {

constexpr std::string_view kartToRestoreKey = "KartToRestore";

Ref<SceneObject> CreateAtOrigin(const Ref<SceneObject>& original, const Ref<SceneObject>& parent = {}) {
    Ref<SceneObject> created = SceneObject::Create(original, parent);
    created->transform->SetLocalPose(Vec3::zero, Quat::identity, Vec3::one);
    return created;
}

} // namespace

void KartManager::Describe(Description<KartManager>& d) {
    d.Field("sharedKart", &KartManager::sharedKart);
    d.Field("karts", &KartManager::karts);
    d.Field("kartTrails", &KartManager::kartTrails);
    d.Field("kartDecals", &KartManager::kartDecals);
    d.Field("garageKarts", &KartManager::garageKarts);
    d.Field("VisibleUpgradeTypes", &KartManager::VisibleUpgradeTypes);
    d.Field("statDisplayRangeMin", &KartManager::statDisplayRangeMin);
    d.Field("statDisplayRangeMax", &KartManager::statDisplayRangeMax);
    d.Field("kartStatVisualRange", &KartManager::kartStatVisualRange);
}

void KartManager::OnEnable() {
    LevelManager::OnLevelLoaded.Add(this, &KartManager::OnLevelLoaded);
    Backend::OnAccountSwitched.Add(this, &KartManager::ForgetSelection);
    RefreshStats();
}

void KartManager::OnDisable() {
    Backend::OnAccountSwitched.Remove(this, &KartManager::ForgetSelection);
    LevelManager::OnLevelLoaded.Remove(this, &KartManager::OnLevelLoaded);
}

void KartManager::OnLevelLoaded() {
    if (Scenes::ActiveName() == LevelManager::MainMenuScene)
        RestoreKart();
}

void KartManager::ForgetSelection() {
    selectedKart = unread;
}

int KartManager::SelectedKartIndex() {
    if (selectedKart < 0)
        selectedKart = ReadSelection();
    return selectedKart;
}

int KartManager::ReadSelection() const {
    try {
        const Json* record = User::Me()->UserData.Find("KART");
        return record ? GetKart((*record)["KART"].AsText()) : 0;
    } catch (const JsonError& error) {
        Log::Error(std::string("initial kart select failed: ") + error.what());
        return 0;
    }
}

void KartManager::SelectKart(int index) {
    selectedKart = index;
    const KartDef& kart = *GetSelectedKart();
    const std::string& id = kart.kartID;
    const std::string skin = Settings::Text(id, kart.GetSkinID(0));
    const std::string trail = Settings::Text(id + "TRAIL");
    const std::string decals = DecalManager::Instance()->GetDecalJSONForKart(id);
    Log::Info("selected kart " + id);

    const std::shared_ptr<User> me = User::Me();
    me->ChangeUserData("KART",
                       PlayerDataHelper::GetKartJson(id, skin, me->GetKartUpgrades(id), me->GetSelectedParts(id), trail,
                                                     decals, GetKartLevel(id)));
}

void KartManager::SelectKart(std::string_view id) {
    SelectKart(IndexOf(id).value_or(unread));
}

Ref<KartDef> KartManager::GetSelectedKart() {
    selectedKart = ClampedIndex(SelectedKartIndex());
    return karts.at(selectedKart);
}

void KartManager::LendKart(std::string_view id) {
    // When a search is begun again, the selected kart is the lent one already.
    if (!Settings::Has(kartToRestoreKey)) {
        Settings::Set(kartToRestoreKey, GetSelectedKart()->kartID);
        Settings::Save();
    }
    SelectKart(id);
}

void KartManager::RestoreKart() {
    if (Settings::Has(kartToRestoreKey)) {
        SelectKart(Settings::Text(kartToRestoreKey, GetKart(0)->kartID));
        Settings::Remove(kartToRestoreKey);
        Settings::Save();
    } else if (!GetSelectedKart()->IsUnLocked()) {
        SelectKart(0);
    }
}

std::optional<int> KartManager::IndexOf(std::string_view id) const {
    for (int index = 0; index < std::ssize(karts); ++index)
        if (karts[index]->kartID == id)
            return index;
    return {};
}

int KartManager::ClampedIndex(int index) const {
    return Clamp(index, 0, static_cast<int>(karts.size()) - 1);
}

Ref<KartDef> KartManager::GetKart(int index) const {
    return karts.at(ClampedIndex(index));
}

int KartManager::GetKart(std::string_view id) const {
    return IndexOf(id).value_or(0);
}

Ref<KartDef> KartManager::GetKartDef(std::string_view id) const {
    return GetKart(GetKart(id));
}

Ref<SceneObject> KartManager::GetKartInstance(std::string_view id) const {
    Ref<SceneObject> kart = SceneObject::Create(sharedKart);
    try {
        CreateAtOrigin(GetKartDef(id)->object, kart)->Get<KartDef>()->AttachToParent();
    } catch (...) {
        // A half-made kart would start without a player.
        kart->DestroyNow();
        throw;
    }
    return kart;
}

Ref<SceneObject> KartManager::GetVisualKartInstance(int index) const {
    return CreateAtOrigin(garageKarts.at(ClampedIndex(index)));
}

const std::string& KartManager::GetDefaultKartID() const {
    for (const Ref<KartDef>& kart : karts)
        if (Shared::GetBlueprintCount(kart->kartID) == 0)
            return kart->kartID;
    return GetKart(0)->kartID;
}

int KartManager::GetKartLevel(std::string_view id) const {
    const BackendCar* car = User::Me()->GetBackendCar(id);
    return car ? car->Level : 1;
}

int KartManager::GetSelectedKartLevel() {
    return GetKartLevel(GetSelectedKart()->kartID);
}

std::vector<Ref<KartCustomizationDef>> KartManager::GetAllCustomizationDefs() const {
    std::vector<Ref<KartCustomizationDef>> all;
    for (const Ref<KartDef>& kart : karts)
        all.insert(all.end(), kart->kartSkins.begin(), kart->kartSkins.end());
    all.insert(all.end(), kartTrails.begin(), kartTrails.end());
    all.insert(all.end(), kartDecals.begin(), kartDecals.end());
    return all;
}

std::optional<SharedCarSkin> KartManager::GetSharedCarSkin(std::string_view id) const {
    for (const SharedCarSkin& skin : Shared::GetAllSharedCarSkins())
        if (skin.Name == id)
            return skin;
    return {};
}

bool KartManager::IsKartSkinIncludedInFTUE(std::string_view skinId) const {
    for (const Ref<KartCustomizationDef>& cosmetic : GetAllCustomizationDefs())
        if (cosmetic->skinID == skinId)
            return cosmetic->IncludedInFtue;
    return false;
}

void KartManager::RefreshStats() {
    for (const KartUpgradeType type : EnumValues<KartUpgradeType>()) {
        StatValueRange range{infinity, -infinity};
        for (const Ref<KartDef>& kart : karts) {
            const float first = kart->kartStats->DefaultValues.GetStat(type);
            const float last = kart->kartStats->MaxValues.GetStat(type);
            range = {std::min({range.Min, first, last}), std::max({range.Max, first, last})};
        }
        kartStatExtremes[type] = range;
    }
}

float KartManager::ShareOfRange(KartUpgradeType type, float value) const {
    const StatValueRange& range = kartStatExtremes.at(type);
    return InverseLerp(range.Min, range.Max, value);
}

float KartManager::GetStatVisualT(KartUpgradeType type, float value) const {
    return Lerp(statDisplayRangeMin, statDisplayRangeMax, ShareOfRange(type, value));
}

int KartManager::GetKartStatDisplayValue(KartUpgradeType type, const KartStatsDef& stats, float t) const {
    const float value = stats.GetStat(type, t);
    Log::Info(fmt::format("stat value for {}: {}", EnumName(type), value));
    const auto range = static_cast<float>(kartStatVisualRange);
    return RoundToInt(Lerp(statDisplayRangeMin * range, statDisplayRangeMax * range, ShareOfRange(type, value)));
}

int KartManager::GetStatVisualDifference(KartUpgradeType type, const KartStatsDef& stats, float startT,
                                         float endT) const {
    return GetKartStatDisplayValue(type, stats, endT) - GetKartStatDisplayValue(type, stats, startT);
}
