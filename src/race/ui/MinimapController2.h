#pragma once

#include "engine/interface/Graphic.h"

/// Another kind of minimap: a disc with a soft rim that shows the part of a picture from above which lies around the
/// camera, turning with it. The picture is the graphic's texture, and covers the drive zone.
class MinimapController2 : public Graphic {
public:
    static void Describe(Description<MinimapController2>& d);

    void OnLateFrame() override;
    void Build(MeshBuilder& mesh) override;

    int segmentCount = 20;
    /// The width of the rim.
    float smoothRadius = 1;
    /// The share of the picture's width that is left out.
    float minimapZoom = 0.5f;
    Ref<Transform> driveZone, camera;

private:
    /// From -1 to 1 over the drive zone, and in radians.
    Vec2 cameraPlace;
    float cameraYaw = 0;
};
