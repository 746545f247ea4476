#include "presentation/sound/AmbientSound.h"

#include "engine/audio/Sound.h"
#include "engine/describe/Description.h"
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

bool SoundArea::Contains(float percent) const {
    return start <= end ? percent > start && percent < end : percent > start || percent < end;
}

void AmbientSoundAreas::Describe(Description<AmbientSoundAreas>& d) {
    d.Field("areas", &AmbientSoundAreas::areas);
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
    if (currentArea && currentArea->Contains(percent))
        return;
    const auto found = std::ranges::find_if(areas, [&](const SoundArea& area) { return area.Contains(percent); });
    const SoundArea* area = found == areas.end() ? nullptr : &*found;
    if (std::exchange(currentArea, area) != area && MusicManager::Instance())
        MusicManager::Instance()->HandleNewAmbientSoundArea(area);
}
