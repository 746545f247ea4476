#include "net/transport/NetUtils.h"

#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/documents/Codes.h"
#include "engine/documents/Texts.h"
#include "engine/program/Program.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "engine/transport/Net.h"

#include <algorithm>
#include <cmath>
#include <future>
#include <map>
#include <thread>

namespace {

std::map<std::string, std::string> dnsCache;

RoutineOf<Net::Found> LookUpOnWorker(std::string host) {
    std::packaged_task<Net::Found()> task([host] { return Net::LookUp(host); });
    std::future<Net::Found> found = task.get_future();
    // The resolver can't be interrupted, and the program's end shall not wait for it.
    std::thread(std::move(task)).detach();
    while (found.wait_for(std::chrono::seconds(0)) != std::future_status::ready)
        co_await NextFrame();
    co_return found.get();
}

Routine ReportLookUp(std::string host, std::function<void(std::optional<std::string>)> callback) {
    std::optional<std::string> address;
    try {
        address = co_await NetUtils::GetIp(host);
    } catch (const std::exception& error) {
        Log::Error(fmt::format("dns lookup error: {}", error.what()));
    }
    callback(address);
}

/// A duration in the units that a clock shows, rounded to milliseconds.
struct Duration {
    int64_t days, hours, minutes, seconds, milliseconds;

    static std::optional<Duration> Of(float length) {
        constexpr double longest = TimeSpan{INT64_MAX}.TotalSeconds();
        if (!(std::abs(length) < longest))
            return std::nullopt;
        const int64_t all = std::llround(std::max(length, 0.0f) * 1000.0);
        return Duration{all / 86'400'000, all / 3'600'000 % 24, all / 60'000 % 60, all / 1000 % 60, all % 1000};
    }

    int64_t TotalHours() const { return days * 24 + hours; }
};

struct UnitWords {
    std::string days = Texts::Of("UI_TIME_DAYS");
    std::string hours = Texts::Of("UI_TIME_HOURS");
    std::string minutes = Texts::Of("UI_TIME_MINUTES");
    std::string seconds = Texts::Of("UI_TIME_SECONDS");

    static UnitWords& Current() {
        static UnitWords words;
        [[maybe_unused]] static const Listener following = Texts::changed.Add(NetUtils::RefreshLocalization);
        return words;
    }
};

} // namespace

double NetUtils::TimestampSeconds() {
    return (Time::UtcNow() - DateTime{DateTime::unixEpochTicks}).TotalSeconds();
}

RoutineOf<std::string> NetUtils::GetIp(std::string host) {
    if (Net::IsNumeric(host))
        co_return host;
    while (!dnsCache.contains(host)) {
        const Net::Found found = co_await LookUpOnWorker(host);
        if (found.outcome == Net::Found::Outcome::NoAddress)
            co_return host;
        if (found.outcome == Net::Found::Outcome::Address) {
            Log::Info("add to cache: " + host + " -> " + found.address);
            dnsCache[host] = found.address;
        } else {
            Log::Error("dns lookup failed: " + found.error);
            co_await RealSeconds(1);
        }
    }
    co_return dnsCache[host];
}

void NetUtils::DnsLookup(std::string host, std::function<void(std::optional<std::string>)> callback) {
    Program::Start(ReportLookUp(std::move(host), std::move(callback)));
}

Bytes NetUtils::Concat(std::span<const Bytes> pieces) {
    Bytes all;
    for (const Bytes& piece : pieces)
        all.insert(all.end(), piece.begin(), piece.end());
    return all;
}

std::string NetUtils::Hash(std::string_view text) {
    return Codes::Sha1(text);
}

Bytes NetUtils::CompressGzip(std::span<const uint8_t> data) {
    return Codes::Gzip(data);
}

Bytes NetUtils::DecompressGzip(std::span<const uint8_t> packed) {
    std::expected<Bytes, std::string> data = Codes::Gunzip(packed);
    if (!data)
        throw std::runtime_error(data.error());
    return std::move(*data);
}

Vec3 NetUtils::GetVector3(std::span<const PackedValue> arguments, size_t offset) {
    const auto coordinate = [&](size_t index) {
        const float* value = index < arguments.size() ? arguments[index].As<float>() : nullptr;
        if (!value)
            throw std::invalid_argument(fmt::format("Argument {} of the call is no coordinate", index));
        return *value;
    };
    return {coordinate(offset), coordinate(offset + 1), coordinate(offset + 2)};
}

bool NetUtils::IsInteger(const PackedValue& value) {
    return !value.As<bool>() && std::visit([]<class T>(const T&) { return std::is_integral_v<T>; }, value);
}

bool NetUtils::IsNumeric(const PackedValue& value) {
    return IsInteger(value) || value.As<float>() || value.As<double>();
}

/// A number or a truth value; a text is taken for the one that it spells.
Json NetUtils::ToPlainValue(const PackedValue& value) {
    const auto convert = []<class T>(const T& content) -> Json {
        if constexpr (std::same_as<T, uint64_t>)
            return std::in_range<int64_t>(content) ? Json(content) : Json(double(content));
        else if constexpr (std::is_arithmetic_v<T>)
            return content;
        else if constexpr (std::same_as<T, std::string>)
            return Json::ParseOrThrow(content);
        else
            throw JsonError("only numbers, truth values and texts can be converted");
    };
    return std::visit(convert, value);
}

Json NetUtils::ToNumber(const PackedValue& value) {
    const Json plain = ToPlainValue(value);
    return plain.IsBool() ? Json(plain.AsBool() ? 1 : 0) : plain;
}

std::string NetUtils::HumanTime(float seconds, bool showMilliseconds, bool showZeroHours, bool showZeroMinutes,
                                bool addDaysToHours) {
    const std::optional<Duration> time = Duration::Of(seconds);
    if (!time)
        return "-";
    std::string text;
    if (const int64_t hours = addDaysToHours ? time->TotalHours() : time->hours; hours > 0 || showZeroHours)
        text += fmt::format("{:02}:", hours);
    if (time->minutes > 0 || showZeroMinutes)
        text += fmt::format("{:02}:", time->minutes);
    text += fmt::format("{:02}", time->seconds);
    if (showMilliseconds)
        text += fmt::format(".{:02}", time->milliseconds / 10);
    return text;
}

std::string NetUtils::HumanTimeVerbose(float seconds, bool showDays, bool showZeroHours, bool showZeroMinutes,
                                       bool showSeconds, bool onlyShowBiggest) {
    const std::optional<Duration> time = Duration::Of(seconds);
    if (!time)
        return "-";
    std::string text;
    const auto append = [&](bool isWanted, int64_t amount, std::string_view unitWord, std::string_view gap) {
        if (isWanted && (text.empty() || !onlyShowBiggest))
            text += fmt::format("{}{}{}", amount, unitWord, gap);
    };
    const UnitWords& words = UnitWords::Current();
    const int64_t hours = showDays ? time->hours : time->TotalHours();
    append(showDays && time->days > 0, time->days, words.days, " ");
    append(hours > 0 || showZeroHours, hours, words.hours, " ");
    append(time->minutes > 0 || showZeroMinutes, time->minutes, words.minutes, " ");
    append(showSeconds, time->seconds, words.seconds, "");
    return text;
}

std::string NetUtils::HumanTimeAgo(float seconds) {
    const std::optional<Duration> time = Duration::Of(std::max(seconds, 0.0f));
    const UnitWords& units = UnitWords::Current();
    if (!time)
        return "-";
    if (time->days > 1)
        return fmt::format("{}{}", time->days, units.days);
    if (time->days == 1)
        return fmt::format("{}{} {}{}", time->days, units.days, time->hours, units.hours);
    return time->hours > 0 ? fmt::format("{}{}", time->hours, units.hours)
                           : fmt::format("{}{}", time->minutes, units.minutes);
}

void NetUtils::RefreshLocalization() {
    UnitWords::Current() = {};
}

int NetUtils::GetLevel(std::span<const int> amounts, int xp, int& missingXp, int& requiredXp) {
    missingXp = 0;
    requiredXp = 0;
    int level = 0;
    int64_t sum = 0;
    for (const int amount : amounts) {
        requiredXp = amount;
        sum += amount;
        if (xp < sum) {
            missingXp = int(sum - xp);
            break;
        }
        ++level;
    }
    return level;
}

double NetUtils::Median(std::vector<double> values) {
    if (values.empty())
        return 0;
    std::ranges::sort(values);
    return (values[values.size() / 2] + values[(values.size() - 1) / 2]) * 0.5;
}

double NetUtils::Percentile(std::vector<double> values, float percentile, bool smallerIsBetter) {
    if (values.empty())
        return 0;
    std::ranges::sort(values);
    if (!smallerIsBetter)
        std::ranges::reverse(values);
    const float position = std::clamp(percentile, 0.0f, 1.0f) * float(values.size() - 1) + 1;
    if (!(position < float(values.size())))
        return values.back();
    const auto whole = size_t(position);
    return values[whole - 1] + (position - float(whole)) * (values[whole] - values[whole - 1]);
}

std::string NetUtils::GetRandomString(int length) {
    constexpr std::string_view alphabet = "qwertyuiopasdfghjklzxcvbnmQWERTYUIOPALSKDJFHGZMXNCBV,.-1234567890";
    static Random random(uint64_t(Time::UtcNow().ticks));
    std::string text;
    while (std::ssize(text) < length)
        text += alphabet[random.Int(0, int(alphabet.size()))];
    return text;
}

void NetUtils::SetEnabledFast(Ref<Component> component, bool enabled) {
    if (component->Enabled() != enabled)
        component->SetEnabled(enabled);
}

void NetUtils::SetActiveFast(Ref<SceneObject> object, bool active) {
    if (object->ActiveSelf() != active)
        object->SetActive(active);
}

bool NetUtils::ContainsDate(std::span<const DateTime> dates, DateTime value) {
    return std::ranges::any_of(dates, [&](DateTime date) { return IsSameDate(date, value); });
}

bool NetUtils::AddUniqueDate(std::vector<DateTime>& dates, DateTime value) {
    return AddUnique(dates, value, EqualDateComparer);
}
