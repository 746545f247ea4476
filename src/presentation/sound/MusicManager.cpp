/*
 * Plays a scene's music through an intro and a loop source, with a third source for ambience. A
 * loaded level picks an id, LoadTrack starts the routine that finds the piece and sets the clips,
 * and OnMusicLoaded then makes LoopTrack start playback. After that OnFrame runs HandOverToLoop,
 * FadeAmbience and ApplyPresence in this order. The first two write introVolume and loopVolume,
 * and the last scales them onto the sources. Because FadeAmbience comes second, its value for the
 * loop wins over the crossfade's while both run.
 */
#include "presentation/sound/MusicManager.h"

#include "engine/audio/AudioSource.h"
#include "engine/describe/Description.h"
#include "engine/time/Time.h"
#include "presentation/sound/AmbientSound.h"
#include "presentation/sound/SoundManager.h"
#include "race/core/LapCheck.h"
#include "race/core/LevelManager.h"
#include "startup/assets/AssetDownloadManager.h"
#include "startup/assets/AssetManager.h"

namespace {

constexpr std::string_view menuMusic = "mainmenu";
constexpr float usualPitch = 0.98f;
constexpr float finalLapPitch = 1.025f;

// Null if neither pack has the piece. The OnDemand pack is tried only once it is downloaded and
// InstallTime has nothing.
Ref<MusicDef> FindPiece(std::string_view id) {
    const auto load = [id](std::string_view pack) {
        const std::string address = fmt::format("Assets/Prefabs/MusicDefs/{}/{}", pack, id);
        return AssetManager::Exists(address, ".asset") ? AssetManager::LoadByAddress<MusicDef>(address, ".asset")
                                                       : nullptr;
    };
    const Ref<MusicDef> installed = load("InstallTime");
    return installed || !AssetDownloadManager::IsDownloaded() ? installed : load("OnDemand");
}

} // namespace

void MusicDef::Describe(Description<MusicDef>& d) {
    d.Field("introClip", &MusicDef::introClip);
    d.Field("loopClip", &MusicDef::loopClip);
    d.Field("crossfadeTime", &MusicDef::crossfadeTime);
}

void MusicManager::Describe(Description<MusicManager>& d) {
    d.Field("intro", &MusicManager::intro, Mark::Required);
    d.Field("loop", &MusicManager::loop);
    d.Field("ambient", &MusicManager::ambient, Mark::Required);
    d.Field("musicVolume", &MusicManager::musicVolume);
}

void MusicManager::OnAwake() {
    LapCheck::OnFinishedLap.Add(this, &MusicManager::OnFinishedLap);
    LevelManager::OnLevelLoaded.Add(this, &MusicManager::OnLevelLoaded);
    // LoadPiece doesn't start playback itself; this subscription does.
    OnMusicLoaded.Add(this, &MusicManager::LoopTrack);
}

void MusicManager::OnFrame() {
    HandOverToLoop();
    FadeAmbience();
    ApplyPresence();
}

float MusicManager::GetVolume() const {
    return musicVolume * SoundManager::masterVolume;
}

void MusicManager::OnVolumeChanged() {
    loopVolume = introVolume = GetVolume();
    ApplyPresence();
    if (ambient->IsPlaying())
        ambient->volume = GetVolume();
}

std::string MusicManager::GetMusicDefID() const {
    const LevelManager& levels = *LevelManager::Instance();
    if (!levels.IsLevel())
        return std::string(menuMusic);
    const Ref<TrackDef> track = levels.GetCurrentLevel();
    return track ? track->trackID : "";
}

// An empty id leaves the current music alone. The routine takes its own copy of the id, as it may
// outlast the caller.
void MusicManager::LoadTrack(std::string id) {
    if (!id.empty())
        Start(LoadPiece(std::move(id)));
}

Routine MusicManager::LoadPiece(std::string id) {
    constexpr int mostChecks = 10;
    // Ten checks with nine waits between them, so it gives up after about nine seconds.
    for (int checks = 1; !AssetDownloadManager::IsAssetSystemInitialized(); ++checks) {
        if (checks == mostChecks) {
            Log::Warning(fmt::format("The assets are not ready, so the music of {} is not loaded", id));
            co_return;
        }
        co_await RealSeconds(1);
    }

    currentMusic = FindPiece(id);
    // Takes the first other track that has a piece; once one is found, the condition stops further
    // searches.
    for (const Ref<TrackDef>& track : LevelManager::Instance()->Levels)
        if (!currentMusic && track->trackID != id)
            currentMusic = FindPiece(track->trackID);
    if (!currentMusic) {
        Log::Error("Could not find music for track " + id);
        co_return;
    }
    // A piece without an intro leaves the old clip on the source, but LoopTrack goes by the
    // piece's introClip and won't play it.
    if (currentMusic->introClip)
        intro->clip = currentMusic->introClip;
    if (currentMusic->loopClip)
        loop->clip = currentMusic->loopClip;
    OnMusicLoaded.Raise();
}

void MusicManager::LoopTrack() {
    if (!currentMusic)
        return;
    intro->Stop();
    loop->Stop();
    // Also undoes the faster pitch of a final lap.
    intro->pitch = loop->pitch = usualPitch;
    loop->loop = true;
    crossfade = {};
    startPlaying = static_cast<bool>(currentMusic->introClip);
    introVolume = startPlaying ? GetVolume() : 0;
    loopVolume = startPlaying ? 0 : GetVolume();
    // Sets the volumes before Play, so that the piece doesn't start at the volume of the one
    // before.
    ApplyPresence();
    (startPlaying ? intro : loop)->Play();
}

void MusicManager::HandleNewAmbientSoundArea(const SoundArea* area) {
    // Leaving during the fade into an area doesn't cut that fade short: FadeAmbience finishes it
    // first, and only then does this one advance.
    if (!area) {
        outOfArea.Begin();
        return;
    }
    ambientLerpFrom = ambient->volume;
    // During the intro loopVolume is still 0, so the fade has to start from the full volume
    // instead.
    loopLerpFrom = startPlaying ? GetVolume() : loopVolume;
    ambient->clip = area->ambientSoundClip;
    ambient->Play();
    ambientLerpTime = area->volumeLerpTime;
    // An area must not bring back sound or music that the player has turned off.
    ambientSoundVolume = area->ambientSoundVolume * SoundManager::GetVolume();
    // From here on this is the loop's target volume, not a factor: 0.3 stays 0.3 at a music volume
    // of 0.6, but becomes 0.1 at 0.1.
    musicVolumeMultiplier = std::min(area->musicVolumeMultiplier, GetVolume());
    intoArea.Begin();
    outOfArea = {};
}

void MusicManager::OnLevelLoaded() {
    ambient->Stop();
    ambient->volume = 0;
    intoArea = outOfArea = {};
    // Drops the factor that the last race set.
    presence = 1;
    const std::string id = GetMusicDefID();
    // Menu music that is already loaded plays on from one menu scene to the next, while a race's
    // piece is loaded and started anew.
    if (id != menuMusic || !currentMusic || currentMusic->name != menuMusic)
        LoadTrack(id);
}

void MusicManager::OnFinishedLap(Ref<LapCheck> lapCheck) {
    if (lapCheck->IsMe() && lapCheck->IsFinalLap())
        loop->pitch = finalLapPitch;
}

// Takes the share before adding the frame's time, so the first call returns 0 and the last exactly
// 1. That last call clears `running`, yet its result must still be applied. A length of 0 finishes
// at once.
float MusicManager::Fade::Advance(float length) {
    const float share = length > 0 ? timer / length : 1;
    timer += Time::Delta();
    running = share < 1;
    return Clamp01(share);
}

void MusicManager::HandOverToLoop() {
    if (!currentMusic)
        return;
    // A 20 second intro with a crossfade of 1 hands over once it is past 19 seconds. The crossfade
    // itself advances from the next frame on.
    if (startPlaying) {
        // After a long frame the intro may be over without ever having been seen near its end.
        if (intro->IsPlaying() && intro->Time() <= intro->clip->Length() - currentMusic->crossfadeTime)
            return;
        startPlaying = false;
        crossfade.Begin();
        loop->Play();
    } else if (crossfade.running) {
        const float share = crossfade.Advance(currentMusic->crossfadeTime);
        loopVolume = share * GetVolume();
        introVolume = (1 - share) * GetVolume();
        if (!crossfade.running)
            intro->Stop();
    }
}

void MusicManager::FadeAmbience() {
    if (intoArea.running) {
        const float share = intoArea.Advance(ambientLerpTime);
        loopVolume = Lerp(loopLerpFrom, musicVolumeMultiplier, share);
        ambient->volume = Lerp(ambientLerpFrom, ambientSoundVolume, share);
    } else if (outOfArea.running) {
        // Leaving takes as long as entering the last area did.
        const float share = outOfArea.Advance(ambientLerpTime);
        ambient->volume = Lerp(ambientSoundVolume, 0.0f, share);
        loopVolume = Lerp(musicVolumeMultiplier, GetVolume(), share);
        if (!outOfArea.running)
            ambient->Stop();
    }
}

// The stored volumes stay unscaled, so applying the presence every frame doesn't compound it.
void MusicManager::ApplyPresence() {
    intro->volume = introVolume * presence;
    loop->volume = loopVolume * presence;
}
