#pragma once

#include "engine/scene/Component.h"

#include <string>

class Graphic;
class LogoFader;
class VideoPlayer;

/// Plays the film of the splash scene, and then goes on: to `sceneName`, or to the next scene of the project's list,
/// with or without the logo in between.
class LoadSceneAfterVideo : public Component {
public:
    static void Describe(Description<LoadSceneAfterVideo>& d);
    void OnStart() override;

    Ref<VideoPlayer> videoPlayer;
    /// Shows the film.
    Ref<Graphic> screen;
    Ref<LogoFader> logoFader;
    std::string sceneName;
    bool skipSecondarySplash = true;

private:
    Routine HoldFirstPicture();
    void OnVideoEnded();
};
