/*
 * Runs a state machine on each layer and hands the clips of its states to that layer's mixer.
 * Play, CrossFade, a taken trigger and a state's `next` all lead to Enter, which sets the layer's
 * state and starts its clip; the pose is written when Update advances the mixers. Update enters
 * the first states, then takes triggers, then advances, so a state entered by a trigger shows in
 * the same update. Layers advance in rising order, which lets higher ones write last.
 */
#include "engine/animation/Animator.h"

#include "engine/base/Log.h"
#include "engine/describe/Description.h"
#include "engine/scene/Roster.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"

void Animator::StateDef::Describe(Description<StateDef>& d) {
    d.Field("name", &StateDef::name);
    d.Field("clip", &StateDef::clip);
    d.Field("layer", &StateDef::layer);
    d.Field("loop", &StateDef::loop);
    d.Field("speed", &StateDef::speed);
    d.Field("timeFrom", &StateDef::timeFrom);
    d.Field("next", &StateDef::next);
    d.Field("fade", &StateDef::fade);
}

void Animator::Transition::Describe(Description<Transition>& d) {
    d.Field("trigger", &Transition::trigger);
    d.Field("from", &Transition::from);
    d.Field("to", &Transition::to);
    d.Field("fade", &Transition::fade);
}

void Animator::Describe(Description<Animator>& d) {
    d.Field("states", &Animator::states);
    d.Field("transitions", &Animator::transitions);
    d.Field("speed", &Animator::speed);
    d.Field("realTime", &Animator::realTime);
    d.Method("SetTrigger", &Animator::SetTrigger);
}

void Animator::StepAll() {
    Roster<Animator>::Walk([](Animator& each) {
        each.Guarded("Update", [&] { each.Update(each.realTime ? Time::RealDelta() : Time::Delta()); });
    });
}

// Before the first update StateOn already names the state that would begin, so asking for that one
// does nothing here and EnterFirstStates starts it later. A one-shot state that has ended still
// counts as playing; passing `at` restarts it.
void Animator::Play(std::string_view state, int layer, std::optional<float> at) {
    const int index = FindOrWarn(state, layer);
    if (index >= 0 && (at || StateOn(states[index].layer) != index))
        Enter(index, 0, at.value_or(0));
}

void Animator::BeginWith(std::string_view state) {
    // An unknown name gives -1, which falls back to the first state of layer 0; the warning comes
    // from Play.
    chosenFirstState = Find(state, 0);
    Play(state);
}

void Animator::CrossFade(std::string_view state, float seconds) {
    const int index = FindOrWarn(state, -1);
    if (index < 0)
        return;
    // The layer needs a state to fade from, even when no update has run yet.
    EnterFirstStates();
    const Playing& layer = layers[states[index].layer];
    // A one-shot state that has reached its end, at a time of 1 or more, starts over; one at 0.6
    // is left to go on.
    const bool isUnderWay = layer.state == index && (states[index].loop || layer.mixer.Current().time < 1);
    if (!isUnderWay)
        Enter(index, seconds);
}

void Animator::SetTrigger(const std::string& trigger) {
    if (std::ranges::find(triggers, trigger) == triggers.end())
        triggers.push_back(trigger);
}

void Animator::SetFloat(std::string_view name, float value) {
    if (const auto known = floats.find(name); known != floats.end())
        known->second = value;
    else
        floats.emplace(name, value);
}

void Animator::Update(float seconds) {
    EnterFirstStates();
    if (!triggers.empty())
        TakeTriggers();
    // A clip's calls may play a state on a new layer; std::map keeps this walk valid when it
    // grows.
    for (auto& [number, layer] : layers)
        Advance(layer, seconds * speed);
}

Animator::State Animator::Current(int layer) const {
    const int index = StateOn(layer);
    if (index < 0)
        return {};
    const auto playing = layers.find(layer);
    const bool entered = playing != layers.end() && playing->second.state >= 0;
    return {.id = index,
            .name = states[index].name,
            .time = entered ? static_cast<float>(playing->second.mixer.Current().time) : 0,
            .length = states[index].clip ? states[index].clip->length : 0};
}

void Animator::OnEnable() {
    Roster<Animator>::Enter(this);
}

void Animator::OnDisable() {
    Roster<Animator>::Leave(this);
    // Switched off it only holds still; with its object hidden it begins anew.
    if (object->ActiveInHierarchy())
        return;
    // The floats, the chosen first state and the mixers with their rest values are kept.
    for (auto& [number, layer] : layers)
        layer.state = -1;
    triggers.clear();
    firstStatesEntered = false;
}

int Animator::Find(std::string_view state, int layer) const {
    const auto found = std::ranges::find_if(
        states, [&](const StateDef& each) { return each.name == state && (layer < 0 || each.layer == layer); });
    return found == states.end() ? -1 : static_cast<int>(found - states.begin());
}

int Animator::FindOrWarn(std::string_view state, int layer) const {
    const int index = Find(state, layer);
    if (index < 0)
        Log::Warning(fmt::format("The animator of {} has no state \"{}\"", object->Path(), state));
    return index;
}

int Animator::StateOn(int layer) const {
    if (const auto playing = layers.find(layer); playing != layers.end() && playing->second.state >= 0)
        return playing->second.state;
    if (layer == 0 && chosenFirstState >= 0)
        return chosenFirstState;
    const auto first = std::ranges::find(states, layer, &StateDef::layer);
    return first == states.end() ? -1 : static_cast<int>(first - states.begin());
}

void Animator::Enter(int state, float fade, float at) {
    const StateDef& def = states[state];
    Playing& layer = layers[def.layer];
    layer.state = state;
    // With timeFrom the speed is 0, so the mixer doesn't move the time that Advance sets through
    // Seek.
    layer.mixer.Start(*object, {def.clip, at, def.timeFrom.empty() ? def.speed : 0, def.loop}, fade);
}

void Animator::EnterFirstStates() {
    if (std::exchange(firstStatesEntered, true))
        return;
    // The first state met on a layer fills it, so later ones of that layer are skipped, as is a
    // layer that Play has already filled.
    for (const StateDef& state : states)
        if (layers[state.layer].state < 0)
            Enter(StateOn(state.layer), 0);
}

void Animator::TakeTriggers() {
    for (const Transition& transition : transitions) {
        if (std::ranges::find(triggers, transition.trigger) == triggers.end())
            continue;
        const int to = FindOrWarn(transition.to, -1);
        // `from` is compared with the state on the target's layer. If it differs the trigger
        // stays, for a later transition or update. A target that doesn't exist still uses the
        // trigger up, so the warning isn't repeated every frame.
        if (to >= 0 && !transition.from.empty() && states[StateOn(states[to].layer)].name != transition.from)
            continue;
        std::erase(triggers, transition.trigger);
        if (to >= 0)
            Enter(to, transition.fade);
    }
}

void Animator::Advance(Playing& layer, float seconds) {
    if (layer.state < 0)
        return;
    const int state = layer.state;
    const StateDef& def = states.at(state);
    if (!def.timeFrom.empty()) {
        const auto moment = floats.find(def.timeFrom);
        layer.mixer.Seek(moment == floats.end() ? 0 : Clamp01(moment->second));
    }
    layer.mixer.Advance(seconds);
    // The mixer's calls may have entered another state or hidden the object, so `next` is followed
    // only if the state is still the same. Time grows over loops, so a looping state with a `next`
    // leaves after its first round.
    if (layer.state == state && !def.next.empty() && layer.mixer.Current().time >= 1)
        if (const int next = FindOrWarn(def.next, def.layer); next >= 0)
            Enter(next, def.fade);
}
