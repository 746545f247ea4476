#pragma once

#include "engine/base/Event.h"
#include "engine/input/Input.h"
#include "engine/scene/Component.h"
#include "ui/menu/TabGroup.h"

#include <optional>

class KartDecalDef;
class Slider;
class Toggle;

/// The decal editor, on the surface through which the player touches the garage. With its move tool one finger drags
/// the decal over the kart, and two turn and size it; so do the wheel and the tools' sliders.
class DecalMouseController : public Component {
public:
    /// The decal has been chosen, moved, turned, sized or mirrored.
    static inline Event<> OnDecalChanged;

    static void Describe(Description<DecalMouseController>& d);

    void OnCreate() override;
    void OnFrame() override;
    void OnPointerDown(const Pointer&) override { isPressed = true; }

    /// Else drags turn the kart.
    void SetMoveTool(bool on);
    void SetMirrored(bool mirrored);
    void SetScale(float halfSize);
    void SetAngle(float degrees);

    float minScale = 0.05f, maxScale = 2;

private:
    struct Pinch {
        Vec2 span;
        float scale = 0, angle = 0;
    };

    void ChangeEditingView(bool on);
    void ChangeDecal(const KartDecalDef& definition);
    void MoveDecal(Vec2 pixel);
    void RotateAndScaleDecal(Vec2 span);
    void RebuildDecals() const;

    /// How far in front of the surface the projector stands, and half of how far it reaches.
    float decalOffsetDepth = 0.5f, scaleDepth = 0.36f;

    bool editing = false, moveDecal = false;
    /// The touches began on this surface.
    bool isPressed = false;
    /// For how long exactly one finger has been down.
    float oneFingerTime = 0;
    /// From the second finger's arrival until all have left.
    std::optional<Pinch> pinch;
    float originalGarageMoveSpeed = 0, originalKartShakeSpeed = 0, originalResetRotationTime = 0;
};

/// The editor's tools, shown while the decals are listed: the first tab turns the kart, the second moves the decal.
class DecalTabGroup : public TabGroup {
public:
    static void Describe(Description<DecalTabGroup>& d);

    void OnCreate() override;
    void SelectTab(int index) override;

private:
    void OnDecalTabStateChanged(bool isOpen);
    void ShowDecal();
    void OnSizeChanged(float halfSize);
    void OnAngleChanged(float degrees);
    void OnMirroredChanged(bool mirrored);

    Ref<SceneObject> view, adjustments;
    Ref<Slider> sizeSlider, angleSlider;
    Ref<Toggle> mirrorToggle;
};
