#pragma once

#include "engine/math/Curve.h"
#include "engine/render/Renderer.h"

/// Draws a band along the way that its object has come. The texture's u runs from the new end to the old one.
class TrailRenderer : public Renderer {
public:
    /// `Ground` lies flat under the object's up.
    enum class Facing { Camera, Ground };

    /// While it is off the trail has a gap.
    bool emitting = true;
    float seconds = 1;
    float startWidth = 0.2f;
    float endWidth = 0.2f;
    /// Between two kept points.
    float minDistance = 0.3f;
    Gradient colorOverLife;
    Facing facing = Facing::Camera;

    static void Describe(Description<TrailRenderer>& d);
    /// Once a drawn frame, after everything has moved.
    static void StepAll();

    void Clear() { marks.clear(); }
    Box Bounds() const override;

    void OnEnable() override;
    void OnDisable() override;

protected:
    bool IsEmpty() const override { return marks.size() < 2; }
    void Collect(DrawList& list) override;

private:
    struct Mark {
        Vec3 position;
        Vec3 up;
        double time = 0;
        bool afterGap = false;
    };

    void Step();

    std::vector<Mark> marks;
    bool wasEmitting = false;
};
