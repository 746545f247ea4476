#pragma once

#include "engine/math/Quat.h"
#include "engine/scene/Component.h"

class CanvasGroup;

/// The two machines beside the challenges of the season pass: A mints the tokens, B packs the chests. The camera glides
/// in when the tab opens, and to each machine when it is at work.
///
/// It lies in the interface and can't move, so the stage moves before it.
class QuestDisplayController : public Component {
public:
    static void Describe(Description<QuestDisplayController>& d);

    void Open();
    void Close();
    void LookAtMachineA() { LookAt(cameraMachineA, cameraMachineALook, secondsAtMachineA); }
    void LookAtMachineB() { LookAt(cameraMachineB, cameraMachineBLook, secondsAtMachineB); }

    void OnDisable() override;
    void OnLateFrame() override;

private:
    static constexpr float secondsAtMachineA = 1.5f, secondsAtMachineB = 1;

    struct Pose {
        Vec3 position;
        Quat rotation = Quat::identity;
    };

    static Pose From(const SceneObject& point, const SceneObject& look);
    void LookAt(const Ref<SceneObject>& point, const Ref<SceneObject>& look, float seconds);
    Routine Visit(Pose machine, float seconds);
    Routine FadeBackdrop(float from, float to);
    /// The camera stands still, and the stage moves round it.
    void PlaceStage() const;

    /// Holds the picture and, below it, the stage with the machines and the points.
    Ref<SceneObject> displayRoot;
    Ref<SceneObject> stage;
    /// Covers the display while it is closed.
    Ref<CanvasGroup> menuBG;
    Ref<SceneObject> openMenuStart, openMenuStartLook, openMenuEnd, openMenuEndLook;
    Ref<SceneObject> cameraMachineA, cameraMachineALook, cameraMachineB, cameraMachineBLook;
    float cameraMoveLerp = 6, cameraRotateLerp = 4;

    Pose current, target;
    RoutineHandle visit, fade;
};
