#include "race/tutorials/SteeringTutorialHelper.h"

#include "engine/describe/Description.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/Effects.h"
#include "engine/interface/text/LocalizedText.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "kart/physics/DriftController.h"
#include "kart/physics/KartBoostController.h"
#include "kart/physics/KartInputController.h"
#include "kart/physics/KartPhysicsController.h"
#include "kart/physics/KartPhysicsSettings.h"
#include "kart/track/SplineSampler.h"
#include "progression/career/FtueCupController.h"
#include "race/camera/CameraFollowController.h"
#include "race/core/LapCheck.h"
#include "race/core/RaceController.h"
#include "race/tutorials/SlowMotionArea.h"
#include "race/tutorials/TimeScaleManager.h"
#include "ui/keys/InputHint.h"

namespace {

void LightSide(bool isLit, const std::vector<Ref<SceneObject>>& guides, GraphicEffect& outline, GraphicEffect& shadow) {
    for (const Ref<SceneObject>& guide : guides)
        guide->SetActive(isLit);
    outline.SetEnabled(!isLit);
    shadow.SetEnabled(!isLit);
}

} // namespace

void TapRhythm::Note(float noInputTime) {
    if (noInputTime <= 0)
        return;
    const auto samples = static_cast<float>(cumulativeAverageSamples);
    if (noInputTime < lastNoInputTime)
        tapFreqCumulativeAverage = (lastNoInputTime + tapFreqCumulativeAverage * samples) / (samples + 1);
    else if (noInputTime > averageMaxTimeGap)
        tapFreqCumulativeAverage = 1;
    lastNoInputTime = noInputTime;
}

void SteeringTutorialHelper::Describe(Description<SteeringTutorialHelper>& d) {
    d.Field("leftGuides", &SteeringTutorialHelper::leftGuides);
    d.Field("rightGuides", &SteeringTutorialHelper::rightGuides);
    d.Field("leftOutline", &SteeringTutorialHelper::leftOutline, Mark::Required);
    d.Field("leftShadow", &SteeringTutorialHelper::leftShadow, Mark::Required);
    d.Field("rightOutline", &SteeringTutorialHelper::rightOutline, Mark::Required);
    d.Field("rightShadow", &SteeringTutorialHelper::rightShadow, Mark::Required);
    d.Field("textParent", &SteeringTutorialHelper::textParent, Mark::Required);
    d.Field("guideMinAngle", &SteeringTutorialHelper::guideMinAngle);
    d.Field("textAppearDelay", &SteeringTutorialHelper::textAppearDelay);
    d.Field("useForwardMaxVelocity", &SteeringTutorialHelper::useForwardMaxVelocity);
    d.Field("frequency", &SteeringTutorialHelper::frequency);
    d.Field("addToSplineProgress", &SteeringTutorialHelper::addToSplineProgress);
    d.Field("timeSlowScale", &SteeringTutorialHelper::timeSlowScale);
    d.Field("timeSlowRate", &SteeringTutorialHelper::timeSlowRate);
    d.Field("timeResetRate", &SteeringTutorialHelper::timeResetRate);
    d.Field("showTextAverageLimit", &SteeringTutorialHelper::showTextAverageLimit);
    d.Field("textFadeDuration", &SteeringTutorialHelper::textFadeDuration);
    d.Field("textShowDuration", &SteeringTutorialHelper::textShowDuration);
    d.Field("textHideDelay", &SteeringTutorialHelper::textHideDelay);
    d.Field("minimumDriftTutorialRaceProgress", &SteeringTutorialHelper::minimumDriftTutorialRaceProgress);
}

void SteeringTutorialHelper::OnCreate() {
    instance = this;
    localizer = textParent->InChildren<LocalizedText>(Inactive::Include);
    const int race = FtueCupController::Instance()->GetFtueCupRaceIndex();
    teachSteering = race == LessonRace::steeringAndWeapon;
    SetEnabled(teachSteering || race == LessonRace::startAndDrift);
}

void SteeringTutorialHelper::SetTarget(const Ref<SceneObject>& kart) {
    const int race = FtueCupController::Instance()->GetFtueCupRaceIndex();
    if (race < 0)
        return;
    target = kart->Get<LapCheck>();
    if (race == LessonRace::startAndDrift)
        kart->Get<KartBoostController>()->OnSparkStateChanged.Add(this, &SteeringTutorialHelper::OnSparkStateChanged);
}

void SteeringTutorialHelper::OnFrame() {
    if (driftingTutorialActive || !target)
        return;
    if (!IsSteeringTaughtNow()) {
        StopGuiding();
        return;
    }
    rhythm.Note(target->Get<KartInputController>()->GetNoInputTime());
    timer -= Time::RealDelta();
    if (timer > 0)
        return;
    if (CameraFollowController::Instance()->isReseting) {
        StopGuiding();
        return;
    }
    timer = frequency;
    Guide(SideToSteerTo());
}

bool SteeringTutorialHelper::IsSteeringTaughtNow() const {
    // On a shortcut the arrows would lead into the hedge, since they follow the main road.
    return teachSteering && RaceController::Instance()->raceState == RaceState::RACE && !SlowMotionArea::PlayerInArea &&
           !target->OnShortcut() && !TimeScaleManager::Instance()->IsHeld();
}

float SteeringTutorialHelper::DegreesOffCourse() const {
    const Vec3 velocity = target->Get<KartPhysicsController>()->GetVelocity();
    const Vec3 heading = SquaredLength(velocity) < useForwardMaxVelocity ? target->transform->Forward() : velocity;
    const float ahead = Repeat(target->result.GetPercent() + addToSplineProgress, 1);
    const Vec3 way = target->splineSampler->Evaluate(ahead).GetPosition() - target->transform->Position();
    // Seen from above, or a jump would count as a turn.
    return SignedAngle({way.x, 0, way.z}, {heading.x, 0, heading.z}, Vec3::up);
}

SteeringTutorialHelper::Side SteeringTutorialHelper::SideToSteerTo() const {
    const float offCourse = DegreesOffCourse();
    if (std::abs(offCourse) <= guideMinAngle.At(target->GetRaceProgress()))
        return Side::None;
    const float steering = target->Get<KartPhysicsSettings>()->SteerInput;
    if (offCourse > 0)
        return steering >= 0 ? Side::Left : Side::None;
    return steering <= 0 ? Side::Right : Side::None;
}

void SteeringTutorialHelper::Guide(Side side) {
    tutorialVisibleTime = side == Side::None ? 0 : tutorialVisibleTime + frequency;
    ShowGuides(side);
    const bool needsWords = guidesVisible || rhythm.tapFreqCumulativeAverage < showTextAverageLimit;
    ToggleText(needsWords && tutorialVisibleTime >= textAppearDelay.At(target->GetRaceProgress()), -1, steeringKey);
}

void SteeringTutorialHelper::ShowGuides(Side side) {
    LightSide(side == Side::Left, leftGuides, *leftOutline, *leftShadow);
    LightSide(side == Side::Right, rightGuides, *rightOutline, *rightShadow);

    const bool wasGuiding = std::exchange(guidesVisible, side != Side::None);
    if (guidesVisible)
        TimeScaleManager::Instance()->SetTargetScale(timeSlowScale, timeSlowRate);
    else if (wasGuiding)
        TimeScaleManager::Instance()->ResetScale(timeResetRate);
}

// Also for a guide without the hint, which would else leave the game slow after the finish.
void SteeringTutorialHelper::StopGuiding() {
    tutorialVisibleTime = 0;
    if (!guidesVisible && !textVisible)
        return;
    ShowGuides(Side::None);
    showing.Stop();
    hiding.Stop();
    textParent->alpha = 0;
    textVisible = false;
    OnTutorialTextStateChanged.Raise(false);
}

void SteeringTutorialHelper::ToggleText(bool shown, float addDelay, std::string_view term) {
    if (!shown) {
        if (textVisible) {
            HideText();
            OnSteeringTutorialClosed.RaiseOnce();
        }
        return;
    }
    if (!std::exchange(textVisible, true)) {
        hiding.Stop();
        showing = Start(FadeTextIn());
    }
    if (addDelay >= 0)
        additionalDelay = addDelay;
    localizer->SetKey(InputHint::KeyFor(term));
    OnTutorialTextStateChanged.Raise(true);
    if (term == steeringKey)
        OnSteeringTutorialOpened.RaiseOnce();
}

void SteeringTutorialHelper::HideText() {
    textVisible = false;
    hiding = Start(FadeTextOut());
}

Routine SteeringTutorialHelper::FadeTextIn() {
    while (textParent->alpha < 1) {
        textParent->alpha = MoveTowards(textParent->alpha, 1, Time::RealDelta() / textShowDuration);
        co_await NextFrame();
    }
}

Routine SteeringTutorialHelper::FadeTextOut() {
    co_await RealSeconds(textHideDelay + additionalDelay);
    showing.Stop();
    while (textParent->alpha > 0) {
        textParent->alpha = MoveTowards(textParent->alpha, 0, Time::RealDelta() / textFadeDuration);
        co_await NextFrame();
    }
    additionalDelay = 0;
    OnTutorialTextStateChanged.Raise(false);
}

void SteeringTutorialHelper::OnSparkStateChanged(int stage) {
    constexpr float driftTimeScale = 0.4f;
    const bool isRacing = RaceController::Instance()->raceState == RaceState::RACE;
    if (stage < 0 || !isRacing || target->GetRaceProgress() <= minimumDriftTutorialRaceProgress || guidesVisible)
        return;
    OnDriftTutorialOpened.RaiseOnce();
    target->Get<KartBoostController>()->OnSparkStateChanged.Remove(this, &SteeringTutorialHelper::OnSparkStateChanged);
    target->Get<DriftController>()->OnDriftEnd.Add(this, &SteeringTutorialHelper::OnDriftEnd);
    driftingTutorialActive = true;
    ToggleText(true, -1, driftingKey);
    TimeScaleManager::Instance()->SetTargetScale(driftTimeScale);
}

void SteeringTutorialHelper::OnDriftEnd(bool) {
    constexpr float lingering = 0.5f;
    OnDriftTutorialClosed.RaiseOnce();
    target->Get<DriftController>()->OnDriftEnd.Remove(this, &SteeringTutorialHelper::OnDriftEnd);
    driftingTutorialActive = false;
    TimeScaleManager::Instance()->ResetScale();
    additionalDelay = lingering;
    HideText();
}
