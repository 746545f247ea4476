#pragma once

#include <algorithm>
#include <vector>

/// The components of one kind that are running, in the order in which they were enabled. They enter in `OnEnable`
/// and leave in `OnDisable`.
template<class T>
class Roster {
public:
    static void Enter(T* component) { members.push_back(component); }
    static void Leave(T* component) { std::erase(members, component); }

    /// Only for walks that enable and disable nothing.
    static const std::vector<T*>& All() { return members; }
    static T* Newest() { return members.empty() ? nullptr : members.back(); }

    /// For walks that call the game. Who enters meanwhile waits for the next walk, and who leaves is skipped.
    template<class F>
    static void Walk(F&& visit) {
        static std::vector<T*> snapshot;
        snapshot = members;
        for (T* member : snapshot)
            if (!member->IsReleased() && member->IsActiveAndEnabled())
                visit(*member);
    }

private:
    static inline std::vector<T*> members;
};
