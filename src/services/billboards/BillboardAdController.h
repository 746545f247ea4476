#pragma once

#include "core/SingletonBehaviour.h"

/// Tells the billboard service about races and asks it for pictures: when a track has loaded, and at each lap end.
class BillboardAdController : public SingletonBehaviour<BillboardAdController> {
public:
    /// Whether the game data has the service on.
    static bool EnableBillboardAds();
    /// The picture on the screen is mirrored, so that a board's own must be, too.
    static bool CheckForMirroredLevel();
    /// Exchanges left and right of a board.
    static void TurnRound(Transform& board);

    static void AddAdUnitIdToList(const std::string& adId);
    static void RequestBillboardAds();

    void OnAwake() override;

private:
    void OnLevelLoaded();
    static void InitializeBillboardAds();
    static void OnRaceEnd();

    /// The ad units of the boards along this race's track.
    static inline std::vector<std::string> adsInScene;
};
