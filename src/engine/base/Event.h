#pragma once

#include "engine/base/Function.h"
#include "engine/base/Ref.h"

#include <array>
#include <cstring>
#include <memory>
#include <tuple>
#include <type_traits>
#include <vector>

struct MethodInfo;

/// The token by which a listener that is no method is removed again.
struct Listener {
    std::uint64_t id = 0;
};

/// A listener that came with the content: a described method, with a fixed argument or else the event's own.
struct BoundListener {
    Ref<Linked> target;
    const MethodInfo* method = nullptr;
    std::shared_ptr<void> argument;
};

/// All of an `Event` that doesn't depend on its arguments.
class EventBase {
public:
    EventBase() = default;
    EventBase(const EventBase& other);
    EventBase& operator=(const EventBase& other);

    void Remove(Listener listener);
    bool HasListeners() const;
    /// Removes the added listeners; the bound ones stay.
    void Clear();

    std::vector<BoundListener> BoundListeners() const;
    void SetBoundListeners(std::vector<BoundListener> bound);

protected:
    using MethodBits = std::array<std::byte, sizeof(void (Linked::*)())>;
    using Call = Function<void(void* arguments)>;

    Listener Insert(const Linked* owner, MethodBits method, Call call);
    void Erase(const Linked* owner, MethodBits method);
    void InsertAll(const EventBase& other);
    void EraseAll(const EventBase& other);
    bool IsUntouched() const { return !touched.load(std::memory_order_acquire); }
    void CallAll(void* arguments, const void* firstArgument) const;

private:
    struct Listeners;

    std::shared_ptr<const Listeners> Snapshot() const;
    void Change(const Function<void(Listeners&)>& change);

    // Never changed in place, only swapped: whoever raises keeps the list as it was.
    std::shared_ptr<const Listeners> listeners;
    std::atomic<bool> touched = false;
};

/// Calls its listeners in the order in which they came, over a snapshot, and skips those whose owner is gone.
/// Adding and removing work from any thread. An exception of a listener ends the raising and reaches the raiser.
template<class... A>
class Event : public EventBase {
public:
    template<class Owner, class Method>
        requires std::is_member_function_pointer_v<Method>
    void Add(Owner* owner, Method method) {
        if (!owner)
            return;
        Insert(owner, BitsOf(method), [owner, method](void* arguments) {
            std::apply([&](auto&... each) { (owner->*method)(each...); }, *static_cast<Arguments*>(arguments));
        });
    }
    template<class Owner, class Method>
        requires std::is_member_function_pointer_v<Method>
    void Add(const Ref<Owner>& owner, Method method) {
        Add(owner.Get(), method);
    }
    /// For a listener that carries a value of its own. It ends with `owner`.
    Listener Add(const Ref<Linked>& owner, Function<void(A...)> listener) {
        return owner ? Insert(owner.Get(), {}, Wrap(std::move(listener))) : Listener{};
    }
    /// For a listener without an owner. It stays until it is removed.
    Listener Add(Function<void(A...)> listener) { return Insert(nullptr, {}, Wrap(std::move(listener))); }

    using EventBase::Remove;
    template<class Method>
    void Remove(const Linked* owner, Method method) {
        Erase(owner, BitsOf(method));
    }
    template<class Owner, class Method>
    void Remove(const Ref<Owner>& owner, Method method) {
        Erase(owner.Identity(), BitsOf(method));
    }

    /// Adds or removes the listeners that `other` has now.
    void AddAll(const Event& other) { InsertAll(other); }
    void RemoveAll(const Event& other) { EraseAll(other); }

    void Raise(A... each) const {
        if (IsUntouched())
            return;
        Arguments arguments(each...);
        if constexpr (sizeof...(A) > 0)
            CallAll(&arguments, std::addressof(std::get<0>(arguments)));
        else
            CallAll(&arguments, nullptr);
    }

private:
    using Arguments = std::tuple<A&...>;

    static Call Wrap(Function<void(A...)> listener) {
        return [call = std::move(listener)](void* arguments) { std::apply(call, *static_cast<Arguments*>(arguments)); };
    }

    template<class Method>
    static MethodBits BitsOf(Method method) {
        static_assert(sizeof(Method) == sizeof(MethodBits));
        MethodBits bits;
        std::memcpy(bits.data(), &method, sizeof method);
        return bits;
    }
};
