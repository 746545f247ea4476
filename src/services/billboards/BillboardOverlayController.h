#pragma once

#include "engine/scene/Component.h"

class LapCheck;

/// Marks that its element hides what lies behind it from the player. A billboard service that measures how much of a
/// board is seen leaves out what the enabled ones cover.
class BillboardOccluder : public Component {};

/// Switches the `BillboardOccluder` of a race display's element while the element can be seen.
class BillboardOverlayController : public Component {
public:
    static void Describe(Description<BillboardOverlayController>& d);

    void OnEnable() override;
    void OnStart() override;
    void OnDisable() override;

    Ref<BillboardOccluder> rectOverlayOccluder;
    /// Seen once the camera has reached the podium.
    bool onlyOnResultsView = false;
    bool keepDisabledAfterFinish = false;
    /// Seen while a hint is told.
    bool isSteeringOrDriftingTutorialText = false;
    /// Seen whenever it is active.
    bool isIndicatorOrWeaponButton = false;

private:
    void Cover() { rectOverlayOccluder->SetEnabled(true); }
    void Uncover() { rectOverlayOccluder->SetEnabled(false); }
    void OnFinished(const Ref<LapCheck>&) { Uncover(); }
    void OnTextStateChanged(bool isShown) { rectOverlayOccluder->SetEnabled(isShown); }
};
