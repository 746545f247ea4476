#pragma once

#include "core/SingletonBehaviour.h"
#include "engine/base/Event.h"

#include <map>

class AudioSource;
class KartPhysicsController;
class LapCheck;
class Sound;
class Toggle;
struct Contact;

/// Plays the game's one-shot sounds by their ids, and turns a few events of menus and races into sounds.
class SoundManager : public SingletonBehaviour<SoundManager> {
public:
    struct SoundItem {
        static void Describe(Description<SoundItem>& d);

        std::string soundID;
        Ref<Sound> clip;
    };

    static void Describe(Description<SoundManager>& d);

    // Without a manager these are silent.
    static void PlaySound2D(std::string_view soundID);
    static void PlaySound3D(std::string_view soundID, Vec3 position);
    static float GetVolume();
    /// Falls to silence at 100 metres.
    static float GetVolumeWithDistance(Vec3 soundPosition, Vec3 playerPosition);

    void OnAwake() override;
    void SetSoundVolume(float volume) { soundVolume = volume; }
    /// Sounds that are playing keep their volume.
    void OnVolumeChanged();

    /// The music follows it, too.
    static inline float masterVolume = 1;

private:
    void Play(std::string_view soundID, AudioSource& source, float pitch = 1) const;
    template<class... Arguments>
    void PlayOn(Event<Arguments...>& event, const char* soundID);
    void OnPlayerFinished(Ref<LapCheck> lapCheck);
    void OnWallCollision(Ref<KartPhysicsController> kart, const Contact& contact);
    void OnBump();
    void OnLanding();
    void OnToggle(const Toggle& toggle);

    float soundVolume = 1;
    std::vector<SoundItem> soundItems;
    std::map<std::string, Ref<Sound>, std::less<>> soundItemsDict;
    Ref<AudioSource> sound2D;
    Ref<AudioSource> sound3D;
    double nextBumpTime = 0, lastLandingTime = -1;
    int landingsInRow = 0;
};
