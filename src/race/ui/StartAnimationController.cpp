/*
 * Turns the seconds left into delayed actions, one group for each image, and leaves their timing
 * to the ActionHandler. PlayAnimation hides all images and schedules those still to come; Schedule
 * spins one in, sounds its beep and hides it again.
 */
#include "race/ui/StartAnimationController.h"

#include "core/actions/ActionHandler.h"
#include "engine/describe/Description.h"
#include "engine/scene/SceneObject.h"
#include "presentation/sound/SoundManager.h"
#include "race/ui/StartBoostFeedback.h"

#include <algorithm>

void StartAnimationController::Describe(Description<StartAnimationController>& d) {
    d.Field("images", &StartAnimationController::images);
    d.Field("startBoostFeedback", &StartAnimationController::startBoostFeedback, Mark::Required);
}

void StartAnimationController::PlayAnimation(float timeleft) {
    // The call at the start itself must not clear the "go" that the countdown has already
    // scheduled.
    if (timeleft == 0 && hasPlayed)
        return;
    hasPlayed = true;
    Get<Tessaly::ActionHandler>()->ClearActions();

    // Rounded to the nearest second: 3.2 gives 3, with delays of 0.2, 1.2, 2.2 and 3.2 down to
    // "go". With 2.6 the "3" is also shown, and its delay of -0.4 is raised to 0.
    const int first = static_cast<int>(timeleft + 0.5f);
    for (int second = 0; second < std::ssize(images); ++second) {
        images[second]->SetActive(false);
        if (second <= first)
            Schedule(images[second], std::max(timeleft - static_cast<float>(second), 0.0f), second == 0);
    }
}

void StartAnimationController::Schedule(const Ref<SceneObject>& image, float delay, bool isLast) {
    using enum Tessaly::EasingType;
    constexpr float spinTime = 0.3f;
    // The image starts turned by 120 degrees and with no size, so that the actions below can spin
    // it upright.
    image->transform->SetLocalEuler({0, 0, 120});
    image->transform->SetLocalScale(Vec3::zero);

    Tessaly::ActionHandler& actions = *Get<Tessaly::ActionHandler>();
    actions.Delay(delay)->Enable(image)->FadeTo(image, 0, 1, spinTime, SINE_IN);
    actions.Delay(delay)->RotateTo(image, Quat::identity, spinTime, SINE_IN);
    actions.Delay(delay)->ScaleTo(image, Vec3::one, spinTime, SINE_IN);
    actions.Delay(delay + 0.1f)->Func([isLast] {
        SoundManager::Instance()->PlaySound2D(isLast ? "START_BEEB2" : "START_BEEB");
    });
    actions.Delay(delay + 1)->Disable(image);
    if (isLast)
        actions.Delay(delay + 1)->Func([this] { startBoostFeedback->HideFeedback(); });
}
