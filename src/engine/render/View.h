#pragma once

#include "engine/math/Matrix.h"
#include "engine/math/Shapes.h"
#include "engine/scene/Layers.h"

#include <array>

class Camera;

/// What a camera sees at one moment. Its matrices and planes are relative to the eye, which keeps far-away places
/// exact.
class View {
public:
    Vec3 eye;
    Vec3 right = Vec3::right, up = Vec3::up, forward = Vec3::forward;
    Matrix viewProjection;
    bool perspective = false;

    explicit View(const Camera& camera);
    /// For the overlay: x and y are pixels from the lower left.
    explicit View(Vec2 pixels);

    bool Sees(const Box& worldBounds, Layer layer) const;
    bool Sees(const Box& worldBounds) const;
    /// The share of the picture's height that something of this size takes at that place.
    float HeightOnScreen(Vec3 position, float size) const;

private:
    void FindPlanes();

    std::array<Plane, 6> planes;
    LayerMask layers = LayerMask::all;
    std::array<float, 32> layerDistance{};
    float zoom = 1;
};
