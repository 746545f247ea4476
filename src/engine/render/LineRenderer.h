#pragma once

#include "engine/render/Renderer.h"

/// Draws a band through its points that turns towards the camera. The texture's u runs along it.
class LineRenderer : public Renderer {
public:
    std::vector<Vec3> points;
    /// Else the points are in the world.
    bool localSpace = false;
    float startWidth = 0.1f;
    float endWidth = 0.1f;
    Color startColor;
    Color endColor;

    static void Describe(Description<LineRenderer>& d);

    Box Bounds() const override;

protected:
    bool IsEmpty() const override { return points.size() < 2; }
    void Collect(DrawList& list) override;

private:
    Vec3 InWorld(Vec3 point) const;
};
