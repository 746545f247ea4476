#include "engine/time/Routines.h"

#include "engine/base/Log.h"
#include "engine/scene/Component.h"
#include "engine/time/Time.h"

#include <vector>

namespace {

// Sums of frame times fall short of a wait's end by rounding, and lengths often come as floats.
constexpr double waitTolerance = 1e-6;

int endOfFramePasses = 0;

} // namespace

/// One started routine with those that it awaits.
class RoutineRun {
public:
    /// The innermost routine, which goes on next.
    std::coroutine_handle<> top;

    RoutineRun(Routine routine, Component* owner) : top(routine.frame), root(std::move(routine)), owner(owner) {
        root->frame.promise().run = this;
    }

    bool HasEnded() const { return ended; }
    bool BelongsTo(const Component& component) const { return owner == &component; }

    void Sleep(Wait& on) {
        wait = &on;
        asleepSince = on.IsForEndOfFrame() ? endOfFramePasses : Time::Frame();
    }

    void ResumeIfDue(bool atEndOfFrame) {
        if (wait && wait->IsForEndOfFrame() == atEndOfFrame &&
            asleepSince < (atEndOfFrame ? endOfFramePasses : Time::Frame()))
            Resume();
    }

    void Resume() {
        busy = true;
        try {
            if (!wait || wait->IsOver())
                RunToNextWait();
        } catch (...) {
            ended = true;
            if (owner)
                owner->LogCaught("a routine");
            else
                Log::CaughtException("a routine of the program");
        }
        busy = false;
        if (ended)
            End();
    }

    /// A routine that ends itself, or its owner, still runs on to its next wait.
    void End() {
        ended = true;
        if (busy)
            return;
        wait = nullptr;
        owner = nullptr;
        // Moved out first: the destructors of its locals may stop routines, this one too.
        const std::optional<Routine> frames = std::move(root);
        root.reset();
    }

private:
    void RunToNextWait() {
        wait = nullptr;
        // A loop in place of one resumption inside the other, so that the stack stays flat.
        while (!wait && !ended && !root->frame.done())
            top.resume();
        if (root->frame.done()) {
            ended = true;
            root->await_resume();
        }
    }

    std::optional<Routine> root;
    Component* owner;
    Wait* wait = nullptr;
    int asleepSince = 0;
    bool busy = false, ended = false;
};

namespace {

std::vector<std::shared_ptr<RoutineRun>> runs;

/// By index: routines start others while they are walked.
template<class F>
void ForEachRun(F visit) {
    for (std::size_t i = 0; i < runs.size(); ++i)
        visit(*runs[i]);
}

void ForgetEnded() {
    std::erase_if(runs, [](const std::shared_ptr<RoutineRun>& run) { return run->HasEnded(); });
}

} // namespace

RoutineHandle Routines::Start(Routine routine, Component* owner) {
    const auto run = runs.emplace_back(std::make_shared<RoutineRun>(std::move(routine), owner));
    run->Resume();
    return RoutineHandle(run);
}

void Routines::StopAllOf(const Component& owner) {
    ForEachRun([&](RoutineRun& run) {
        if (run.BelongsTo(owner))
            run.End();
    });
}

void Routines::StopAll() {
    ForEachRun([](RoutineRun& run) { run.End(); });
    ForgetEnded();
}

void Routines::ResumeDue() {
    ForEachRun([](RoutineRun& run) { run.ResumeIfDue(false); });
}

void Routines::ResumeAtEndOfFrame() {
    ++endOfFramePasses;
    ForEachRun([](RoutineRun& run) { run.ResumeIfDue(true); });
    ForgetEnded();
}

void RoutinePromise::Enter(std::coroutine_handle<> self, std::coroutine_handle<> from, RoutineRun& within) {
    caller = from;
    run = &within;
    run->top = self;
}

void RoutinePromise::ReturnToCaller() noexcept {
    if (caller)
        run->top = caller;
}

bool RoutineHandle::Running() const {
    const std::shared_ptr<RoutineRun> held = run.lock();
    return held && !held->HasEnded();
}

void RoutineHandle::Stop() const {
    if (const std::shared_ptr<RoutineRun> held = run.lock())
        held->End();
}

void Wait::PutToSleep(RoutineRun& run) {
    run.Sleep(*this);
}

Seconds::Seconds(double seconds) : end(Time::Now() + seconds - waitTolerance) {}

bool Seconds::IsOver() {
    return Time::Now() >= end;
}

RealSeconds::RealSeconds(double seconds) : end(Time::RealNow() + seconds - waitTolerance) {}

bool RealSeconds::IsOver() {
    return Time::RealNow() >= end;
}
