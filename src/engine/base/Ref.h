#pragma once

#include <atomic>
#include <concepts>
#include <cstddef>
#include <cstdint>
#include <string>
#include <typeinfo>
#include <utility>

class Linked;

/// What handles point at in place of their target. It outlives the target for as long as a handle to it exists.
class Anchor {
public:
    Linked* target = nullptr;
    /// The target goes with its last `Ref`, as assets do.
    bool ownsTarget = false;

    void AddHandle() { counts.fetch_add(oneHandle, std::memory_order_relaxed); }
    void DropHandle() { Drop(oneHandle); }
    void AddWatcher() { counts.fetch_add(oneWatcher, std::memory_order_relaxed); }
    void DropWatcher() { Drop(oneWatcher); }
    int Handles() const { return static_cast<int>(counts.load(std::memory_order_relaxed) % oneWatcher); }

private:
    static constexpr std::uint64_t oneHandle = 1;
    static constexpr std::uint64_t oneWatcher = std::uint64_t{1} << 32;

    void Drop(std::uint64_t amount);

    // Both counts share one word, so that exactly one thread sees it reach zero. The target is the first watcher.
    std::atomic<std::uint64_t> counts = oneWatcher;
};

/// The base of everything that others link or that listens to events.
class Linked {
public:
    Linked();
    /// A copy is another thing: no handle to the original reaches it.
    Linked(const Linked&) : Linked() {}
    Linked& operator=(const Linked&) { return *this; }
    virtual ~Linked();

    Anchor& GetAnchor() const { return *anchor; }
    /// From now on every handle to this reads as empty.
    void CutHandles() { anchor->target = nullptr; }
    bool IsReleased() const { return anchor->target == nullptr; }

private:
    Anchor* anchor;
};

/// The type is told by the compiler's name for the calling function, since `typeid` would need it to be complete.
[[noreturn]] void ThrowEmptyRef(const char* function);
/// Tells the file and line from which the error is thrown. Only tests have one; without it the error names the address.
inline std::string (*placeOfEmptyRef)() = nullptr;

/// A kept link. It never dangles: it reads as empty once its target is released, and calling through an empty one
/// throws. It keeps its target alive only if that was made by `MakeLinked`, as assets are.
template<class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* target) : Ref(target, target ? &target->GetAnchor() : nullptr) {}
    /// For a `part` of a linked thing that is not linked itself, such as one of its interfaces.
    Ref(T* part, Anchor* whole) : pointer(part), anchor(part ? whole : nullptr) {
        if (anchor)
            anchor->AddHandle();
    }
    Ref(const Ref& other) : Ref(other.pointer, other.anchor) {}
    Ref(Ref&& other) noexcept
        : pointer(std::exchange(other.pointer, nullptr)), anchor(std::exchange(other.anchor, nullptr)) {}
    template<class U>
        requires std::convertible_to<U*, T*>
    Ref(const Ref<U>& other) : Ref(other.Get(), other.anchor) {}
    ~Ref() {
        if (anchor)
            anchor->DropHandle();
    }

    Ref& operator=(Ref other) noexcept {
        std::swap(pointer, other.pointer);
        std::swap(anchor, other.anchor);
        return *this;
    }

    explicit operator bool() const { return Identity() != nullptr; }
    T* Get() const { return *this ? pointer : nullptr; }
    T* operator->() const {
        if (!*this) [[unlikely]]
            ThrowEmptyRef(__PRETTY_FUNCTION__);
        return pointer;
    }
    T& operator*() const { return *operator->(); }

    /// The same target as another class or interface; empty if it is none.
    template<class U>
    Ref<U> As() const {
        return Ref<U>(dynamic_cast<U*>(Identity()), anchor);
    }

    /// What `==` compares. All empty handles are equal.
    Linked* Identity() const { return anchor ? anchor->target : nullptr; }
    template<class U>
    bool operator==(const Ref<U>& other) const {
        return Identity() == other.Identity();
    }
    bool operator==(const Linked* other) const { return Identity() == other; }

private:
    template<class U>
    friend class Ref;

    T* pointer = nullptr;
    Anchor* anchor = nullptr;
};

/// Hands `made`, fresh from `new`, to its handles: it goes with the last of them.
template<class T>
Ref<T> OwnByHandles(T* made) {
    Ref<T> handle(made);
    made->GetAnchor().ownsTarget = true;
    return handle;
}

/// Makes something that lives for as long as a `Ref` to it exists.
template<class T, class... Arguments>
Ref<T> MakeLinked(Arguments&&... arguments) {
    return OwnByHandles(new T(std::forward<Arguments>(arguments)...));
}

/// Tells whether something is still there without ever keeping it alive. Events know their listeners' owners so.
class Watcher {
public:
    Watcher() = default;
    explicit Watcher(const Linked* target);
    Watcher(const Watcher& other);
    Watcher& operator=(Watcher other) noexcept;
    ~Watcher();

    Linked* Get() const { return anchor ? anchor->target : nullptr; }
    /// There was a target, and it has been released.
    bool IsGone() const { return anchor && !anchor->target; }

private:
    Anchor* anchor = nullptr;
};
