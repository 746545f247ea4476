#pragma once

#include "engine/math/Vectors.h"
#include "ui/menu/MenuDisplay.h"

class Camera;
class CharacterSelector;
class KartDisplay;
class KartSelector;

/// The place behind the home screen and the garage's menus. It drifts the way that the kart faces, camera and all, so
/// that the kart's trail streams out behind it.
class GarageController : public MenuDisplay {
public:
    static void Describe(Description<GarageController>& d);
    /// Empty outside the main menu.
    static const Ref<GarageController>& Instance() { return instance; }

    void OnCreate() override;
    void OnFrame() override;
    void Open(const std::string& menuState) override;
    void Close() override;
    /// Turns the kart so that its trail can be seen, and drives faster.
    void ShowTrail(bool shows);

    Ref<Camera> garageCamera;
    Ref<SceneObject> kartRoot, charRoot;
    Ref<KartSelector> kartSelector;
    /// Takes the stage when a new kart is presented.
    Ref<KartDisplay> kartDisplay;
    Ref<CharacterSelector> characterSelector;
    /// In metres a second.
    float rootMoveSpeed = 30;
    /// While a trail is chosen.
    float trailMoveSpeed = 30;

private:
    static inline Ref<GarageController> instance;

    Routine JumpTo(Vec3 position);

    Ref<SceneObject> garageRoot;
    /// From there it jumps back to the origin.
    float maxMoveDistance = 500'000;
    bool isOpen = false;
    bool showsTrail = false;
    bool resetting = false;
};
