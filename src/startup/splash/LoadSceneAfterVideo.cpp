/*
 * Starts the splash film, shows its picture on the screen graphic and picks the way onward when it
 * ends. A missing clip takes that same way at once.
 */
#include "startup/splash/LoadSceneAfterVideo.h"

#include "engine/describe/Description.h"
#include "engine/interface/Graphic.h"
#include "engine/render/Texture.h"
#include "engine/scene/Scenes.h"
#include "engine/video/Video.h"
#include "engine/video/VideoPlayer.h"
#include "presentation/sound/SoundManager.h"
#include "startup/splash/LogoFader.h"

void LoadSceneAfterVideo::Describe(Description<LoadSceneAfterVideo>& d) {
    d.Field("videoPlayer", &LoadSceneAfterVideo::videoPlayer, Mark::Required);
    d.Field("screen", &LoadSceneAfterVideo::screen, Mark::Required);
    d.Field("logoFader", &LoadSceneAfterVideo::logoFader, Mark::Required);
    d.Field("sceneName", &LoadSceneAfterVideo::sceneName);
    d.Field("skipSecondarySplash", &LoadSceneAfterVideo::skipSecondarySplash);
}

void LoadSceneAfterVideo::OnStart() {
    // A film that couldn't be read must not keep the player out of the game.
    if (!videoPlayer->clip)
        return OnVideoEnded();
    // Added before Play, so that the end of even a very short film is heard.
    videoPlayer->ended.Add(this, &LoadSceneAfterVideo::OnVideoEnded);
    videoPlayer->volume = SoundManager::GetVolume();
    videoPlayer->Play();
    screen->SetTexture(videoPlayer->Picture());
    Start(HoldFirstPicture());
}

/// The program's first drawing takes long, and the film would lose its beginning to it.
Routine LoadSceneAfterVideo::HoldFirstPicture() {
    // Play has been called by now. The player is off for the rest of this frame and on again in
    // the next, when the slow drawing is done.
    videoPlayer->SetEnabled(false);
    co_await EndOfFrame();
    co_await NextFrame();
    videoPlayer->SetEnabled(true);
}

void LoadSceneAfterVideo::OnVideoEnded() {
    // A scene name wins over `skipSecondarySplash`, which counts only when the name is empty. From
    // scene 0 the skip loads scene 1.
    if (!sceneName.empty()) {
        Scenes::Load(sceneName);
    } else if (skipSecondarySplash) {
        Scenes::Load(Scenes::ActiveIndex() + 1);
    } else {
        // Loads no scene itself: the fader does so after its fade out. The fader's object must be
        // active, or FadeIn starts no routine and the game stays here.
        logoFader->FadeIn(true, false);
        videoPlayer->SetEnabled(false);
        screen->object->SetActive(false);
    }
}
