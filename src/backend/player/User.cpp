#include "backend/player/User.h"

#include "backend/FindBy.h"
#include "backend/client/Backend.h"
#include "backend/data/Currency.h"
#include "backend/data/Shared.h"
#include "backend/player/PlayerDataHelper.h"
#include "core/JsonExtensions.h"
#include "engine/documents/Settings.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "kart/data/PartDef.h"
#include "net/game/GameHelper.h"

#include <set>

namespace {

template<class List, class Value>
bool Contains(const List& list, const Value& value) {
    return std::ranges::find(list, value) != list.end();
}

std::string SelectedPartsKey(const std::string& kartName) {
    return kartName + "_PARTS";
}

bool HasClanLevel(const User& user, int level) {
    const std::shared_ptr<User> me = User::Me();
    if (!user.HasClan() || !me->HasClan())
        return false;
    const auto member = std::ranges::find(me->Clan->Members, user.Id, &ClanMember::UserId);
    return member != me->Clan->Members.end() && member->Level >= level;
}

bool OwnsPaintJob(const User& user, const std::string& skinId) {
    // An unknown id gives a kart's first paint job.
    for (const Ref<KartDef>& kart : KartManager::Instance()->karts)
        if (kart->GetSkinID(kart->GetSkinIndex(skinId)) == skinId)
            return Contains(user.GetCarSkins(kart->kartID), skinId);
    return false;
}

bool Owns(const User& user, const SharedChestDrop& drop) {
    if (drop.type == "SKIN" && !drop.skinName.empty())
        return Contains(user.CharacterPieces, drop.skinName);
    return drop.type == "CAR_SKIN" && !drop.carSkinName.empty() && OwnsPaintJob(user, drop.carSkinName);
}

} // namespace

std::shared_ptr<User> User::Me() {
    return Backend::User();
}

bool User::IsPlayer() const {
    return Id == Me()->Id;
}

int User::BestSkillRating() {
    const std::shared_ptr<User> me = Me();
    return std::max(me->SkillRating, me->UserData["PlayerStats"].Get("HighestTrophies", me->SkillRating));
}

std::string User::ToString() const {
    return fmt::format("#{} ({})", Id, Username);
}

const BackendCar* User::GetBackendCar(std::string_view carId) const {
    return FindBy(Cars, &BackendCar::Name, carId);
}

std::vector<std::string> User::GetCars() const {
    std::vector<std::string> ids;
    for (const BackendCar& car : Cars)
        if (car.IsUnlocked)
            ids.push_back(car.Name);
    return ids;
}

std::vector<std::string> User::GetCarSkins(std::string_view carId) const {
    const BackendCar* car = GetBackendCar(carId);
    return car ? car->Skins : std::vector<std::string>();
}

int User::GetBlueprintCount(std::string_view carId) const {
    const BackendCar* car = GetBackendCar(carId);
    return car ? car->BlueprintCount : 0;
}

bool User::IsUnlocked(std::string_view carId) const {
    const BackendCar* car = GetBackendCar(carId);
    return car && car->IsUnlocked;
}

std::vector<BackendPart> User::GetParts(std::string_view carId) const {
    const BackendCar* car = GetBackendCar(carId);
    return car ? car->Parts : std::vector<BackendPart>();
}

int User::GetUpgradeLevel(std::string_view carId) const {
    const BackendCar* car = GetBackendCar(carId);
    return car ? car->GetCurrentLevel() : 0;
}

float User::GetUpgradeTWithoutParts(std::string_view carId) const {
    const BackendCar* car = GetBackendCar(carId);
    return car ? car->GetLevelScalar() : 0;
}

float User::GetUpgradeTWithParts(const std::string& carId, KartUpgradeType upgradeType, int overrideLevel) const {
    float factor = 1;
    for (const BackendPart& part : GetSelectedParts(carId)) {
        const Ref<PartDef> definition = part.partDef();
        if (!definition)
            continue;
        for (const PartStatModifier& modifier : definition->StatModifiers)
            if (modifier.UpgradeType == upgradeType)
                factor *= modifier.GetValue(part.GetLevelScalar());
    }
    const BackendCar* car = GetBackendCar(carId);
    return (car ? car->GetLevelScalar(overrideLevel) : 0) + (factor - 1);
}

std::vector<float> User::GetKartUpgrades(std::string_view kartName) const {
    return std::vector(upgradableStatCount, GetUpgradeTWithoutParts(kartName));
}

const BackendPart* User::GetPart(std::string_view partId) const {
    return FindBy(Parts, &BackendPart::Name, partId);
}

bool User::CanUpgrade(const std::string& partName, bool ignoreCoins) const {
    const BackendPart* part = GetPart(partName);
    if (!part) {
        Log::Error("Tried to fetch upgrade status for part " + partName + " and it was NULL!");
        return false;
    }
    const PartUpgradePrice* price = part->NextUpgradePrice();
    return price && part->Count >= price->parts && (ignoreCoins || Me()->GetBalance("coins") >= price->coins);
}

std::vector<BackendPart> User::GetSelectedParts(const std::string& kartName) const {
    const std::string stored = Settings::Text(SelectedPartsKey(kartName), "[]");
    Log::Info("Get selected parts: " + stored);
    using Names = std::vector<std::string>;
    std::vector<BackendPart> selected;
    for (const std::string& name : JsonExtensions::ParseJson<Names>(stored).value_or(Names()))
        if (const BackendPart* part = GetPart(name))
            selected.push_back(*part);
    return selected;
}

void User::SelectPartsForKart(const std::string& kartName, std::span<const BackendPart> parts) const {
    Settings::Set(SelectedPartsKey(kartName), JsonExtensions::GetJsonString(NamesOf(parts)));
    Settings::Save();
}

bool User::IsPartSelected(const std::string& kartName, std::string_view partName) const {
    return Contains(NamesOf(GetSelectedParts(kartName)), partName);
}

const BackendBalance* User::GetBalanceDef(std::string_view currencyName) const {
    return FindBy(Balances, &BackendBalance::Name, currencyName);
}

int User::GetBalance(std::string_view currencyName) const {
    static std::set<std::string> missedBalances;
    if (const BackendBalance* balance = GetBalanceDef(currencyName))
        return balance->Amount;
    // Counters ask in every frame.
    if (!missedBalances.emplace(currencyName).second)
        return 0;
    Log::Error(fmt::format("trying to check nonexisting balance {}", currencyName));
    for (const BackendBalance& balance : Balances)
        Log::Info(fmt::format("{}: {}", balance.Name, balance.Amount));
    return 0;
}

const BackendHighscore* User::GetHighscore(std::string_view trackID) const {
    const BackendHighscore* best = nullptr;
    for (const BackendHighscore& score : Highscores)
        if (score.Leaderboard == trackID && (!best || score.Score < best->Score))
            best = &score;
    return best;
}

bool User::HasClaimedDailyDeal(int index) const {
    return Contains(DailyDealsClaimed, uint8_t(index));
}

bool User::CanOpenVideoChest(std::string_view chestName) const {
    const SharedChestType* chest = Shared::GetChestDef(chestName);
    const BackendBalance* tokens = chest ? GetBalanceDef(chest->VideoCurrency) : nullptr;
    return tokens && tokens->Amount > 0;
}

bool User::ChestContainsOwnedItems(const SharedChestType& chestDef) const {
    for (const std::vector<SharedChestDrop>& group : chestDef.Drops)
        for (const SharedChestDrop& drop : group)
            if (Owns(*this, drop))
                return true;
    return false;
}

void User::CacheZestPassFreeTokens() const {
    CachedZestPassFreeTokens = GetBalance(Currency::passAllowance);
}

void User::CacheEarnedZestPassToken() const {
    const BackendBalance* tokens = GetBalanceDef(Currency::passTokens);
    CachedEarnedZestPassTokens = tokens ? tokens->Amount : 0;
}

bool User::IsClanLeader() const {
    return HasClanLevel(*this, Shared::sharedData().Clans.LeaderLevel);
}

bool User::IsClanSeniorMember() const {
    return HasClanLevel(*this, Shared::sharedData().Clans.SeniorLevel);
}

void User::ChangeUserData(const std::string& key, Json value) {
    const std::string text = value.Text();
    if (const Json* present = UserData.Find(key); present && present->Text() == text)
        return;
    UserData.Set(key, std::move(value));
    if (this != Me().get()) {
        Log::Info("Only changed data locally for user other than the player");
        return;
    }
    if (const Ref<GameHelper>& raceRoom = GameHelper::Instance())
        raceRoom->UpdateClientData("User", GetPublicObject());
    HasUserDataChanged = true;
    Log::Info("set new userdata item: " + key + " = " + text);
    OnUserChanged.Raise();
}

void User::SetUserData(Ref<CharacterDef> character, const std::string& carId, const std::string& skinID,
                       const std::string& trailID, const std::string& decals, std::span<const float> upgrades,
                       std::span<const BackendPart> parts) {
    const int level = UserData["KART"].Get("LEVEL", 1);
    UserData.Set("KART", PlayerDataHelper::GetKartJson(carId, skinID, upgrades, parts, trailID, decals, level));
    UserData.Set("CHARACTER", PlayerDataHelper::GetCharacterJson(character));
}

Json User::GetPublicObject() const {
    return Json::Object({{"Id", Id},
                         {"Username", Username},
                         {"Country", Country},
                         {"Region", Region},
                         {"Version", Version},
                         {"SkillRating", SkillRating},
                         {"UserData", UserData},
                         {"ZestPassActive", ZestPassActive}});
}

void User::FetchUserData(std::function<void(std::shared_ptr<User>)> callback) const {
    Backend::Instance()->UserProfile(Id, [callback = std::move(callback)](HttpRequest& request) {
        std::optional<User> profile;
        if (request.IsSuccess())
            profile = JsonExtensions::ParseJson<User>(request.Response());
        else
            Log::Warning("Null callback from fetchuserdata!");
        callback(profile ? std::make_shared<User>(std::move(*profile)) : nullptr);
    });
}

void User::ResetAdminMessage() const {
    Backend::Instance()->ResetAdminMessage();
}

void User::OnFieldsRead() {
    if (UserData.IsNull())
        UserData = Json::Object();
    JsonExtensions::JObject(&UserData);
}
