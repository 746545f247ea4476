/*
 * Moves a driver's lane between random mixes of skill and sideways offset. SetDifficulty sets the
 * centre and the width of the wandering, ManualLateUpdate advances it, and GetLane turns the
 * current mix into a point on the road.
 */
#include "race/ai/DrivingLaneController.h"

#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/describe/Description.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "kart/track/MySplineResult.h"
#include "race/ai/AIDef.h"
#include "race/ai/AIPathDef.h"
#include "race/core/SceneReferences.h"

namespace {

constexpr float difficultyVariance = 0.3f;
constexpr float leastOffsetVariance = 0.2f;

float DrawTimeOnLane() {
    return Random::rules.Float(5, 15);
}

} // namespace

void DrivingLaneController::Describe(Description<DrivingLaneController>& d) {
    d.Field("transitionTime", &DrivingLaneController::transitionTime);
}

void DrivingLaneController::SetDifficulty(const AIDef* aiDef) {
    originalDifficulty = aiDef ? aiDef->difficulty : Random::rules.Float();
    // Weaker drivers stray further: difficulty 0.3 allows 0.7 to either side, while 0.9 is raised
    // to the least value, 0.2.
    offsetVariance = std::max(1 - originalDifficulty, leastOffsetVariance);
    lane = {originalDifficulty, Random::rules.Float(-offsetVariance, offsetVariance)};
    difficultyRecalculateTime = DrawTimeOnLane();
}

Vec3 DrivingLaneController::GetLane(const MySplineResult& result) const {
    return aiPathDef ? aiPathDef->GetAdjustedTarget(result, lane.difficulty, lane.offset) : result.GetPosition();
}

void DrivingLaneController::ManualLateUpdate() {
    // Until the scene has its main spline, the search is repeated in each update and the lane
    // stands still.
    if (!init && !FindRacingLine())
        return;
    timer += Time::Delta();
    if (timer >= difficultyRecalculateTime)
        BeginTransition();
    if (!transition)
        return;
    *transition += Time::Delta() / transitionTime;
    lane = {Lerp(from.difficulty, to.difficulty, *transition), Lerp(from.offset, to.offset, *transition)};
    if (*transition >= 1)
        transition.reset();
}

bool DrivingLaneController::FindRacingLine() {
    const Ref<SceneReferences>& scene = SceneReferences::Instance();
    init = scene && scene->defaultSpline;
    if (init)
        aiPathDef = scene->defaultSpline->InChildren<AIPathDef>();
    else
        Log::Error("LEVEL DEFAULT SPLINE NOT SET");
    return init;
}

void DrivingLaneController::BeginTransition() {
    // Starting from the present lane, not from the last goal, avoids a jump if a change is still
    // under way.
    from = lane;
    // The draw is centred on the original difficulty, so the wandering can't add up. For 0.9 it
    // covers 0.6 to 1.2, cut to 1.
    to.difficulty = Clamp01(originalDifficulty + Random::rules.Float(-difficultyVariance, difficultyVariance));
    to.offset = Clamp(Random::rules.Float(-offsetVariance, offsetVariance), -1.0f, 1.0f);
    difficultyRecalculateTime = DrawTimeOnLane();
    // The timer also runs during the change, so the 5 to 15 seconds count from one change's start
    // to the next one's.
    timer = 0;
    transition = 0;
}
