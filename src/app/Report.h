#pragma once

#include "app/RaceReport.h"
#include "engine/base/Ref.h"
#include "engine/documents/Json.h"

#include <chrono>
#include <mutex>

/// Notes what happens in a run of the program, for `--report`.
class Report : public Linked {
public:
    Report();

    Json ToJson() const;

private:
    std::chrono::steady_clock::time_point begin = std::chrono::steady_clock::now();
    RaceReport races;
    // Workers log, too.
    mutable std::mutex errorsLock;
    Json errors = Json::List();
};
