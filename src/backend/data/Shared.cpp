/*
 * Keeps the game data in one file-wide document that the static look-ups share. On awakening it
 * loads the stored or built-in copy, then asks the backend; a good reply replaces the document, is
 * stored for the next run and raises `OnSharedUpdated`, while a failed one leads to another
 * request after a pause. Look-ups go through `sharedData()`, which loads on demand, so they also
 * work before the object awakes. Many return pointers or references into the document, which end
 * when it is replaced.
 */
#include "backend/data/Shared.h"

#include "backend/FindBy.h"
#include "backend/client/Backend.h"
#include "core/JsonExtensions.h"
#include "economy/offers/KartSegmentOfferController.h"
#include "engine/base/Random.h"
#include "engine/documents/Settings.h"
#include "engine/documents/Unicode.h"
#include "engine/time/Time.h"
#include "kart/data/PartDef.h"
#include "kart/physics/PartHelper.h"

#include <numeric>

namespace {

constexpr std::string_view storedKey = "shared";
constexpr float secondsBeforeRetry = 2;

std::optional<SharedData> document;

/// Every section is optional, so any JSON object would read as a document; one without karts is taken for none.
std::optional<SharedData> ParseDocument(std::string_view text) {
    std::optional<SharedData> parsed = JsonExtensions::ParseJson<SharedData>(text);
    if (parsed && parsed->Cars.empty()) {
        Log::Error("The game data has no \"Cars\"");
        return std::nullopt;
    }
    return parsed;
}

// `lookUp` is the name of the calling method and only heads the log line; the caller picks its own
// fallback for null.
const SharedCar* FindCarOrLog(std::string_view carId, std::string_view lookUp) {
    const SharedCar* car = Shared::GetCarDef(carId);
    if (!car)
        Log::Error(fmt::format("{} error: the game data has no kart \"{}\"", lookUp, carId));
    return car;
}

// Both must hold: "league" in the chest's name, in upper or lower case, and the kart in at least
// one of its groups of drops. A chest that drops the kart but lacks the word doesn't count.
bool UnlocksKartOnRoad(const SharedChestType& chest, std::string_view carId) {
    return Texts::Lower(chest.Name).contains("league") && std::ranges::any_of(chest.Drops, [&](const auto& group) {
               return FindBy(group, &SharedChestDrop::carName, carId) != nullptr;
           });
}

} // namespace

// The local copy comes first, so there is data to read while the request runs or when there is no
// server.
void Shared::OnAwake() {
    Load();
    UpdateShared(false, false);
}

SharedData& Shared::sharedData() {
    if (!document)
        Load();
    return *document;
}

bool Shared::IsSharedLoaded() {
    return document.has_value();
}

void Shared::Load() {
    // Stored text that can't be read or has no karts counts as absent, which leads on to the
    // built-in file.
    document = Settings::Has(storedKey) ? ParseDocument(Settings::Text(storedKey)) : std::nullopt;
    if (!document)
        document = ReadContent<SharedData>("Backend/DefaultShared.json");
}

void Shared::UpdateShared(bool forceRetry, bool forceUpdate) {
    const Ref<Backend>& backend = Backend::Instance();
    // `forceUpdate` overrides only the earlier answer. Without a backend or a server nothing is
    // sent, and no retry is started either.
    if ((IsSharedUpdated && !forceUpdate) || !backend || !backend->HasServer())
        return;
    if (forceRetry)
        requestRetriesLeft = maxRequestRetries;
    LastSharedUpdate = Time::UtcNow();
    // The reply comes later, so `self` is tested before use in case the object is gone by then.
    backend->GetShared([self = Ref<Shared>(this)](HttpRequest& request) {
        if (self)
            self->OnReply(request);
    });
}

void Shared::OnReply(HttpRequest& request) {
    // This request will be sent again by itself, so it counts neither as an answer nor as a
    // failure and uses up no retry.
    if (request.IsResendPending)
        return;
    // A successful request with an unusable body is a failure too; the current document then stays
    // in place.
    std::optional<SharedData> fresh = request.IsSuccess() ? ParseDocument(request.Response()) : std::nullopt;
    if (!fresh)
        return OnFailure();
    document = std::move(fresh);
    // The backend's text is stored unchanged, and `Load` parses it again in the next run.
    Settings::Set(storedKey, std::string(request.Response()));
    Settings::Save();
    IsSharedUpdated = true;
    requestRetriesLeft = maxRequestRetries;
    // A waiting retry would send another request even now, because `RetryLater` forces the update.
    retry.Stop();
    // Raised last, so that listeners already find the new document and `IsSharedUpdated` set.
    OnSharedUpdated.Raise();
}

/// Nobody logs in before the data has come, so it never stops trying.
void Shared::OnFailure() {
    // With 3 retries, the first three failures in a row log the first message and the fourth logs
    // the second. After that the count is negative and failures stay silent.
    if (requestRetriesLeft > 0)
        Log::Error("Shared update error! Attempting to update again...");
    else if (requestRetriesLeft == 0)
        Log::Error("Shared update error! Could not load shared after multiple attempts!");
    --requestRetriesLeft;
    // Stopping the old routine first leaves at most one retry waiting.
    retry.Stop();
    retry = Start(RetryLater());
}

Routine Shared::RetryLater() {
    co_await Seconds(secondsBeforeRetry);
    // The count isn't renewed, or the final message would never come. The update is forced so that
    // a failed refresh is repeated even after an earlier success.
    UpdateShared(false, true);
}

std::vector<std::string> Shared::GetCarList() {
    return NamesOf(sharedData().Cars);
}

const SharedCar* Shared::GetCarDef(std::string_view carId) {
    return FindBy(sharedData().Cars, &SharedCar::Name, carId);
}

int Shared::GetBlueprintCount(std::string_view carId) {
    const SharedCar* car = FindCarOrLog(carId, "GetBlueprintCount");
    return car ? car->BlueprintCount : 0;
}

int Shared::GetScratchCount(std::string_view carId) {
    // Above 0, so an unknown kart reads as one collected in blueprints, not as one on the trophy
    // road.
    constexpr int usualCount = 20;
    const SharedCar* car = FindCarOrLog(carId, "GetScratchCount");
    return car ? car->ScratchCount : usualCount;
}

std::vector<std::string> Shared::GetCarSkinList(std::string_view carId) {
    const SharedCar* car = FindCarOrLog(carId, "GetCarSkinList");
    return car ? NamesOf(car->Skins) : std::vector<std::string>();
}

int Shared::GetSkinPrice(std::string_view carId, std::string_view skinName) {
    const SharedCar* car = GetCarDef(carId);
    const SharedCarSkin* skin = car ? FindBy(car->Skins, &SharedCarSkin::Name, skinName) : nullptr;
    if (!skin)
        Log::Error(fmt::format("GetSkinPrice error: the game data has no \"{}\" for \"{}\"", skinName, carId));
    return skin ? skin->Price : 0;
}

std::vector<SharedCarSkin> Shared::GetAllSharedCarSkins() {
    // Holds copies, so the list stays valid when the document is replaced.
    std::vector<SharedCarSkin> all;
    for (const SharedCar& car : sharedData().Cars)
        std::ranges::copy(car.Skins, std::back_inserter(all));
    std::ranges::copy(sharedData().CarCustomizationDefs.Trails, std::back_inserter(all));
    std::ranges::copy(sharedData().CarCustomizationDefs.Decals, std::back_inserter(all));
    return all;
}

std::vector<std::string> Shared::GetPartList() {
    return NamesOf(sharedData().Parts);
}

std::vector<std::string> Shared::GetPartList(std::string_view carId) {
    const SharedCar* car = FindCarOrLog(carId, "GetPartList");
    return car ? NamesOf(car->Parts) : std::vector<std::string>();
}

const SharedCar& Shared::GetPartCar(std::string_view) {
    // `ParseDocument` turns away documents without karts, so one from the store or the backend has
    // a first entry; `at` throws on an empty list.
    return sharedData().Cars.at(0);
}

const PartUpgradePrice* Shared::GetPartUpgradeCost(const std::string& partName, int currentUpgradeLevel) {
    if (const Ref<PartDef> part = PartHelper::Instance()->GetPart(partName)) {
        // The rarity comes from the part's definition, not from the game data's own list of parts.
        // The current level is the index of the next step: with 10 prices, levels 0 to 9 have one
        // and level 10 gives null.
        const std::vector<PartUpgradePrice>& prices = GetPartCar(partName).GetPartPrices(part->Rarity);
        if (currentUpgradeLevel >= 0 && currentUpgradeLevel < std::ssize(prices))
            return &prices[currentUpgradeLevel];
    }
    Log::Error(fmt::format("GetPartList error{}, level: {}", partName, currentUpgradeLevel));
    return nullptr;
}

const SharedChestType* Shared::GetChestDef(std::string_view chestId) {
    return FindBy(sharedData().ChestTypes, &SharedChestType::Name, chestId);
}

const SharedChestType* Shared::GetDynamicChestDef(std::string_view text) {
    return sharedData().GetKartOfferChest(text, KartSegmentOfferController::GetCurrentOfferKartID());
}

// Goes from kart to chest to reward: the first league chest that drops the kart, then the reward
// whose `ItemID` is that chest's name. Callers must be ready for an exception if either is
// missing.
const SharedLeagueReward& Shared::GetKartUnlockReward(std::string_view carId) {
    const std::vector<SharedChestType>& chests = sharedData().ChestTypes;
    const auto chest = std::ranges::find_if(chests, [&](const auto& each) { return UnlocksKartOnRoad(each, carId); });
    if (chest == chests.end())
        throw std::runtime_error("No chest found containing the current car");
    const SharedLeagueReward* reward = FindBy(sharedData().LeagueRewards, &SharedLeagueReward::ItemID, chest->Name);
    if (!reward)
        throw std::runtime_error("No reward found containing the current car");
    return *reward;
}

// The indexes are positions in this region's list, so a caller shouldn't carry them over to
// another region.
std::string Shared::GetRandomBotName(std::vector<int>& usedIndexes, const std::string& region) {
    const std::vector<std::string>* names = sharedData().BotNames.Regions.Find(region);
    if (!names || names->empty())
        throw std::runtime_error("The game data has no bot names for the region " + region);
    std::vector<int> candidates(names->size());
    std::iota(candidates.begin(), candidates.end(), 0);
    // Each used index removes at most one candidate, so with fewer used than names one is always
    // left: of 3 names with 0 and 2 used, only 1 remains. Once the used list is as long as the
    // names, nothing is removed and names repeat.
    if (usedIndexes.size() < names->size())
        for (const int used : usedIndexes)
            std::erase(candidates, used);
    usedIndexes.push_back(candidates[Random::rules.Int(0, int(candidates.size()))]);
    return (*names)[usedIndexes.back()];
}

bool Shared::GetDisableFtueGates() {
    return sharedData().Settings.DisableFtueGates;
}
