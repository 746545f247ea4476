/*
 * Collects the errors logged during a run and joins them with times, frames and the races' notes
 * into one JSON object. Errors arrive on whichever thread logs them, so the handler and ToJson
 * take the same lock. Only what is logged after construction is noted.
 */
#include "app/Report.h"

#include "engine/base/Log.h"
#include "engine/scene/Scenes.h"
#include "engine/time/Time.h"

Report::Report() {
    Log::received.Add(this, [this](const LogEntry& entry) {
        const std::lock_guard lock(errorsLock);
        if (entry.IsError())
            errors.Append(entry.stack.empty() ? entry.message : fmt::format("{} (in {})", entry.message, entry.stack));
    });
}

Json Report::ToJson() const {
    const std::chrono::duration<double> realSeconds = std::chrono::steady_clock::now() - begin;
    const std::lock_guard lock(errorsLock);
    Json report = Json::Object({{"scene", Scenes::ActiveName()},
                                {"frames", Time::Frame()},
                                {"gameSeconds", Time::Now()},
                                {"realSeconds", realSeconds.count()},
                                {"errors", errors}});
    races.AddTo(report);
    return report;
}
