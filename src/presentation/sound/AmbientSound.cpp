/*
 * Follows the kart's share of the lap and tells the music manager when the sound area changes. The
 * controller takes its areas from the scene at the start, unless it already has some, and checks
 * the lap position each frame. The current area is remembered as a pointer into `areas`, so that
 * list must not be changed while the controller runs. The box component only marks places for
 * track builders.
 */
#include "presentation/sound/AmbientSound.h"

#include "engine/audio/Sound.h"
#include "engine/describe/Description.h"
#include "engine/render/Debug.h"
#include "presentation/sound/MusicManager.h"
#include "race/core/LapCheck.h"

#include <algorithm>

void SoundArea::Describe(Description<SoundArea>& d) {
    d.Field("start", &SoundArea::start);
    d.Field("end", &SoundArea::end);
    d.Field("ambientSoundClip", &SoundArea::ambientSoundClip);
    d.Field("ambientSoundVolume", &SoundArea::ambientSoundVolume);
    d.Field("musicVolumeMultiplier", &SoundArea::musicVolumeMultiplier);
    d.Field("volumeLerpTime", &SoundArea::volumeLerpTime);
}

void AmbientSoundAreas::Describe(Description<AmbientSoundAreas>& d) {
    d.Field("areas", &AmbientSoundAreas::areas);
}

void AmbientSoundArea::Describe(Description<AmbientSoundArea>& d) {
    d.Field("ambientSoundClip", &AmbientSoundArea::ambientSoundClip);
    d.Field("ambientSoundVolume", &AmbientSoundArea::ambientSoundVolume);
    d.Field("musicVolumeMultiplier", &AmbientSoundArea::musicVolumeMultiplier);
    d.Field("volumeLerpTime", &AmbientSoundArea::volumeLerpTime);
    d.Field("drawGizmos", &AmbientSoundArea::drawGizmos);
}

void AmbientSoundArea::OnDrawDebug() {
    if (drawGizmos)
        Debug::Edges(transform->LocalToWorld(), Color::red);
}

bool AmbientSoundArea::Contains(Vec3 point) const {
    // The point is brought into the box's own space, so the transform's position, rotation and
    // scale shape the area: a scale of 5 makes it 10 units wide.
    return Box{-Vec3::one, Vec3::one}.Contains(transform->ToLocal(point));
}

void AmbientSoundController::OnStart() {
    lapCheck = Get<LapCheck>();
    if (const Ref<AmbientSoundAreas> track = Scenes::FindFirst<AmbientSoundAreas>(); track && areas.empty())
        areas = track->areas;
}

void AmbientSoundController::OnFrame() {
    if (lapCheck)
        HandleAmbientSoundAreas(lapCheck->result.GetPercent());
}

void AmbientSoundController::HandleAmbientSoundAreas(float percent) {
    if (!CheckForAreaChange(percent))
        return;
    // The first match in the list wins. Where areas overlap, the kart stays in its current one
    // until it leaves that, even if an earlier entry also matches.
    const auto found = std::ranges::find_if(areas, [&](const SoundArea& area) { return CheckForArea(area, percent); });
    const SoundArea* area = found == areas.end() ? nullptr : &*found;
    // Outside all areas the search runs each frame, but null replaced by null is no change and is
    // not passed on. Leaving an area for none passes null.
    if (std::exchange(currentArea, area) != area && MusicManager::Instance())
        MusicManager::Instance()->HandleNewAmbientSoundArea(area);
}

bool AmbientSoundController::CheckForArea(const SoundArea& area, float percent) {
    const bool isAfterStart = percent > area.start;
    const bool isBeforeEnd = percent < area.end;
    // With start 0.9 and end 0.1, either condition is enough: 0.95 and 0.05 are inside, 0.5 is
    // not. An area whose start equals its end contains nothing.
    return area.start <= area.end ? isAfterStart && isBeforeEnd : isAfterStart || isBeforeEnd;
}

bool AmbientSoundController::CheckForAreaChange(float percent) const {
    return !currentArea || !CheckForArea(*currentArea, percent);
}
