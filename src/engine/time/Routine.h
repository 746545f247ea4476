#pragma once

#include "engine/base/Function.h"

#include <coroutine>
#include <exception>
#include <memory>
#include <optional>
#include <type_traits>
#include <utility>

class RoutineRun;

/// What every routine's promise knows: the run that it belongs to and who awaits it.
struct RoutinePromise {
    /// At its end a routine hands over to the one that awaits it.
    struct HandBack : std::suspend_always {
        RoutinePromise& promise;
        void await_suspend(std::coroutine_handle<>) const noexcept { promise.ReturnToCaller(); }
    };

    RoutineRun* run = nullptr;
    std::coroutine_handle<> caller;
    std::exception_ptr error;

    std::suspend_always initial_suspend() const noexcept { return {}; }
    HandBack final_suspend() noexcept { return {{}, *this}; }
    void unhandled_exception() { error = std::current_exception(); }

    void Enter(std::coroutine_handle<> self, std::coroutine_handle<> from, RoutineRun& within);
    void ReturnToCaller() noexcept;
};

template<class T>
struct RoutineResult {
    std::optional<T> value;
    template<class U = T>
    void return_value(U&& result) {
        value.emplace(std::forward<U>(result));
    }
};

template<>
struct RoutineResult<void> {
    void return_void() const noexcept {}
};

/// Work that goes on over many frames, written as one function. It does nothing until it is started or awaited.
/// Take strings by value: a reference would be gone after the first wait.
template<class T>
class [[nodiscard]] RoutineOf {
public:
    struct promise_type : RoutinePromise, RoutineResult<T> {
        RoutineOf get_return_object() { return RoutineOf(std::coroutine_handle<promise_type>::from_promise(*this)); }
    };

    RoutineOf(RoutineOf&& other) noexcept : frame(std::exchange(other.frame, nullptr)) {}
    ~RoutineOf() {
        if (frame)
            frame.destroy();
    }

    bool await_ready() const noexcept { return frame.done(); }
    template<class Promise>
    void await_suspend(std::coroutine_handle<Promise> caller) {
        frame.promise().Enter(frame, caller, *caller.promise().run);
    }
    T await_resume() {
        if (frame.promise().error)
            std::rethrow_exception(frame.promise().error);
        if constexpr (!std::is_void_v<T>)
            return std::move(*frame.promise().value);
    }

private:
    friend class RoutineRun;

    explicit RoutineOf(std::coroutine_handle<promise_type> frame) : frame(frame) {}

    std::coroutine_handle<promise_type> frame;
};

using Routine = RoutineOf<void>;

/// A lambda that gives a routine.
template<class F>
concept RoutineMaker = std::is_invocable_r_v<Routine, F&>;

/// Keeps a lambda and its captures for as long as its routine runs.
template<RoutineMaker F>
Routine KeepWhileRunning(F maker) {
    co_await maker();
}

/// Tells about a started routine. It may outlive the routine and its owner.
class RoutineHandle {
public:
    RoutineHandle() = default;
    explicit RoutineHandle(std::weak_ptr<RoutineRun> run) : run(std::move(run)) {}

    bool Running() const;
    void Stop() const;

private:
    std::weak_ptr<RoutineRun> run;
};

/// What a routine sleeps on. It is asked once in each later frame, between the frame and the late callbacks.
class Wait {
public:
    virtual bool IsOver() { return true; }
    virtual bool IsForEndOfFrame() const { return false; }

    bool await_ready() const noexcept { return false; }
    template<class Promise>
    void await_suspend(std::coroutine_handle<Promise> routine) {
        PutToSleep(*routine.promise().run);
    }
    void await_resume() const noexcept {}

protected:
    ~Wait() = default;

private:
    void PutToSleep(RoutineRun& run);
};

class NextFrame final : public Wait {};

/// Resumes when rectangles have their laid-out size and the picture is drawn.
class EndOfFrame final : public Wait {
public:
    bool IsForEndOfFrame() const override { return true; }
};

/// In game time.
class Seconds final : public Wait {
public:
    explicit Seconds(double seconds);
    bool IsOver() override;

private:
    double end;
};

class RealSeconds final : public Wait {
public:
    explicit RealSeconds(double seconds);
    bool IsOver() override;

private:
    double end;
};

class Until final : public Wait {
public:
    explicit Until(Function<bool()> condition) : condition(std::move(condition)) {}
    bool IsOver() override { return condition(); }

private:
    Function<bool()> condition;
};
