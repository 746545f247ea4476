#pragma once

#include "engine/math/Color.h"
#include "engine/math/Matrix.h"
#include "engine/math/Shapes.h"
#include "engine/render/RenderTexture.h"
#include "engine/scene/Component.h"
#include "engine/scene/Layers.h"

#include <array>
#include <optional>

/// Draws what lies along its object's forward, once a frame while it is switched on, lower `order` first.
/// Screen points are pixels from the lower left, viewport points run from 0 to 1; z is the distance ahead.
class Camera : public Component {
public:
    enum class Clear { Sky, Color, Depth, Nothing };

    /// From bottom to top, in degrees.
    float fieldOfView = 60;
    /// On a screen that is narrower than this it opens further, so that nothing is lost at the sides.
    float narrowestAspect = 0;
    bool orthographic = false;
    /// Half the height that it sees.
    float orthographicSize = 5;
    float near = 0.3f;
    float far = 1000;
    float order = 0;
    LayerMask sees = LayerMask::all;
    LayerMask clicks = LayerMask::all;
    /// How far each layer is drawn; 0 means `far`.
    std::array<float, 32> layerDistance{};
    Rect viewport{0, 0, 1, 1};
    Clear clear = Clear::Sky;
    Color background = Color::black;
    /// Transparent materials can read the depth of the opaque things from the sampler `cameraDepth`.
    bool depthTexture = false;
    /// Empty: the screen.
    Ref<RenderTexture> target;

    static void Describe(Description<Camera>& d);
    /// The first running one with the tag "MainCamera", else the first that draws a perspective to the screen.
    static Ref<Camera> Main();

    /// Draws now, whether or not it is switched on.
    void Render();

    /// Follows the target until it is set.
    float Aspect() const;
    void SetAspect(float aspect) { ownAspect = aspect; }
    void ResetAspect() { ownAspect.reset(); }
    float HalfHeightAt(float distance) const;
    Matrix Projection() const;
    void SetProjection(const Matrix& projection) { ownProjection = projection; }
    void ResetProjection() { ownProjection.reset(); }
    /// The pixels of its target that it draws on.
    Rect PixelRect() const;
    /// Its part of a picture of this size.
    Rect RectIn(Vec2 size) const;

    Vec3 WorldToViewport(Vec3 point) const;
    Vec3 ViewportToWorld(Vec3 point) const;
    Vec3 WorldToScreen(Vec3 point) const;
    Vec3 ScreenToWorld(Vec3 point) const;
    Vec3 ScreenToViewport(Vec3 point) const;
    /// It starts on the near plane.
    Line ScreenRay(Vec2 point) const;

    void OnEnable() override;
    void OnDisable() override;

private:
    Vec3 ViewportToLocal(Vec3 point) const;

    std::optional<float> ownAspect;
    std::optional<Matrix> ownProjection;
};
