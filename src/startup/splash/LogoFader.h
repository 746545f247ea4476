#pragma once

#include "engine/scene/Component.h"

class CanvasGroup;

/// The second splash: a logo that fades in, stays for a moment and fades out, after which the next scene loads. It
/// fades the canvas group on its object.
class LogoFader : public Component {
public:
    static void Describe(Description<LogoFader>& d);

    /// An instant fade only sets the opacity, and nothing follows it.
    void FadeIn(bool startFadedOut, bool isInstant);
    void FadeOut(bool startFadedIn, bool isInstant, bool disableAfterFadedOut);

    /// The background takes the logo's place at the end.
    Ref<SceneObject> logoImage, backgroundImage;
    /// Fades a second.
    float fadeInSpeed = 5;
    float fadeOutSpeed = 5;

private:
    CanvasGroup& Group() const;
    Routine Fade(float from, float to, float speed);
    Routine FadeInRoutine();
    Routine FadeOutRoutine(bool disableAfterFadedOut);
};
