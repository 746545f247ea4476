/*
 * Runs the logo splash as a chain of routines: FadeIn starts the fade, which after a pause calls
 * FadeOut, and that one loads the next scene. All of them write the opacity of the same canvas
 * group, so each public call first stops what is running.
 */
#include "startup/splash/LogoFader.h"

#include "engine/describe/Description.h"
#include "engine/interface/Canvas.h"
#include "engine/scene/Scenes.h"
#include "engine/time/Time.h"

void LogoFader::Describe(Description<LogoFader>& d) {
    d.Field("logoImage", &LogoFader::logoImage, Mark::Required);
    d.Field("backgroundImage", &LogoFader::backgroundImage, Mark::Required);
    d.Field("fadeInSpeed", &LogoFader::fadeInSpeed);
    d.Field("fadeOutSpeed", &LogoFader::fadeOutSpeed);
}

void LogoFader::FadeIn(bool startFadedOut, bool isInstant) {
    StopAll();
    if (startFadedOut || isInstant)
        Group().alpha = isInstant ? 1 : 0;
    // An inactive object gets the opacity at most, with no routine and so no scene change.
    if (!isInstant && object->ActiveInHierarchy())
        Start(FadeInRoutine());
}

void LogoFader::FadeOut(bool startFadedIn, bool isInstant, bool disableAfterFadedOut) {
    StopAll();
    if (startFadedIn || isInstant)
        Group().alpha = isInstant ? 0 : 1;
    if (!isInstant && object->ActiveInHierarchy())
        Start(FadeOutRoutine(disableAfterFadedOut));
}

CanvasGroup& LogoFader::Group() const {
    return *Get<CanvasGroup>();
}

Routine LogoFader::Fade(float from, float to, float speed) {
    // At speed 5 a fade takes 0.2 seconds. The speed must be above 0, or the loop never ends.
    for (float progress = 0; progress < 1;) {
        co_await NextFrame();
        progress += speed * Time::Delta();
        Group().alpha = Lerp(from, to, progress);
    }
}

Routine LogoFader::FadeInRoutine() {
    constexpr float secondsShown = 0.5f;
    Group().SetInteractable(true);
    co_await Fade(0, 1, fadeInSpeed);
    co_await Seconds(secondsShown);
    // Has to be the last step, as FadeOut stops all routines, this one included.
    FadeOut(true, false, false);
}

Routine LogoFader::FadeOutRoutine(bool disableAfterFadedOut) {
    Group().SetInteractable(false);
    co_await Fade(1, 0, fadeOutSpeed);
    logoImage->SetActive(false);
    backgroundImage->SetActive(true);
    // The fade has left the group at 0, so it is made opaque again for the background that has
    // just been switched on.
    Group().alpha = 1;
    // The scene comes with the next frame. It is asked for first, since deactivating ends this routine.
    Scenes::Load(Scenes::ActiveIndex() + 1);
    object->SetActive(!disableAfterFadedOut);
}
