#pragma once

#include "engine/interface/Graphic.h"

class Camera;
class RenderTexture;

/// Shows in the interface what the camera on its own object sees, pixel for pixel.
class RenderImage : public Graphic {
public:
    static void Describe(Description<RenderImage>& d);

    void Build(MeshBuilder& mesh) override;
    void OnFrame() override;
    void OnDisable() override;

    /// The zoom of an orthographic camera: at 1 the shorter side shows one unit.
    float size = 1;
    /// At 2 each pixel is the mean of four, which smooths the edges.
    int oversampling = 1;

private:
    Vec2 PixelsOnScreen() const;
    void FitTexture(Vec2 pixels);

    Ref<Camera> camera;
    Ref<RenderTexture> renderTexture;
};
