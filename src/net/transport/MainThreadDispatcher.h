#pragma once

#include "core/SingletonBehaviour.h"

#include <functional>
#include <string>

/// Runs, once a frame, the actions that any thread has queued. Workers hand their completions and log lines back
/// through it. An action that throws ends the pass; the rest wait for the next frame.
class MainThreadDispatcher : public SingletonBehaviour<MainThreadDispatcher> {
public:
    void AddAction(std::function<void()> action) { RunOnMainThread(std::move(action)); }
    /// What is queued from within a pass runs in that pass.
    static void RunOnMainThread(std::function<void()> action);

    static void Log(std::string text);
    static void LogError(std::string text);
    static void LogException(std::string text);

    void OnFrame() override;
    void OnQuit() override;
};
