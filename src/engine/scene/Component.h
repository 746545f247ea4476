#pragma once

#include "engine/base/Ref.h"
#include "engine/describe/TypeOf.h"
#include "engine/time/Routine.h"

#include <vector>

class Collider;
class SceneObject;
class Transform;
struct Contact;
struct Pointer;

/// Of a trigger or a contact.
enum class Phase { Enter, Stay, Exit };
/// Whether a search looks at objects that are inactive in the hierarchy.
enum class Inactive { Skip, Include };

/// The callbacks that are only made to classes that override them.
enum class Callback {
    FixedStep,
    Frame,
    LateFrame,
    Trigger,
    Contact,
    Visible,
    Invisible,
    BeforeRender,
    AfterRender,
    PointerDown,
    PointerUp,
    PointerClick,
    PointerExit,
    PointerBeginDrag,
    PointerDrag,
    PointerEndDrag,
    Pause,
    Focus,
    Quit,
    DrawDebug,
};

/// One behaviour or property of a scene object. Its life: created, enabled, started, stepped, disabled, destroyed.
/// An exception that leaves a callback is logged, and the next one runs.
class Component : public Linked {
public:
    Ref<SceneObject> object;
    Ref<Transform> transform;

    Component() = default;
    Component(const Component&) = delete;
    Component& operator=(const Component&) = delete;

    bool Enabled() const { return switchedOn; }
    void SetEnabled(bool on);
    /// Switched on, on an active object in a scene.
    bool IsActiveAndEnabled() const { return life.running; }
    /// True from the call of `Destroy` on, on itself, its object or one above.
    bool IsDestroyed() const;
    const TypeInfo& Type() const { return *life.type; }
    bool Overrides(Callback callback) const { return (life.type->callbacks & Bit(callback)) != 0; }

    /// At the end of the frame; searches no longer find it from now on.
    void Destroy();
    void DestroyNow();

    /// Runs `routine` up to its first wait. It ends when the object is deactivated or this component released.
    RoutineHandle Start(Routine routine);
    template<RoutineMaker F>
    RoutineHandle Start(F maker) {
        return Start(KeepWhileRunning(std::move(maker)));
    }
    void Stop(const RoutineHandle& routine) { routine.Stop(); }
    void StopAll();

    // The searches of the object; "engine/scene/SceneObject.h" defines them.
    template<class T>
    Ref<T> Get() const;
    template<class T>
    Ref<T> InParents() const;
    template<class T>
    Ref<T> InChildren(Inactive inactive = Inactive::Skip) const;
    template<class T>
    std::vector<Ref<T>> AllInChildren(Inactive inactive = Inactive::Skip) const;

    /// The described fields have been read or copied, for the whole tree. Templates get this call, and no other.
    virtual void OnFieldsRead() {}
    /// Once, inside the call that first makes the object active, whether or not this is switched on.
    virtual void OnCreate() {}
    virtual void OnEnable() {}
    /// Once, before the first step, and never inside the call that creates or activates.
    virtual void OnStart() {}
    virtual void OnFixedStep() {}
    virtual void OnFrame() {}
    virtual void OnLateFrame() {}
    virtual void OnDisable() {}
    /// Once, if `OnCreate` ran.
    virtual void OnDestroy() {}

    virtual void OnTrigger(Phase, Ref<Collider> /*other*/) {}
    virtual void OnContact(Phase, const Contact&) {}

    virtual void OnVisible() {}
    virtual void OnInvisible() {}
    virtual void OnBeforeRender() {}
    virtual void OnAfterRender() {}
    virtual void OnDrawDebug() {}

    virtual void OnPointerDown(const Pointer&) {}
    virtual void OnPointerUp(const Pointer&) {}
    virtual void OnPointerClick(const Pointer&) {}
    virtual void OnPointerExit(const Pointer&) {}
    virtual void OnPointerBeginDrag(const Pointer&) {}
    virtual void OnPointerDrag(const Pointer&) {}
    virtual void OnPointerEndDrag(const Pointer&) {}

    /// The program goes to the background or returns. Also comes once, with false, right after `OnStart`.
    virtual void OnPause(bool /*paused*/) {}
    virtual void OnFocus(bool /*focused*/) {}
    virtual void OnQuit() {}

    /// Makes a call on this component as the engine does: what it throws is logged with its origin.
    template<class F>
    void Guarded(const char* callbackName, F&& call) {
        try {
            call();
        } catch (...) {
            LogCaught(callbackName);
        }
    }
    /// Call it inside a `catch`.
    void LogCaught(const char* callbackName) const;

    template<class T>
    static constexpr std::uint32_t CallbacksOf();

private:
    friend class Life;

    /// What the engine keeps about each component, under one name so that it takes none from derived classes.
    struct LifeState {
        const TypeInfo* type = nullptr;
        std::uint64_t age = 0;
        bool created = false, running = false, started = false, awaitsStart = false;
        bool destroyed = false, releasing = false, hadRoutines = false;
    };

    static constexpr std::uint32_t Bit(Callback callback) { return 1u << static_cast<int>(callback); }
    template<class... Argument>
    static void Inherited(void (Component::*callback)(Argument...));

    LifeState life;
    bool switchedOn = true;
};

// A callback that `T` doesn't override is still a member of `Component`.
#define VANTOR_CALLBACK_BIT(name) (requires { Inherited(&T::On##name); } ? 0 : Bit(Callback::name))

template<class T>
constexpr std::uint32_t Component::CallbacksOf() {
    return VANTOR_CALLBACK_BIT(FixedStep) | VANTOR_CALLBACK_BIT(Frame) | VANTOR_CALLBACK_BIT(LateFrame) |
           VANTOR_CALLBACK_BIT(Trigger) | VANTOR_CALLBACK_BIT(Contact) | VANTOR_CALLBACK_BIT(Visible) |
           VANTOR_CALLBACK_BIT(Invisible) | VANTOR_CALLBACK_BIT(BeforeRender) | VANTOR_CALLBACK_BIT(AfterRender) |
           VANTOR_CALLBACK_BIT(PointerDown) | VANTOR_CALLBACK_BIT(PointerUp) | VANTOR_CALLBACK_BIT(PointerClick) |
           VANTOR_CALLBACK_BIT(PointerExit) | VANTOR_CALLBACK_BIT(PointerBeginDrag) | VANTOR_CALLBACK_BIT(PointerDrag) |
           VANTOR_CALLBACK_BIT(PointerEndDrag) | VANTOR_CALLBACK_BIT(Pause) | VANTOR_CALLBACK_BIT(Focus) |
           VANTOR_CALLBACK_BIT(Quit) | VANTOR_CALLBACK_BIT(DrawDebug);
}

#undef VANTOR_CALLBACK_BIT
