#pragma once

#include "engine/animation/ClipMixer.h"

/// Plays one of its clips on the objects below it, by game time: a windmill, a door.
class ClipPlayer : public Component {
public:
    std::vector<Ref<Clip>> clips;
    bool playOnEnable = true;
    bool loop = false;
    float speed = 1;

    static void Describe(Description<ClipPlayer>& d);
    /// Once a frame, before the late pass.
    static void StepAll();

    /// From its beginning. Without a name: the first clip.
    void Play(const std::string& clipName = {});
    /// Leaves the pose as it is.
    void Stop() { playing = false; }
    bool IsPlaying() const { return playing; }

    void OnEnable() override;
    void OnDisable() override;

private:
    void Step();

    ClipMixer mixer;
    bool playing = false;
};
