#pragma once

#include "engine/assets/Asset.h"
#include "engine/math/Curve.h"
#include "engine/scene/Component.h"

class AudioSource;
class Sound;

/// One looping layer of an engine's sound. Its curves run over the share of the highest revs.
struct SoundDef {
    static void Describe(Description<SoundDef>& d);

    Ref<Sound> clip;
    Curve volumeCurve;
    Curve pitchCurve;
};

/// The engine of one kind of kart, which its `KartDef` names.
class EngineSoundDef : public Asset {
public:
    static void Describe(Description<EngineSoundDef>& d);

    std::vector<SoundDef> engineSounds;
};

/// Blends the layers of an engine's sound by the revs that `KartSoundController` gives it.
class EngineSound : public Component {
public:
    static void Describe(Description<EngineSound>& d);

    void OnStart() override;
    void UpdateEngineSound();

    float currentRPM = 0;
    float volumeMultiplier = 0.5f;
    /// The kart's, from its start on.
    std::vector<SoundDef> engineSounds;

private:
    float maxRPM = 8500;
    float minDistance = 1, maxDistance = 100;
    float spatialBlend = 0;
    /// Layers that are no louder are switched off.
    float cutoffVolume = 0.01f;
    /// One for each layer.
    std::vector<Ref<AudioSource>> sources;
};
