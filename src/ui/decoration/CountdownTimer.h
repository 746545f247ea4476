#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "engine/time/DateTime.h"

#include <optional>

/// Keeps the text beside it at the time that is left until a moment, as on a clock: "01:15:00".
class CountdownTimer : public Component {
public:
    static void Describe(Description<CountdownTimer>& d);

    /// In UTC. The text follows at once.
    void SetTargetTime(DateTime time);

    void OnFrame() override;

    /// Once for each target.
    Event<> OnTimeUp;
    /// Shows hundredths, too, and follows in every frame instead of once a second.
    bool Milliseconds = false;

private:
    void ShowTimeLeft();

    std::optional<DateTime> target;
    bool hasToldTimeUp = false;
    float secondsToRefresh = 0;
};
