#pragma once

#include "core/SingletonBehaviour.h"
#include "engine/base/Event.h"
#include "engine/math/Quat.h"

#include <vector>

class CameraPathHelper;
class CameraPathSet;

/// Flies round the podium along one of several sets of runs, which a tap cuts short, and settles on the view that the
/// standings are shown over.
class ResultsCameraController : public SingletonBehaviour<ResultsCameraController> {
public:
    static void Describe(Description<ResultsCameraController>& d);
    static Vec3 RotatePointAroundPivot(Vec3 point, Vec3 pivot, Vec3 angles);

    bool DontDestroy() const override { return false; }
    void OnLateFrame() override;

    void InitPathing();
    void SetPath(const Ref<CameraPathHelper>& path, float time);
    void FinishPathing();

    /// Runs are authored round the origin. These carry them to where the podium has been put.
    Vec3 GetTargetPosition(float t) const;
    /// Not turned with the podium, so runs should look at points above its middle.
    Vec3 GetLookTarget(float t) const;

    /// Once, when the flight has ended or was skipped.
    static inline Event<> PathingFinished;

    std::vector<Ref<CameraPathSet>> cameraPathSets;
    Ref<SceneObject> resultsCanvas;
    /// Seconds for each run.
    float pathTime = 3;
    /// Seconds from the end of the flight.
    float activateCanvasTime = 1.5f;
    Ref<Transform> endLookTarget, endCameraPosition;

private:
    void FlyCurrentRun();
    void Fly(float dt);
    void Settle(float dt);

    Ref<CameraPathSet> currentPathSet;
    Ref<CameraPathHelper> currentPath;
    std::size_t currentPathIndex = 0;
    bool finishedPathing = false;
    float pathTimer = 0;
    float finishTimer = 0;
    Quat endRotation;
};
