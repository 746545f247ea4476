#pragma once

#include "engine/animation/ClipMixer.h"

#include <map>
#include <optional>

/// Plays named states on the objects below it, by game time. The first state of each layer plays at first.
///
///     {"type": "Animator",
///      "states": [{"name": "Idle", "clip": "Models/Driver.glb#Idle", "loop": true},
///                 {"name": "Steer", "clip": "Models/Driver.glb#Steer", "timeFrom": "steering"},
///                 {"name": "Wave", "clip": "Models/Driver.glb#Wave", "next": "Idle", "fade": 0.2}],
///      "transitions": [{"trigger": "raceStart", "to": "Steer", "fade": 0.2}]}
class Animator : public Component {
public:
    struct StateDef {
        std::string name;
        Ref<Clip> clip;
        /// Higher layers write over lower ones.
        int layer = 0;
        bool loop = false;
        float speed = 1;
        /// A float from 0 to 1 that picks the clip's moment in place of time.
        std::string timeFrom;
        /// The state that follows when the clip ends, and the seconds of fading into it.
        std::string next;
        float fade = 0;

        static void Describe(Description<StateDef>& d);
    };

    struct Transition {
        std::string trigger;
        /// Empty: any state. A trigger waits until it can be taken.
        std::string from;
        std::string to;
        float fade = 0;

        static void Describe(Description<Transition>& d);
    };

    struct State {
        /// The index in `states`, or -1 for none.
        int id = -1;
        std::string_view name;
        /// In lengths; it keeps growing over loops.
        float time = 0;
        float length = 0;
    };

    std::vector<StateDef> states;
    std::vector<Transition> transitions;
    float speed = 1;
    /// It keeps its pace while the game is slowed or stopped.
    bool realTime = false;

    static void Describe(Description<Animator>& d);
    /// Once a frame, before the late pass.
    static void StepAll();

    /// The state is current at once, its pose there after the next update. Without `at` (in lengths) a state that
    /// already plays goes on. A state that doesn't exist gives a warning; a layer of -1 is any.
    void Play(std::string_view state, int layer = 0, std::optional<float> at = {});
    /// Plays it on layer 0, now and whenever the animator begins anew after its object was hidden.
    void BeginWith(std::string_view state);
    void CrossFade(std::string_view state, float seconds);
    void SetTrigger(const std::string& trigger);
    void SetFloat(std::string_view name, float value);
    void Update(float seconds);

    bool HasState(std::string_view state) const { return Find(state, -1) >= 0; }
    State Current(int layer = 0) const;

    void OnEnable() override;
    void OnDisable() override;

private:
    struct Playing {
        int state = -1;
        ClipMixer mixer;
    };

    int Find(std::string_view state, int layer) const;
    int FindOrWarn(std::string_view state, int layer) const;
    int StateOn(int layer) const;
    void Enter(int state, float fade, float at = 0);
    void EnterFirstStates();
    void TakeTriggers();
    void Advance(Playing& layer, float seconds);

    std::map<int, Playing> layers;
    /// In place of the first one of layer 0, or -1.
    int chosenFirstState = -1;
    bool firstStatesEntered = false;
    std::vector<std::string> triggers;
    std::map<std::string, float, std::less<>> floats;
};
