#pragma once

#include "engine/scene/Component.h"

/// Flips the picture of the race camera, whose object it is on, left to right. The track itself stays as it is; input,
/// minimap and name tags ask `mirrored` to match the picture.
class TrackMirroringController : public Component {
public:
    static const Ref<TrackMirroringController>& Instance() { return instance; }

    void OnCreate() override { instance = this; }
    void OnLateFrame() override;
    void OnBeforeRender() override;
    void OnAfterRender() override;

    /// Set before the karts are spawned.
    bool mirrored = false;

private:
    static inline Ref<TrackMirroringController> instance;
};
