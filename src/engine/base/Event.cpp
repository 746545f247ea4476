/*
 * Keeps an event's listeners in a list that is replaced as a whole at each change. Change copies
 * the current list under the lock, edits the copy and swaps it in, while readers take a Snapshot
 * and work on it without the lock. The flag touched tells Raise cheaply that there is nothing to
 * call, and while it is set the list isn't null.
 */
#include "engine/base/Event.h"

#include "engine/describe/TypeInfo.h"

#include <algorithm>
#include <mutex>

struct EventBase::Listeners {
    struct Added {
        Watcher owner;
        MethodBits method;
        std::uint64_t id;
        // Shared, so that copying the list for a change doesn't copy what the listeners have
        // captured.
        std::shared_ptr<const Call> call;

        bool Is(const Linked* otherOwner, MethodBits otherMethod) const {
            // Listeners that are no methods have empty bits and never match here; otherwise one
            // could be removed in place of another with the same owner.
            return method != MethodBits{} && owner.Get() == otherOwner && method == otherMethod;
        }
    };

    std::vector<BoundListener> bound;
    std::vector<Added> added;

    // Removes at most one entry, the latest that fits: of A, B, A the first two stay. The step by
    // std::next is needed because base() points one past the element found.
    template<class Test>
    void EraseLast(Test test) {
        const auto found = std::find_if(added.rbegin(), added.rend(), test);
        if (found != added.rend())
            added.erase(std::next(found).base());
    }
};

namespace {

// One lock serves all events: it is held only while a list is swapped or looked at, never while listeners run.
std::mutex swapLock;
// Counted up before use, so the first id is 1 and an empty Listener, with 0, matches nothing.
std::atomic<std::uint64_t> lastListenerId = 0;

} // namespace

// Both events can share one list, since a change to either puts a new one in its place.
EventBase::EventBase(const EventBase& other) : listeners(other.Snapshot()), touched(listeners != nullptr) {}

EventBase& EventBase::operator=(const EventBase& other) {
    // Taken before Change, which holds the same lock; taking it twice on one thread would hang.
    const std::shared_ptr<const Listeners> theirs = other.Snapshot();
    Change([&](Listeners& own) { own = theirs ? *theirs : Listeners{}; });
    return *this;
}

std::shared_ptr<const EventBase::Listeners> EventBase::Snapshot() const {
    const std::lock_guard lock(swapLock);
    return listeners;
}

void EventBase::Change(const Function<void(Listeners&)>& change) {
    // The old list goes after the lock: what its listeners have captured may use events when it is destroyed.
    std::shared_ptr<const Listeners> old;
    const std::lock_guard lock(swapLock);
    auto changed = listeners ? std::make_shared<Listeners>(*listeners) : std::make_shared<Listeners>();
    // Runs under the lock, so the change itself mustn't use an event.
    change(*changed);
    // Each change also clears out listeners whose owners have gone, so they don't pile up.
    std::erase_if(changed->added, [](const Listeners::Added& each) { return each.owner.IsGone(); });
    touched.store(!changed->added.empty() || !changed->bound.empty(), std::memory_order_release);
    old = std::exchange(listeners, std::move(changed));
}

Listener EventBase::Insert(const Linked* owner, MethodBits method, Call call) {
    const Listeners::Added added{Watcher(owner), method, ++lastListenerId, std::make_shared<Call>(std::move(call))};
    Change([&](Listeners& list) { list.added.push_back(added); });
    return {added.id};
}

void EventBase::Erase(const Linked* owner, MethodBits method) {
    Change([&](Listeners& list) { list.EraseLast([&](const auto& each) { return each.Is(owner, method); }); });
}

void EventBase::Remove(Listener listener) {
    Change([&](Listeners& list) { list.EraseLast([&](const auto& each) { return each.id == listener.id; }); });
}

void EventBase::InsertAll(const EventBase& other) {
    // The copies keep their ids, by which EraseAll finds them again.
    if (const std::shared_ptr<const Listeners> theirs = other.Snapshot())
        Change(
            [&](Listeners& list) { list.added.insert(list.added.end(), theirs->added.begin(), theirs->added.end()); });
}

void EventBase::EraseAll(const EventBase& other) {
    const std::shared_ptr<const Listeners> theirs = other.Snapshot();
    if (!theirs)
        return;
    Change([&](Listeners& list) {
        for (const Listeners::Added& gone : theirs->added)
            list.EraseLast(
                [&](const auto& each) { return each.id == gone.id || each.Is(gone.owner.Get(), gone.method); });
    });
}

void EventBase::Clear() {
    Change([](Listeners& list) { list.added.clear(); });
}

bool EventBase::HasListeners() const {
    if (IsUntouched())
        return false;
    const std::shared_ptr<const Listeners> list = Snapshot();
    return std::ranges::any_of(list->bound, [](const auto& each) { return static_cast<bool>(each.target); }) ||
           std::ranges::any_of(list->added, [](const auto& each) { return !each.owner.IsGone(); });
}

std::vector<BoundListener> EventBase::BoundListeners() const {
    const std::shared_ptr<const Listeners> list = Snapshot();
    return list ? list->bound : std::vector<BoundListener>{};
}

void EventBase::SetBoundListeners(std::vector<BoundListener> bound) {
    // An event that never had a listener gets no list just to hold nothing.
    if (!bound.empty() || !IsUntouched())
        Change([&](Listeners& list) { list.bound.swap(bound); });
}

void EventBase::CallAll(void* arguments, const void* firstArgument) const {
    // Keeps the list alive while it runs: a listener may remove itself, one added now waits for
    // the next raising, and one removed now is still called if its owner lives.
    const std::shared_ptr<const Listeners> list = Snapshot();
    for (const BoundListener& bound : list->bound)
        if (bound.target)
            bound.method->call(*bound.target, bound.argument ? bound.argument.get() : firstArgument);
    for (const Listeners::Added& added : list->added)
        if (!added.owner.IsGone())
            (*added.call)(arguments);
}
