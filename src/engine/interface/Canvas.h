#pragma once

#include "engine/interface/RectTransform.h"

#include <memory>
#include <span>

class Camera;
class CanvasMesh;

/// The root of interface objects. It draws their graphics in the order of the tree.
///
/// An "Overlay" lies over everything, and its world units are pixels; a "Camera" canvas stands `distance` in front of
/// its camera. Both fill the screen with about 1280 × 720 units, never fewer across. A "World" canvas stands where it
/// is put. A canvas inside another only gives what is below it another `order`. One that is switched off hides all
/// below it.
class Canvas : public UiComponent {
public:
    enum class Mode { Overlay, Camera, World };

    static constexpr Vec2 referenceSize{1280, 720};

    Mode mode = Mode::Overlay;
    /// Without one, a "Camera" canvas is an overlay, and a "World" canvas takes pointers through the main camera.
    Ref<Camera> camera;
    float distance = 10;
    /// Higher ones lie in front.
    int order = 0;

    Canvas();
    ~Canvas() override;
    static void Describe(Description<Canvas>& d);

    /// The outermost canvas at or above `rect`, switched on or not; or null.
    static Canvas* RootOf(const RectTransform& rect);
    /// All that are active and switched on, oldest first.
    static std::span<Canvas* const> Running();
    static float UnitsPerPixel();

    bool IsRoot() const { return RootOf(GetRect()) == this; }
    bool IsOverlay() const { return mode == Mode::Overlay || (mode == Mode::Camera && !camera); }
    /// Whether `viewer` draws it; null stands for the overlay.
    bool IsSeenBy(const Camera* viewer) const;
    /// Whether it is on the screen for a pointer to reach.
    bool IsInSight() const;
    /// Takes the size and place that the screen and its camera now give it.
    void Fit();
    /// The point of the canvas's plane under a pixel of the screen, if there is one.
    std::optional<Vec3> ScreenToWorld(Vec2 pixel) const;
    Vec2 WorldToScreen(Vec3 point) const;
    /// Brings the triangles of all its graphics up to date.
    const CanvasMesh& UpdatedMesh();

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    Ref<Camera> Viewer() const;
    void StandInFrontOfCamera(float height);
    void Stand(Vec3 position, Quat rotation, float scale);

    std::unique_ptr<CanvasMesh> mesh;
};

/// Fades, locks or lets pointers through all that is at or below it.
class CanvasGroup : public UiComponent {
public:
    float alpha = 1;
    bool blocksPointer = true;

    static void Describe(Description<CanvasGroup>& d);

    bool Interactable() const { return interactable; }
    void SetInteractable(bool on);

    void OnEnable() override { TellControls(); }
    void OnDisable() override { TellControls(); }

private:
    void TellControls();

    bool interactable = true;
};
