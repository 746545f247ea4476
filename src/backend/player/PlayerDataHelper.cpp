#include "backend/player/PlayerDataHelper.h"

#include "backend/client/Backend.h"
#include "backend/player/User.h"
#include "core/Menus.h"
#include "engine/describe/Description.h"
#include "engine/documents/Codes.h"
#include "engine/documents/Settings.h"
#include "kart/data/KartManager.h"
#include "kart/physics/KartBatteryController.h"
#include "kart/physics/KartBoostController.h"
#include "kart/physics/KartPhysicsController.h"
#include "net/game/GameHelper.h"
#include "net/room/Player.h"
#include "presentation/characters/CharacterBuilder.h"
#include "race/core/LapCheck.h"
#include "ui/menu/MenuLink.h"
#include "ui/menu/MenuStateController.h"
#include "weapons/core/WeaponController.h"

namespace {

/// The last race's statistics, until the backend has them.
constexpr std::string_view progressKey = "UnsavedProgress";

/// These objects also come from other players, so a member of the wrong kind counts as missing.
std::string TextOf(const Json* object, std::string_view key) {
    return object && (*object)[key].IsText() ? (*object)[key].AsText() : "";
}

std::vector<Ref<AccessoryDef>> AccessoriesOf(const Json* character) {
    std::vector<Ref<AccessoryDef>> known;
    for (const AccessoryType slot : EnumValues<AccessoryType>()) {
        Ref<AccessoryDef> accessory = CharacterBuilder::Instance()->GetAccessory(TextOf(character, EnumName(slot)));
        if (accessory && accessory->type == slot)
            known.push_back(std::move(accessory));
    }
    return known;
}

enum class EmptySlots { Leave, Fill };

std::vector<Ref<CharacterPieceDef>> PiecesOf(const Json* character, EmptySlots emptySlots) {
    const CharacterBuilder& builder = *CharacterBuilder::Instance();
    std::vector<Ref<CharacterPieceDef>> known;
    for (const CharacterPieceType slot : EnumValues<CharacterPieceType>()) {
        Ref<CharacterPieceDef> piece = builder.GetPiece(TextOf(character, EnumName(slot)));
        if (!piece || piece->type != slot)
            piece = emptySlots == EmptySlots::Fill ? builder.GetFirstUnlockedPiece(slot) : nullptr;
        if (piece)
            known.push_back(std::move(piece));
    }
    return known;
}

void Dress(CharacterDef& driver, const Json* character, EmptySlots emptySlots) {
    driver.characterPieceDefs = PiecesOf(character, emptySlots);
    driver.accessoryDefs = AccessoriesOf(character);
    if (Ref<CharacterSkinDef> skin = CharacterBuilder::Instance()->GetCharacterSkin(TextOf(character, "SKIN")))
        driver.characterSkinDef = std::move(skin);
}

void CompleteFace(CharacterDef& driver, const CharacterDef& model) {
    for (const Ref<AccessoryDef>& accessory : model.accessoryDefs) {
        const bool isOfFace = accessory->type == AccessoryType::EYES || accessory->type == AccessoryType::MOUTH;
        if (isOfFace && !driver.AccessoryIn(accessory->type))
            driver.accessoryDefs.push_back(accessory);
    }
}

Json ProgressOf(const SceneObject& kart) {
    const Ref<KartPhysicsController> physics = kart.Get<KartPhysicsController>();
    return Json::Object({{"Id", Backend::CurrentCar()},
                         {"DRIVE_METERS", physics->GetDistanceDriven()},
                         {"DRIFT_METERS", physics->GetDistanceDrifted()},
                         {"FINISH_RACE_ANY", 1},
                         {"COLLECT_POWERUP", kart.Get<WeaponController>()->BoxesCollected},
                         {"COLLECT_LIGHTNING", kart.Get<KartBatteryController>()->GetCollectedCoinAmount()},
                         {"OVERTAKE_PLAYERS", kart.Get<LapCheck>()->Overtakes()},
                         {"DRIFT_BOOSTS", kart.Get<KartBoostController>()->GetDriftBoosts().size()},
                         {"DRIVE_METERS_NO_STEER", physics->GetDistanceDrivenNoSteer()}});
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
    Json character = Json::Object();
    if (!characterDef)
        return character;
    for (const Ref<CharacterPieceDef>& piece : characterDef->characterPieceDefs)
        character.Set(EnumName(piece->type), piece->name);
    for (const Ref<AccessoryDef>& accessory : characterDef->accessoryDefs)
        character.Set(EnumName(accessory->type), accessory->name);
    character.Set("SKIN", characterDef->characterSkinDef->name);
    const Ref<CharacterHairColorDef>& hair = characterDef->characterHairColor;
    character.Set("HAIRCOLOR", (hair ? hair : CharacterBuilder::Instance()->GetRandomHairColor())->name);
    return character;
}

Ref<CharacterDef> PlayerDataHelper::LoadCharacter(const Json* character) {
    const CharacterBuilder& builder = *CharacterBuilder::Instance();
    if (!character || !character->IsObject() || builder.forceDefaultCharacter)
        return builder.GetDefaultCharacter();

    const Ref<CharacterDef> driver = builder.GetCharacterDefInstance();
    Dress(*driver, character, EmptySlots::Fill);
    if (builder.forceEyesAndMouth)
        CompleteFace(*driver, *builder.defaultCharacter);
    driver->characterHairColor = builder.GetCharacterHairColor(TextOf(character, "HAIRCOLOR"));
    return driver;
}

void PlayerDataHelper::CopyCharacterData(CharacterDef& characterDef, const Json* character) {
    Dress(characterDef, character, EmptySlots::Leave);
}

bool PlayerDataHelper::InvitesAllowed(const Json& userData) {
    return userData["AllowInvites"] != Json(false);
}

void PlayerDataHelper::SetInvitesAllowed(bool invitesAllowed) {
    User::Me()->ChangeUserData("AllowInvites", invitesAllowed);
    SaveMyUserData();
}

void PlayerDataHelper::SaveMyUserData(SaveCallback onSaved) {
    if (!Backend::HasLoggedIn())
        Log::Warning("Not saving user data because not logged in yet!");
    else if (Backend::Instance()->IsSaving())
        Instance()->waitingSaves.push_back(std::move(onSaved));
    else if (User::Me()->HasUserDataChanged)
        Instance()->PostUserData(std::move(onSaved));
    else if (Settings::Has(progressKey))
        Instance()->PostPendingProgress(std::move(onSaved));
    else if (onSaved)
        onSaved(true);
}

void PlayerDataHelper::PostUserData(SaveCallback onSaved) {
    const Json posted = User::Me()->UserData;
    const auto onReply = [self = Ref(this), posted, onSaved = std::move(onSaved)](HttpRequest& request) {
        // A record in the reply has told what the backend holds, and the flag has been set by that.
        if (request.IsSuccess() && !Backend::CarriesRecord(request) && User::Me()->UserData == posted)
            User::Me()->HasUserDataChanged = false;
        if (onSaved)
            onSaved(request.IsSuccess());
        if (self)
            self->RunWaitingSaves();
    };
    Backend::Instance()->SaveUserData(posted, onReply);
}

void PlayerDataHelper::PostPendingProgress(SaveCallback onSaved) {
    const std::string posted = Settings::Text(progressKey);
    const auto onReply = [self = Ref(this), posted, onSaved = std::move(onSaved)](HttpRequest& request) {
        if (request.IsSuccess() && Settings::Text(progressKey) == posted)
            Settings::Remove(progressKey);
        if (onSaved)
            onSaved(request.IsSuccess());
        if (self)
            self->RunWaitingSaves();
    };
    Backend::Instance()->PostProgress(Json::Parse(posted).value_or(Json()), onReply);
}

void PlayerDataHelper::RunWaitingSaves() {
    if (waitingSaves.empty() || Backend::Instance()->IsSaving())
        return;
    SaveMyUserData([callbacks = std::exchange(waitingSaves, {})](bool isSaved) {
        for (const SaveCallback& onSaved : callbacks)
            if (onSaved)
                onSaved(isSaved);
    });
}

void PlayerDataHelper::OnAwake() {
    MenuStateController::OnMenuStateChanged.Add(this, &PlayerDataHelper::OnMenuStateChanged);
    MenuStateController::OnBackButton.Add(this, &PlayerDataHelper::OnBackButton);
    MenuStateController::OnGarageForward.Add(this, &PlayerDataHelper::OnGarageForward);
    MenuLink::OnMenuStartRace.Add(this, &PlayerDataHelper::OnSavePoint);
    Backend::OnLogin.Add(this, &PlayerDataHelper::OnLogin);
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

void PlayerDataHelper::OnBackButton(const std::string& state) {
    if (state == Menus::garage)
        OnSavePoint();
}

void PlayerDataHelper::OnGarageForward() {
    if (Backend::HasLoggedIn())
        OnSavePoint();
}

void PlayerDataHelper::OnGarageClose() {
    OnSavePoint();
}

void PlayerDataHelper::OnPause(bool paused) {
    if (!paused)
        return;
    SaveAll();
    // Nobody knows whether there will be a return.
    Backend::SaveLocalUser();
}

/// Perhaps the last run ended too soon.
void PlayerDataHelper::OnLogin(bool) {
    SaveAll();
}

void PlayerDataHelper::SaveAll() {
    // The user data go first, and the statistics wait for them.
    OnSavePoint();
    OnSavePoint();
}

void PlayerDataHelper::OnGameFinished() {
    const std::shared_ptr<Player> player = GameHelper::Instance()->GetPlayer();
    if (player && player->Kart())
        Settings::Set(progressKey,
                      Json::Object({{"Race", Codes::NewUuid()}, {"Kart", ProgressOf(*player->Kart())}}).Text());
}
