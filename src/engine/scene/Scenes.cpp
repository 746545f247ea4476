/*
 * Keeps the list of open scenes and a queue of wishes to change it. `Load` and `Unload` only add
 * to the queue; `SceneSwitch::CarryOut` works through it in order and writes the outcome into the
 * state that the caller's `Loading` shares. The order of `tops` carries meaning: the active scene,
 * then the added ones, then the top of the survivors. `Begin` must come before anything that asks
 * for a top, and the searches at the end walk the survivors too.
 */
#include "engine/scene/Scenes.h"

#include "engine/assets/Content.h"
#include "engine/base/Log.h"
#include "engine/scene/Life.h"
#include "engine/scene/ObjectReader.h"
#include "engine/scene/ProjectSettings.h"
#include "engine/scene/SceneSwitch.h"

#include <algorithm>

Event<Scene> Scenes::loaded;
Event<Scene> Scenes::activeChanged;

namespace {

struct Request {
    enum class Wish { Replace, Add, Close };

    std::string name;
    Wish wish;
    std::shared_ptr<Loading::State> state = std::make_shared<Loading::State>(Loading::State::Asked);
};

// The active scene is the first; the last holds what survives loads.
std::vector<SceneObject*> tops;
std::vector<Request> requests;

// The `Loading` shares the state, not the request, so it still learns the outcome when the request
// is gone.
Loading Ask(std::string name, Request::Wish wish) {
    requests.push_back({std::move(name), wish});
    return Loading(requests.back().state);
}

Scene SceneOf(const SceneObject& top) {
    const std::vector<std::string>& names = ProjectSettings::Current().scenes;
    const auto found = std::ranges::find(names, top.name);
    return {top.name, found == names.end() ? -1 : static_cast<int>(found - names.begin())};
}

// A view into `tops`, which an insertion or removal there invalidates; who changes the list while
// walking it needs a copy. The test for empty keeps the size from wrapping round below zero.
std::span<SceneObject* const> OpenTops() {
    return std::span(tops).first(tops.empty() ? 0 : tops.size() - 1);
}

// What a listener throws ends in the log, so a scene that has opened still counts as loaded.
void RaiseGuarded(const Event<Scene>& event, const Scene& scene) {
    try {
        event.Raise(scene);
    } catch (...) {
        Log::CaughtException(fmt::format("a listener for the scene \"{}\"", scene.name));
    }
}

/// Its objects may ask for the active scene while they go, so there must be another first.
void Close(SceneObject* top) {
    std::erase(tops, top);
    Life::Release(*top);
}

// With A active, B added and S for the survivors, `tops` goes from A, B, S to between, A, B, S,
// then between, S, then new, between, S, and ends as new, S. At no step is the list without an
// active scene. The one in between bears the old active name, so `ActiveName` gives the same
// answer while the old objects go.
void Replace(SceneObject& top) {
    const std::vector<SceneObject*> old(OpenTops().begin(), OpenTops().end());
    // What the old objects create as they go lands here, and goes too.
    SceneObject& between = Life::NewSceneTop(old.front()->name);
    Life::OpenScene(between);
    tops.insert(tops.begin(), &between);
    std::ranges::for_each(old, Close);
    tops.insert(tops.begin(), &top);
    Close(&between);
}

bool Open(const Request& request) {
    const std::string file = fmt::format("Scenes/{}.json", request.name);
    SceneObject* top = nullptr;
    // The file is read before `tops` is touched, so a failure leaves the open scenes as they were.
    try {
        top = &ObjectReader::ReadScene(Content::ReadJson(file), file);
    } catch (const std::exception& error) {
        Log::Error(fmt::format("{}: {}", file, error.what()));
        return false;
    }
    if (request.wish == Request::Wish::Replace)
        Replace(*top);
    else
        tops.insert(tops.end() - 1, top);
    // The top is in the list by now, so objects that start here can find their scene through it.
    Life::OpenScene(*top);

    *request.state = Loading::State::Done;
    // The state is set before the events, so that listeners find the load done already.
    RaiseGuarded(Scenes::loaded, SceneOf(*top));
    if (request.wish == Request::Wish::Replace)
        RaiseGuarded(Scenes::activeChanged, SceneOf(*top));
    return true;
}

bool CloseAdded(const std::string& name) {
    // Skipping the first keeps the active scene from being closed this way. If a name is open
    // twice, the one added earlier goes.
    const std::span added = OpenTops().subspan(1);
    const auto found = std::ranges::find(added, name, &SceneObject::name);
    if (found == added.end()) {
        Log::Error(fmt::format("no scene \"{}\" is open beside the active one", name));
        return false;
    }
    Close(*found);
    return true;
}

// Leaves out the object itself, so the hidden tops don't count.
int CountBelow(const SceneObject& object) {
    int count = object.ChildCount();
    for (const SceneObject* child : object.ChildView())
        count += CountBelow(*child);
    return count;
}

} // namespace

void SceneSwitch::Begin() {
    tops = {&Life::NewSceneTop(""), &Life::NewSceneTop("")};
    for (SceneObject* top : tops)
        Life::OpenScene(*top);
}

void SceneSwitch::CarryOut() {
    // The queue is emptied first: what objects or listeners ask for during the switch waits for
    // the next call, and can't disturb this loop.
    for (const Request& request : std::exchange(requests, {})) {
        const bool worked = request.wish == Request::Wish::Close ? CloseAdded(request.name) : Open(request);
        *request.state = worked ? Loading::State::Done : Loading::State::Failed;
    }
}

void SceneSwitch::End() {
    // The scenes go before the survivors, on which their objects may still call.
    while (tops.size() > 1)
        Close(tops.front());
    // Released while still in the list, so its objects can ask for either top as they go; both
    // calls then give this one.
    Life::Release(SurvivorsTop());
    tops.clear();
    requests.clear();
}

SceneObject& SceneSwitch::ActiveTop() {
    return *tops.at(0);
}

SceneObject& SceneSwitch::SurvivorsTop() {
    return *tops.at(tops.size() - 1);
}

Loading Scenes::Load(std::string name, Mode mode) {
    return Ask(std::move(name), mode == Mode::Single ? Request::Wish::Replace : Request::Wish::Add);
}

Loading Scenes::Load(int index, Mode mode) {
    const std::vector<std::string>& names = ProjectSettings::Current().scenes;
    // A number outside the list becomes a name such as "number 7", so that it fails later like any
    // scene without a file, through the same `Loading`.
    return Load(index >= 0 && index < std::ssize(names) ? names[index] : fmt::format("number {}", index), mode);
}

Loading Scenes::Unload(std::string name) {
    return Ask(std::move(name), Request::Wish::Close);
}

std::string Scenes::ActiveName() {
    return SceneSwitch::ActiveTop().name;
}

int Scenes::ActiveIndex() {
    return SceneOf(SceneSwitch::ActiveTop()).index;
}

std::vector<Scene> Scenes::Open() {
    std::vector<Scene> open;
    for (const SceneObject* top : OpenTops())
        open.push_back(SceneOf(*top));
    return open;
}

std::span<SceneObject* const> Scenes::Tops() {
    return tops;
}

Ref<SceneObject> Scenes::Find(std::string_view name) {
    Ref<SceneObject> found;
    for (const SceneObject* top : tops) {
        const auto isIt = [&](Component& component) {
            // A hidden top bears the name of its scene and must not be taken for an object of that
            // name.
            if (component.object->name == name && component.object != top)
                found = component.object;
            return static_cast<bool>(found);
        };
        if (top->Search(Inactive::Skip, isIt))
            break;
    }
    return found;
}

void Scenes::TellAll(Callback callback, const char* callbackName, const Function<void(Component&)>& call) {
    // Collected first, because `Search` forbids changes to the tree and the calls may make them. A
    // listener that an earlier call switched off is left out by the second test.
    std::vector<Component*> listeners;
    for (const SceneObject* top : tops)
        top->Search(Inactive::Skip, [&](Component& component) {
            if (component.Overrides(callback))
                listeners.push_back(&component);
            return false;
        });
    for (Component* component : listeners)
        if (component->IsActiveAndEnabled())
            component->Guarded(callbackName, [&] { call(*component); });
}

int Scenes::LiveObjectCount() {
    int count = 0;
    for (const SceneObject* top : tops)
        count += CountBelow(*top);
    return count;
}
