#pragma once

#include "race/core/GameType.h"
#include "weapons/pickups/FlyingCollectable.h"

/// A token of a special event or a party. It is there only for players whose party quest is to collect such tokens.
class EventCollectableController : public FlyingCollectable {
public:
    static void Describe(Description<EventCollectableController>& d);

    EventCollectableController() { rotateSpeed = 150; }

    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;

    void DisableCollectable();

    /// Of a special event or a party.
    std::string eventID;
    std::vector<GameType> enabledGameTypes;
    std::string targetQuestTypeID = "COLLECT_X_EVENT_COLLECTABLES";
    bool visibleDuringFtue = false;
    bool disableOnRaceFinish = true;
    /// Seconds until it is back.
    float resetCooldown = 0.2f;

protected:
    std::optional<float> RespawnSeconds() const override { return resetCooldown; }

private:
    bool IsEventRunning() const;
    bool IsWanted() const;
};

/// Collects and counts the event tokens that its kart drives through.
class KartEventCollectableController : public Component {
public:
    void OnTrigger(Phase phase, Ref<Collider> other) override;

    int GetCollectedCollectableAmount() const { return collectedCollectableAmount; }

private:
    int collectedCollectableAmount = 0;
};
