#pragma once

#include "core/SingletonBehaviour.h"

#include <deque>

/// Runs methods every so many frames, and spreads those with the same interval over different frames.
class FrameDistributor : public SingletonBehaviour<FrameDistributor> {
public:
    /// Goes on counting from scene to scene. Others spread their own work by it.
    static int GetFrameNumber() { return updateFrameCount; }

    bool DontDestroy() const override { return false; }
    void OnFixedStep() override;
    void OnFrame() override;
    void OnLateFrame() override;

    // A fixed method runs in every fixed step of its frames. An owner that is gone is skipped.
    // clang-format off
    void AddFixedMethod(auto* owner, auto method, int interval) { Append(fixedMethods, interval).Add(owner, method); }
    void AddUpdateMethod(auto* owner, auto method, int interval) { Append(updateMethods, interval).Add(owner, method); }
    void AddLateUpdateMethod(auto* owner, auto method, int interval) { Append(lateUpdateMethods, interval).Add(owner, method); }
    void RemoveFixedMethod(const Linked* owner, auto method) { Remove(fixedMethods, owner, method); }
    void RemoveUpdateMethod(const Linked* owner, auto method) { Remove(updateMethods, owner, method); }
    void RemoveLateUpdateMethod(const Linked* owner, auto method) { Remove(lateUpdateMethods, owner, method); }
    // clang-format on
    void Clear();

private:
    struct DistributedMethod {
        int updateDistribution;
        int updateInterval;
        Event<> methodCall{};

        bool IsDue(int frame) const;
    };
    using Methods = std::deque<DistributedMethod>;

    static Event<>& Append(Methods& methods, int interval);
    static void Remove(Methods& methods, const Linked* owner, auto method) {
        for (DistributedMethod& each : methods)
            each.methodCall.Remove(owner, method);
    }
    static void RunDue(const Methods& methods, int frame);

    static inline int updateDistCounter = 0;
    static inline int updateFrameCount = 0;

    Methods fixedMethods, updateMethods, lateUpdateMethods;
};
