#include "backend/player/PlayerDataHelper.h"

#include "backend/client/Backend.h"
#include "backend/player/User.h"
#include "engine/describe/Description.h"
#include "kart/data/KartManager.h"
#include "kart/physics/KartBatteryController.h"
#include "kart/physics/KartBoostController.h"
#include "kart/physics/KartPhysicsController.h"
#include "net/GameHelper.h"
#include "net/Player.h"
#include "presentation/characters/CharacterBuilder.h"
#include "presentation/characters/CharacterDef.h"
#include "race/core/LapCheck.h"
#include "ui/MenuStateController.h"
#include "weapons/WeaponController.h"

namespace {

/// These objects also come from other players, so a member of the wrong kind counts as missing.
std::string TextOf(const Json* object, std::string_view key) {
    return object && (*object)[key].IsText() ? (*object)[key].AsText() : "";
}

Json ProgressOf(const SceneObject& kart) {
    const Ref<KartPhysicsController> physics = kart.Get<KartPhysicsController>();
    return Json::Object({{"Id", Backend::CurrentCar()},
                         {"DRIVE_METERS", physics->GetDistanceDriven()},
                         {"DRIFT_METERS", physics->GetDistanceDrifted()},
                         {"FINISH_RACE_ANY", 1},
                         {"COLLECT_POWERUP", kart.Get<WeaponController>()->collectedItemCount},
                         {"COLLECT_LIGHTNING", kart.Get<KartBatteryController>()->GetCollectedCoinAmount()},
                         {"OVERTAKE_PLAYERS", kart.Get<LapCheck>()->Overtakes()},
                         {"DRIFT_BOOSTS", kart.Get<KartBoostController>()->GetDriftBoosts().size()},
                         {"DRIVE_METERS_NO_STEER", physics->GetDistanceDrivenNoSteer()}});
}

void PostUserData(std::function<void(bool)> onSaved) {
    const Json& userData = User::Me()->UserData;
    Backend::Instance()->SaveUserData(userData,
                                      [posted = userData, onSaved = std::move(onSaved)](HttpRequest& request) {
                                          // What has changed since the post began is still to be saved.
                                          if (request.IsSuccess() && User::Me()->UserData == posted)
                                              User::Me()->HasUserDataChanged = false;
                                          if (onSaved)
                                              onSaved(request.IsSuccess());
                                      });
}

} // namespace

Json PlayerDataHelper::GetKartJson(const std::string& carID, const std::string& skinID, std::span<const float> upgrades,
                                   std::span<const BackendPart> activeParts, const std::string& trailID,
                                   const std::string& decals, int kartLevel) {
    constexpr float noUpgrades[] = {0, 0, 0, 0};
    if (upgrades.size() < std::size(noUpgrades))
        upgrades = noUpgrades;
    Json kart = Json::Object({{"KART", carID},
                              {"SKIN", skinID},
                              {"UPGRADESCALARS", Write(std::vector(upgrades.begin(), upgrades.end()))},
                              {"PARTS", Write(std::vector(activeParts.begin(), activeParts.end()))}});
    if (kartLevel >= 0)
        kart.Set("LEVEL", kartLevel);
    kart.Set("TRAIL", trailID);
    kart.Set("DECALS", decals);
    return kart;
}

std::string PlayerDataHelper::LoadKartID(const Json* kart) {
    return kart && kart->IsObject() ? TextOf(kart, "KART") : KartManager::Instance()->GetDefaultKartID();
}

std::string PlayerDataHelper::LoadKartSkin(const Json* kart) {
    return TextOf(kart, "SKIN");
}

std::string PlayerDataHelper::LoadKartTrail(const Json* kart) {
    return TextOf(kart, "TRAIL");
}

std::string PlayerDataHelper::LoadKartDecals(const Json* kart) {
    return TextOf(kart, "DECALS");
}

Json PlayerDataHelper::GetCharacterJson(Ref<CharacterDef> characterDef) {
    return characterDef ? Json::Object({{"CHAR", characterDef->Name()}}) : Json::Object();
}

Ref<CharacterDef> PlayerDataHelper::LoadCharacter(const Json* character) {
    return CharacterBuilder::Instance()->GetCharacter(TextOf(character, "CHAR"));
}

bool PlayerDataHelper::InvitesAllowed(const Json& userData) {
    return userData["AllowInvites"] != Json(false);
}

void PlayerDataHelper::SetInvitesAllowed(bool invitesAllowed) {
    User::Me()->ChangeUserData("AllowInvites", invitesAllowed);
    SaveMyUserData();
}

void PlayerDataHelper::SaveMyUserData(std::function<void(bool)> onSaved) {
    if (!Backend::HasLoggedIn())
        Log::Warning("Not saving user data because not logged in yet!");
    else if (User::Me()->HasUserDataChanged)
        PostUserData(std::move(onSaved));
    else if (Instance() && Instance()->pendingProgress)
        Instance()->PostPendingProgress();
    else if (onSaved)
        onSaved(true);
}

/// The backend adds the amounts up, so one race must not be under way twice.
void PlayerDataHelper::PostPendingProgress() {
    if (std::exchange(isPostingProgress, true))
        return;
    const Json posted = *pendingProgress;
    Backend::Instance()->PostProgress(posted, [self = Ref<PlayerDataHelper>(this), posted](HttpRequest& request) {
        if (!self)
            return;
        self->isPostingProgress = request.IsResendPending;
        if (request.IsSuccess() && self->pendingProgress == posted)
            self->pendingProgress.reset();
    });
}

void PlayerDataHelper::OnAwake() {
    MenuStateController::OnMenuStateChanged.Add(this, &PlayerDataHelper::OnMenuStateChanged);
    MenuStateController::OnMenuStartRace.Add(this, &PlayerDataHelper::OnSavePoint);
    GameHelper::OnGameFinished.Add(this, &PlayerDataHelper::OnGameFinished);
}

void PlayerDataHelper::Describe(Description<PlayerDataHelper>& d) {
    d.Method("OnGarageClose", &PlayerDataHelper::OnGarageClose);
}

void PlayerDataHelper::OnSavePoint() {
    if (Backend::Instance() && Backend::Instance()->HasServer())
        SaveMyUserData();
}

void PlayerDataHelper::OnMenuStateChanged(const std::string&) {
    OnSavePoint();
}

void PlayerDataHelper::OnGarageClose() {
    OnSavePoint();
}

void PlayerDataHelper::OnPause(bool paused) {
    if (paused)
        OnSavePoint();
}

void PlayerDataHelper::OnGameFinished() {
    const std::shared_ptr<Player> player = GameHelper::Instance()->GetPlayer();
    if (player && player->Kart())
        pendingProgress = Json::Object({{"Kart", ProgressOf(*player->Kart())}});
}
