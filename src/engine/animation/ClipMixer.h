#pragma once

#include "engine/animation/AnimatedValue.h"
#include "engine/animation/Clip.h"
#include "engine/base/Event.h"

#include <deque>

/// Plays one clip at a time on the objects below a root, and fades from one to the next. An `Animator` has one for
/// each layer. What the old clip moved and the new one doesn't goes back to where it was at first.
class ClipMixer {
public:
    struct Playback {
        Ref<Clip> clip;
        /// In lengths of the clip.
        double time = 0;
        float speed = 1;
        bool loop = false;
    };

    const Playback& Current() const { return current.playback; }
    void Start(SceneObject& root, const Playback& playback, float secondsOfFading = 0);
    /// Jumps, without the calls on the way.
    void Seek(double time) { current.playback.time = time; }
    /// Moves on, writes the pose, and makes the calls that were passed.
    void Advance(float seconds);

private:
    /// One value that any of the clips moves.
    struct Slot {
        AnimatedValue target;
        Vec4 rest, from, to, shown;
        bool inCurrent = false, leaving = false;
    };

    /// Where a clip's tracks and calls lead under this root.
    struct Binding {
        Ref<Clip> clip;
        std::vector<int> slotOfTrack;
        std::vector<Event<>> calls;
    };

    struct Voice {
        Playback playback;
        const Binding* binding = nullptr;

        void Advance(float seconds);
        template<class F>
        void Sample(std::vector<Slot>& slots, F&& take) const;
    };

    const Binding* Bind(SceneObject& root, const Ref<Clip>& clip);
    int SlotFor(const AnimatedValue& target);
    void WritePose();
    /// Takes a copy, since a call may start another clip.
    static void MakeCalls(Voice voice, double since);

    std::vector<Slot> slots;
    std::deque<Binding> bindings;
    Voice current, previous;
    float fadeSeconds = 0, faded = 0;
};
