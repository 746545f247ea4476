#pragma once

#include "engine/base/Bytes.h"
#include "engine/base/Ref.h"
#include "engine/describe/Enums.h"
#include "engine/documents/Json.h"
#include "engine/documents/Packed.h"
#include "engine/time/DateTime.h"
#include "engine/time/Routine.h"

#include <algorithm>
#include <functional>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

class Component;
class SceneObject;
struct Vec3;

/// Helpers that the network code grew and the whole game shares: the clock, address look-up, signing and packing,
/// texts for durations, and a little statistics.
class NetUtils {
public:
    /// Seconds since 1970 in UTC, with their fraction.
    static double TimestampSeconds();

    /// The host's IPv4 address, or the host itself when it has none. The look-up runs on a worker; one that
    /// fails is logged and made again each second, for as long as the routine lives.
    static RoutineOf<std::string> GetIp(std::string host);
    /// `GetIp` for callers that are no routine. An error that ends the look-up is logged and gives nothing.
    static void DnsLookup(std::string host, std::function<void(std::optional<std::string>)> callback);

    static Bytes Concat(std::span<const Bytes> pieces);
    /// SHA-1 in lower-case hexadecimal.
    static std::string Hash(std::string_view text);
    static Bytes CompressGzip(std::span<const uint8_t> data);
    /// Throws when the data is broken or unpacks to an unreasonable size.
    static Bytes DecompressGzip(std::span<const uint8_t> packed);

    /// Three single-precision arguments of a remote call. Throws when they are anything else.
    static Vec3 GetVector3(std::span<const PackedValue> arguments, size_t offset = 0);
    static bool IsInteger(const PackedValue& value);
    static bool IsNumeric(const PackedValue& value);
    /// Converts among numbers, truth values and texts. Nil stays nothing; what can't be a `T` throws.
    template<class T>
    static std::optional<T> ConvertTo(const PackedValue& value) {
        if (value.As<std::monostate>())
            return std::nullopt;
        if (const T* same = value.As<T>())
            return *same;
        if constexpr (std::same_as<T, std::string>)
            return ToPlainValue(value).Text();
        else if constexpr (std::same_as<T, bool>)
            return ToNumber(value).AsDouble() != 0;
        else
            return ToNumber(value).As<T>();
    }

    /// "01:15.50". This and the next two give "-" for what is no duration, and count a negative one as 0.
    static std::string HumanTime(float seconds, bool showMilliseconds = true, bool showZeroHours = false,
                                 bool showZeroMinutes = true, bool addDaysToHours = true);
    /// "1h 2m 5s", with the unit words of the current language.
    static std::string HumanTimeVerbose(float seconds, bool showDays = true, bool showZeroHours = false,
                                        bool showZeroMinutes = true, bool showSeconds = true,
                                        bool onlyShowBiggest = false);
    /// "3d", "1d 2h", "5h" or "12m".
    static std::string HumanTimeAgo(float seconds);
    /// Reads the unit words again. A change of the language does it by itself.
    static void RefreshLocalization();

    /// How many levels `xp` completes, given what each of them takes.
    static int GetLevel(std::span<const int> amounts, int xp, int& missingXp, int& requiredXp);
    static double Median(std::vector<double> values);
    /// Percentile 0 is the best value, 1 the worst.
    static double Percentile(std::vector<double> values, float percentile, bool smallerIsBetter = false);

    static std::string GetRandomString(int length);

    static void SetEnabledFast(Ref<Component> component, bool enabled);
    static void SetActiveFast(Ref<SceneObject> object, bool active);

    /// In any letter case; `otherwise` for a text that names no value.
    template<class Enum>
    static Enum ParseEnum(std::string_view text, Enum otherwise) {
        return ::ParseEnum<Enum>(text).value_or(otherwise);
    }

    /// Copies the entries of `other` into `map`, over those that are there.
    template<class Map>
    static Map& AppendOrReplace(Map& map, const Map& other) {
        for (const auto& [key, value] : other)
            map[key] = value;
        return map;
    }

    /// Appends the value unless the list has one that is the same; tells whether it did.
    template<class T, class Comparer = std::equal_to<>>
    static bool AddUnique(std::vector<T>& list, const T& value, Comparer isSame = {}) {
        if (std::ranges::any_of(list, [&](const T& entry) { return isSame(entry, value); }))
            return false;
        list.push_back(value);
        return true;
    }

    template<class T>
    static void AddIfMissing(std::vector<T>& list, const T& item) {
        AddUnique(list, item);
    }

    template<class T>
    static void AddRangeIfMissing(std::vector<T>& list, const std::vector<T>& items) {
        for (const T& item : items)
            AddIfMissing(list, item);
    }

    /// A missing key starts at 0.
    template<class Map>
    static void IncrementKey(Map& counts, const typename Map::key_type& key, int add = 1) {
        counts[key] += add;
    }

    static bool EqualDateComparer(DateTime a, DateTime b) { return a.Date() == b.Date(); }
    static bool IsSameDate(DateTime date, DateTime other) { return EqualDateComparer(date, other); }
    static bool ContainsDate(std::span<const DateTime> dates, DateTime value);
    static bool AddUniqueDate(std::vector<DateTime>& dates, DateTime value);

private:
    static Json ToPlainValue(const PackedValue& value);
    static Json ToNumber(const PackedValue& value);
};
