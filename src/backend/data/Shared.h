#pragma once

#include "backend/data/SharedData.h"
#include "core/SingletonBehaviour.h"
#include "engine/base/Event.h"

class HttpRequest;

/// Holds the game data and keeps it fresh: at first the stored or the built-in copy, then the backend's. A new document
/// replaces the old one whole, so readers keep no pointer into it beyond a frame.
class Shared : public SingletonBehaviour<Shared> {
public:
    static constexpr int maxRequestRetries = 3;

    /// A document from the backend is in place and stored.
    static inline Event<> OnSharedUpdated;

    bool IsSharedUpdated = false;
    /// When the last request was sent.
    DateTime LastSharedUpdate;

    /// The current document, loaded on first use.
    static SharedData& sharedData();
    static bool IsSharedLoaded();
    static void Load();

    /// Asks the backend unless it has answered before (`forceUpdate`: even then). `forceRetry` renews the retries.
    void UpdateShared(bool forceRetry, bool forceUpdate);

    static std::vector<std::string> GetCarList();
    /// Null for an unknown kart. The look-ups below log one and give a harmless value.
    static const SharedCar* GetCarDef(std::string_view carId);
    static int GetBlueprintCount(std::string_view carId);
    static int GetScratchCount(std::string_view carId);
    static std::vector<std::string> GetCarSkinList(std::string_view carId);
    static int GetSkinPrice(std::string_view carId, std::string_view skinName);
    /// The paint jobs of all karts, then the trails, then the decals.
    static std::vector<SharedCarSkin> GetAllSharedCarSkins();

    static std::vector<std::string> GetPartList();
    static std::vector<std::string> GetPartList(std::string_view carId);
    /// The kart whose upgrade prices serve the part: the first one, for every part.
    static const SharedCar& GetPartCar(std::string_view partName);
    /// The price of the step up from that level. Null, and logged, when there is no such step.
    static const PartUpgradePrice* GetPartUpgradeCost(const std::string& partName, int currentUpgradeLevel);

    static const SharedChestType* GetChestDef(std::string_view chestId);
    /// The chest behind "KARTOFFER" and a digit, for the kart that is on offer.
    static const SharedChestType* GetDynamicChestDef(std::string_view text);
    /// The step of the trophy road that unlocks the kart. Throws when the kart isn't on the road.
    static const SharedLeagueReward& GetKartUnlockReward(std::string_view carId);

    /// A name that isn't among `usedIndexes` while there is one. Adds its index to them.
    static std::string GetRandomBotName(std::vector<int>& usedIndexes, const std::string& region);
    static bool GetDisableFtueGates();

    void OnAwake() override;

private:
    void OnReply(HttpRequest& request);
    void OnFailure();
    Routine RetryLater();

    /// Before the log calls it a failure. It goes on trying all the same.
    int requestRetriesLeft = maxRequestRetries;
    RoutineHandle retry;
};
