#pragma once

#include "engine/animation/Tween.h"
#include "ui/menu/MenuDisplay.h"

class Animator;
class Camera;
class MeshRenderer;

/// The stage behind the chest's screen, on which the chest drops, shines, bursts open and shrinks away.
class ChestDisplayController : public MenuDisplay {
public:
    static void Describe(Description<ChestDisplayController>& d);
    /// Empty outside the main menu.
    static const Ref<ChestDisplayController>& Instance() { return instance; }

    void OnCreate() override;
    void OnFrame() override;
    void Open(const std::string& menuState) override;
    void Close() override;

    /// Lets the chest of this name drop, if its look has a model.
    void SetChest(const std::string& chestName);
    bool DoesDisplayChest() const { return displayChest; }
    /// Only the first call after `SetChest` counts.
    void OpenChest();
    void MoveChestDown();

private:
    static inline Ref<ChestDisplayController> instance;

    void Shine();

    Ref<SceneObject> chestDisplayRoot, chestRoot;
    /// It fades in over whatever stood behind the screen before.
    Ref<SceneObject> backdrop;
    /// Draws what the backdrop covers. It rests meanwhile.
    Ref<Camera> coveredCamera;
    float shineInterval = 2, shineTime = 0.5f;

    /// At first that of a stand-in, for which all that a chest needs has been loaded.
    Ref<Animator> chestAnimator;
    Ref<MeshRenderer> chestRenderer;
    Vec3 chestOriginalScale;
    Tween::Id shrinking;
    float shineTimer = 0;
    bool displayChest = false;
    bool isOpen = false;
};
