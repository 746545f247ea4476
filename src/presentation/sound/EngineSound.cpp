/*
 * Plays an engine as several loops at once and sets their volume and pitch by the revs. The start
 * creates an audio source for each layer, updates them once and hands further updates to the frame
 * distributor; without a distributor, no more follow from here. Sources and layers are matched by
 * index, so `engineSounds` must be filled before the start and keep its order and length
 * afterwards.
 */
#include "presentation/sound/EngineSound.h"

#include "core/FrameDistributor.h"
#include "engine/audio/AudioSource.h"
#include "engine/describe/Description.h"

void SoundDef::Describe(Description<SoundDef>& d) {
    d.Field("clip", &SoundDef::clip);
    d.Field("volumeCurve", &SoundDef::volumeCurve);
    d.Field("pitchCurve", &SoundDef::pitchCurve);
}

void EngineSoundDef::Describe(Description<EngineSoundDef>& d) {
    d.Field("engineSounds", &EngineSoundDef::engineSounds);
}

void EngineSound::Describe(Description<EngineSound>& d) {
    d.Field("maxRPM", &EngineSound::maxRPM);
    d.Field("minDistance", &EngineSound::minDistance);
    d.Field("maxDistance", &EngineSound::maxDistance);
    d.Field("spatialBlend", &EngineSound::spatialBlend);
    d.Field("cutoffVolume", &EngineSound::cutoffVolume);
}

void EngineSound::OnStart() {
    for (const SoundDef& layer : engineSounds) {
        // The reference is to the audio source itself, not to the list's entry, so it stays valid
        // when the list grows.
        AudioSource& source = *sources.emplace_back(object->Add<AudioSource>());
        source.clip = layer.clip;
        source.volume = layer.volumeCurve.At(0);
        source.pitch = layer.pitchCurve.At(0);
        source.minDistance = minDistance;
        source.maxDistance = maxDistance;
        source.blend = spatialBlend;
        source.loop = true;
        source.Play();
    }
    // Or a whole grid would roar at full volume until each engine has had its first turn.
    UpdateEngineSound();
    if (const Ref<FrameDistributor>& distributor = FrameDistributor::Instance())
        distributor->AddLateUpdateMethod(this, &EngineSound::UpdateEngineSound, 2);
}

void EngineSound::UpdateEngineSound() {
    // The curves are read from 0 to 1: 4250 of 8500 revs gives 0.5, and anything above the maximum
    // counts as 1. `maxRPM` must be above zero.
    const float revs = Clamp01(currentRPM / maxRPM);
    for (std::size_t i = 0; i < sources.size(); ++i) {
        AudioSource& source = *sources[i];
        // With a multiplier of 0.5, a curve value of 1 gives 0.25, and at a cutoff of 0.01 a layer
        // is on only while its curve is above 0.04.
        const float volume = volumeMultiplier * 0.5f * engineSounds[i].volumeCurve.At(revs);
        source.SetEnabled(volume > cutoffVolume);
        // A layer that is switched off keeps old values, but gets fresh ones in the same call that
        // switches it on again.
        if (source.Enabled()) {
            // However little they change: in steps, a steady engine is an organ, and a distant one stays too loud.
            source.volume = volume;
            source.pitch = engineSounds[i].pitchCurve.At(revs);
        }
    }
}
