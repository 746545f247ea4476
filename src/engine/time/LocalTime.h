#pragma once

#include "engine/time/DateTime.h"

/// What a clock on the wall shows at that moment, by the system's time zone.
DateTime LocalTimeOf(DateTime moment);
