#pragma once

#include "core/ExtendedBehaviour.h"
#include "net/game/ExtrapolationAccuracy.h"
#include "net/game/RemoteKartStates.h"
#include "net/game/RenderDelayIndicator.h"
#include "net/room/Player.h"

class KartPhysicsHelper;
class SpriteRenderer;

/// Ties a race kart to its room member. A kart that is driven here writes its state for the others; one that another
/// device drives has its own physics switched off, and is moved to where the states from there say it is by now.
class MultiplayerCar : public ExtendedBehaviour {
public:
    static void Describe(Description<MultiplayerCar>& d);

    void OnDestroy() override;
    void ManualFixedUpdate();
    void ManualLateUpdate();

    void Init(std::shared_ptr<Player> member);
    /// Empty before `Init`.
    const std::shared_ptr<Player>& GetPlayer() const { return player; }
    /// The kart of the person at this device.
    bool IsMe() const { return player && player->IsMe; }
    /// Driven on this device.
    bool IsLocal() const { return player && player->IsLocal(); }

    /// The state after the latest fixed step, as it travels.
    Bytes GetData();
    void OnDataReceived(std::span<const std::uint8_t> bytes, int offset);
    /// Milliseconds since the newest state from the kart's device; 0 without one.
    int GetReceiveLatency() const;

    /// Takes the kart and what belongs to it out of sight and out of the way.
    void DisableKart();

    static inline Ref<MultiplayerCar> localPlayer;
    // Only the developers' panel shows and changes these.
    static inline bool GlobalUseExtrapolate = true;
    static inline bool VisualizeExtrapolation = false;

    /// How quickly a remote kart follows its state, per second.
    float extrapolateSmoothing = 20;
    /// Optional: takes the colour of the `RenderDelayIndicator`.
    Ref<SpriteRenderer> stateSprite;

    /// Objects that belong to the kart but stand outside it, such as its name tag.
    std::vector<Ref<SceneObject>> LinkedItems;
    /// The twin that predicts it, from the first prediction on.
    Ref<KartPhysicsHelper> ExtrapolationKart;
    ::ExtrapolationAccuracy ExtrapolationAccuracy;
    float DistanceToLocalPlayer = 0;

private:
    void SetSimulated(bool isSimulated);
    void OnMasterChanged(std::shared_ptr<Player> master);
    void ChooseAccuracy();
    void DoExtrapolation();
    void Show(const MultiplayerData& state);

    std::shared_ptr<Player> player;
    RemoteKartStates states;
    RenderDelayIndicator delayIndicator;
    /// States have come since the last fixed step.
    bool receivedData = false;
    bool useExtrapolate = true;
    float distanceCheckTimer = 0;
};
