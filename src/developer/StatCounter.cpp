/*
 * Keeps values with their time of arrival and drops those older than the window before it adds or
 * evaluates, so the results cover just the last keepValuesSeconds.
 */
#include "developer/StatCounter.h"

#include "engine/time/Time.h"

#include <algorithm>
#include <numeric>

void StatCounter::AddValue(double value) {
    RemoveOld();
    values.push_back({value, Time::UtcNow()});
    ++TotalCount;
}

void StatCounter::RemoveOld() {
    const DateTime oldest = Time::UtcNow().AddSeconds(-keepValuesSeconds);
    // Values are appended as they come, so the oldest are in front and the search can stop at the
    // first recent one.
    while (!values.empty() && values.front().timestamp < oldest)
        values.pop_front();
}

double StatCounter::Min() {
    RemoveOld();
    // At least one value must remain after the removal, because std::ranges::min has no result for
    // an empty range.
    return std::ranges::min(values, {}, &StatValue::val).val;
}

double StatCounter::Max() {
    RemoveOld();
    return std::ranges::max(values, {}, &StatValue::val).val;
}

double StatCounter::Sum() {
    RemoveOld();
    return std::accumulate(values.begin(), values.end(), 0.0,
                           [](double sum, const StatValue& each) { return sum + each.val; });
}

double StatCounter::Average() {
    const int count = Count();
    // An empty window gives 0 instead of a division by zero.
    return count == 0 ? 0 : Sum() / count;
}

int StatCounter::Count() {
    RemoveOld();
    return static_cast<int>(values.size());
}
