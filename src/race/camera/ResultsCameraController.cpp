/*
 * Flies the camera through the runs of one randomly drawn set, then eases it to a fixed end view
 * and brings up the results canvas. InitPathing draws the set and starts its first run. From then
 * on each late frame goes either to Fly, which changes runs when their time is up, or to Settle.
 * FinishPathing is the one switch between the two, reached after the last run or by a skip.
 */
#include "race/camera/ResultsCameraController.h"

#include "engine/base/Random.h"
#include "engine/describe/Description.h"
#include "engine/time/Time.h"
#include "race/camera/CameraPathHelper.h"
#include "race/results/ResultsController.h"
#include "ui/keys/KeyShortcut.h"

void ResultsCameraController::Describe(Description<ResultsCameraController>& d) {
    d.Field("cameraPathSets", &ResultsCameraController::cameraPathSets);
    d.Field("resultsCanvas", &ResultsCameraController::resultsCanvas, Mark::Required);
    d.Field("pathTime", &ResultsCameraController::pathTime);
    d.Field("activateCanvasTime", &ResultsCameraController::activateCanvasTime);
    d.Field("endLookTarget", &ResultsCameraController::endLookTarget, Mark::Required);
    d.Field("endCameraPosition", &ResultsCameraController::endCameraPosition, Mark::Required);
}

Vec3 ResultsCameraController::RotatePointAroundPivot(Vec3 point, Vec3 pivot, Vec3 angles) {
    return pivot + Quat::FromEuler(angles) * (point - pivot);
}

// The skip is tested before the choice below, so a tap already settles the camera in the same
// frame.
void ResultsCameraController::OnLateFrame() {
    if (!finishedPathing && IsSkipPressed())
        FinishPathing();

    if (finishedPathing)
        Settle(Time::Delta());
    else if (currentPath)
        Fly(Time::Delta());
}

void ResultsCameraController::InitPathing() {
    currentPathSet = cameraPathSets.at(Random::looks.Int(0, static_cast<int>(cameraPathSets.size())));
    FlyCurrentRun();
}

// The camera is put on the start of the run at once, which makes a cut between runs and not a
// glide. The given time replaces pathTime, so later runs of the set last as long too.
void ResultsCameraController::SetPath(const Ref<CameraPathHelper>& path, float time) {
    currentPath = path;
    pathTime = time;
    pathTimer = 0;
    transform->SetPosition(GetTargetPosition(0));
    transform->LookAt(GetLookTarget(0));
}

void ResultsCameraController::FinishPathing() {
    finishedPathing = true;
    // Worked out once, so Settle turns towards a fixed rotation, while it reads the end position
    // anew in each frame.
    endRotation = LookRotation(endLookTarget->Position() - endCameraPosition->Position());
    PathingFinished.Raise();
}

Vec3 ResultsCameraController::GetTargetPosition(float t) const {
    const ResultsController& results = *ResultsController::Instance();
    // The run is first moved to the environment and then turned about the results object, so that
    // it fits the way the podium faces.
    return RotatePointAroundPivot(currentPath->GetPosition(t) + results.Environment()->Position(),
                                  results.transform->Position(), results.PodiumRotation());
}

Vec3 ResultsCameraController::GetLookTarget(float t) const {
    return currentPath->GetLookTarget(t) + ResultsController::Instance()->Environment()->Position();
}

void ResultsCameraController::FlyCurrentRun() {
    if (currentPathIndex < currentPathSet->cameraPaths.size())
        SetPath(currentPathSet->cameraPaths[currentPathIndex], pathTime);
    else
        FinishPathing();
}

void ResultsCameraController::Fly(float dt) {
    pathTimer += dt;
    // With a pathTime of 3, t is 0.5 after 1.5 seconds. From 1 on the next run begins, and what
    // was left of dt is dropped because SetPath sets the timer back to 0.
    const float t = pathTimer / pathTime;
    if (t < 1) {
        CameraPathHelper::Chase(*transform, GetTargetPosition(t), GetLookTarget(t), dt);
        return;
    }
    ++currentPathIndex;
    FlyCurrentRun();
}

void ResultsCameraController::Settle(float dt) {
    finishTimer += dt;
    if (finishTimer >= activateCanvasTime)
        resultsCanvas->SetActive(true);
    // A share of the remaining way in each frame, about 0.05 at 60 frames a second, so the camera
    // slows down as it arrives.
    transform->SetPose(Lerp(transform->Position(), endCameraPosition->Position(), dt * 3),
                       Slerp(transform->Rotation(), endRotation, dt * 3));
}
