#pragma once

#include "engine/base/Event.h"
#include "engine/scene/SceneObject.h"

struct Scene {
    std::string name;
    /// Its number in the project's list, or -1.
    int index = -1;

    bool operator==(const Scene&) const = default;
};

/// A scene that has been asked for. Routines can await it.
class Loading final : public Wait {
public:
    enum class State { Asked, Done, Failed };

    Loading() = default;
    explicit Loading(std::shared_ptr<const State> state) : state(std::move(state)) {}

    bool IsDone() const { return state && *state == State::Done; }
    bool HasFailed() const { return state && *state == State::Failed; }
    bool IsOver() override { return !state || *state != State::Asked; }

private:
    std::shared_ptr<const State> state;
};

/// The open scenes. Each is a file content/Scenes/NAME.json with a list of objects.
namespace Scenes {

enum class Mode { Single, Additive };

extern Event<Scene> loaded;
extern Event<Scene> activeChanged;

/// Only asks: the switch comes at the start of the next frame. A scene that can't be read leaves the old ones open.
Loading Load(std::string name, Mode mode = Mode::Single);
Loading Load(int index, Mode mode = Mode::Single);
/// Asks to close a scene that was opened beside the active one.
Loading Unload(std::string name);

std::string ActiveName();
int ActiveIndex();
std::vector<Scene> Open();

/// The hidden objects that stand for the open scenes, in the order of opening, and last for what survives loads.
std::span<SceneObject* const> Tops();

/// Among the active objects.
Ref<SceneObject> Find(std::string_view name);

template<class T>
Ref<T> FindFirst(Inactive inactive = Inactive::Skip) {
    for (const SceneObject* top : Tops())
        if (Ref<T> found = top->InChildren<T>(inactive))
            return found;
    return {};
}

template<class T>
std::vector<Ref<T>> FindAll(Inactive inactive = Inactive::Skip) {
    std::vector<Ref<T>> all;
    for (const SceneObject* top : Tops())
        for (Ref<T>& found : top->AllInChildren<T>(inactive))
            all.push_back(std::move(found));
    return all;
}

/// Calls `call(component)`, guarded, for each running component in all scenes that overrides `callback`.
void TellAll(Callback callback, const char* callbackName, const Function<void(Component&)>& call);
/// How many objects stand in scenes or survive them. Templates don't count.
int LiveObjectCount();

} // namespace Scenes
