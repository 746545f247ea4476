#include "race/ghosts/GhostData.h"

#include "engine/base/Log.h"
#include "engine/documents/Codes.h"
#include "social/leaderboards/HighscoreItem.h"

#include <algorithm>
#include <bit>
#include <cmath>

namespace {

using Packed = SerializableGhostDataSample;

/// More than an hour at the usual rate.
constexpr std::size_t mostSamples = 100'000;
/// No track reaches this far, in metres, and no drive lasts this long, in seconds.
constexpr float largestNumber = 100'000;
constexpr float shortestSampleTime = 0.001f, longestSampleTime = 10;

std::int16_t StoredAngle(float degrees) {
    return GhostDataProcessor::FloatToShort((degrees - 180) / 180);
}

float AngleOf(std::int16_t stored) {
    return GhostDataProcessor::ShortToFloat(stored) * 180 + 180;
}

Json ListOf(std::span<const float> numbers) {
    return Json::List({numbers.begin(), numbers.end()});
}

Json ListOf(Vec3 vector) {
    return Json::List({vector.x, vector.y, vector.z});
}

void AppendNumbers(const Json& list, std::vector<float>& numbers) {
    for (const Json& item : list.Items()) {
        if (!(std::abs(item.AsDouble()) <= largestNumber))
            item.ThrowExpected("a number that a race can have");
        numbers.push_back(item.As<float>());
    }
}

Matrix ReadDriveZone(const Json& zone) {
    std::vector<float> numbers;
    AppendNumbers(zone["Pos"], numbers);
    AppendNumbers(zone["Scale"], numbers);
    if (numbers.size() < 6)
        zone.ThrowExpected("six numbers for a drive zone");
    return Matrix::From({numbers[0], numbers[1], numbers[2]}, Quat{}, {numbers[3], numbers[4], numbers[5]});
}

std::vector<Packed> ReadSamples(const Json& text) {
    const std::optional<Bytes> zipped = Codes::FromBase64(text.AsText());
    const auto block = Codes::Gunzip(zipped.value_or(Bytes{}), mostSamples * Packed::storedSize);
    if (!block || block->size() < Packed::storedSize)
        text.ThrowExpected("a ghost's samples");
    std::vector<Packed> samples;
    for (std::span rest(*block); rest.size() >= Packed::storedSize; rest = rest.subspan(Packed::storedSize))
        samples.push_back(Packed::Read(rest.first<Packed::storedSize>()));
    return samples;
}

Json RecordOrNull(const Json& record) {
    return record.IsObject() ? record : Json();
}

} // namespace

Packed SerializableGhostDataSample::Read(std::span<const std::uint8_t, storedSize> bytes) {
    const auto word = [&](std::size_t at) { return static_cast<std::int16_t>(bytes[at] | bytes[at + 1] << 8); };
    Packed sample;
    std::tie(sample.posX, sample.posY, sample.posZ) = std::tuple(word(0), word(2), word(4));
    std::tie(sample.rotX, sample.rotY, sample.rotZ) = std::tuple(word(6), word(8), word(10));
    sample.data = static_cast<std::uint16_t>(word(12));
    return sample;
}

void SerializableGhostDataSample::AppendTo(Bytes& block) const {
    for (const std::int16_t word : {posX, posY, posZ, rotX, rotY, rotZ, static_cast<std::int16_t>(data)}) {
        block.push_back(static_cast<std::uint8_t>(word));
        block.push_back(static_cast<std::uint8_t>(word >> 8));
    }
}

int SerializableGhostDataSample::Number(Masks mask) const {
    const std::uint16_t bits = std::to_underlying(mask);
    return (data & bits) >> std::countr_zero(bits);
}

void SerializableGhostDataSample::SetNumber(Masks mask, int number) {
    const std::uint16_t bits = std::to_underlying(mask);
    const int shift = std::countr_zero(bits);
    if (number >= 0 && number <= bits >> shift)
        data |= static_cast<std::uint16_t>(number << shift);
}

std::int16_t GhostDataProcessor::FloatToShort(float share) {
    if (std::isnan(share))
        return 0;
    return static_cast<std::int16_t>(std::clamp(share, -1.f, 1.f) * (share < 0 ? 32768.f : 32767.f));
}

float GhostDataProcessor::ShortToFloat(std::int16_t stored) {
    return static_cast<float>(stored) / (stored < 0 ? 32768.f : 32767.f);
}

std::vector<Packed> GhostDataProcessor::PackData(const GhostData& ghost) {
    std::vector<Packed> packed;
    for (const GhostDataSample& sample : ghost.data) {
        const Vec3 place = sample.position - ghost.drivezonePos, angles = sample.rotation.Euler();
        Packed& stored = packed.emplace_back();
        stored.posX = FloatToShort(place.x / ghost.drivezoneScale.x);
        stored.posY = FloatToShort(place.y / ghost.drivezoneScale.y);
        stored.posZ = FloatToShort(place.z / ghost.drivezoneScale.z);
        stored.rotX = StoredAngle(angles.x);
        stored.rotY = StoredAngle(angles.y);
        stored.rotZ = StoredAngle(angles.z);
        stored.SetMask(Packed::Masks::ItemBoost, sample.isItemBoostOn);
        stored.SetMask(Packed::Masks::PadBoost, sample.isPadBoostOn);
        stored.SetMask(Packed::Masks::DriftBoost, sample.isDriftBoostOn);
        stored.SetMask(Packed::Masks::LandingBoost, sample.isLandingBoostOn);
        stored.SetMask(Packed::Masks::Drifting, sample.isDrifting);
        stored.SetBoostStage(sample.boostStage);
        stored.SetSparkStage(sample.sparkStage);
        stored.SetInput(static_cast<int>(sample.input));
    }
    return packed;
}

std::vector<GhostDataSample> GhostDataProcessor::UnpackData(std::span<const Packed> packed, const Matrix& driveZone) {
    std::vector<GhostDataSample> samples;
    samples.reserve(packed.size());
    for (const Packed& stored : packed) {
        const Vec3 place{ShortToFloat(stored.posX), ShortToFloat(stored.posY), ShortToFloat(stored.posZ)};
        samples.push_back({
            .position = driveZone.Point(place),
            .rotation = Quat::FromEuler(AngleOf(stored.rotX), AngleOf(stored.rotY), AngleOf(stored.rotZ)),
            .isDriftBoostOn = stored.IsMaskSet(Packed::Masks::DriftBoost),
            .isPadBoostOn = stored.IsMaskSet(Packed::Masks::PadBoost),
            .isItemBoostOn = stored.IsMaskSet(Packed::Masks::ItemBoost),
            .isLandingBoostOn = stored.IsMaskSet(Packed::Masks::LandingBoost),
            .isDrifting = stored.IsMaskSet(Packed::Masks::Drifting),
            .boostStage = stored.BoostStage(),
            .sparkStage = stored.SparkStage(),
            .input = static_cast<float>(std::min(stored.Input(), 1)),
        });
    }
    return samples;
}

Json GhostDataProcessor::GetJSON(const GhostData& ghost) {
    Bytes block;
    for (const Packed& sample : PackData(ghost))
        sample.AppendTo(block);
    Log::Info(std::to_string(block.size()));
    const Json metadata = Json::Object({
        {"TrackName", ghost.trackName},
        {"Time", ghost.totalTime},
        {"LapTimes", ListOf(ghost.lapTimes)},
        {"TimeStep", ghost.timestep},
        {"FrameInterval", ghost.frameInterval},
        {"DriveZone", Json::Object({{"Pos", ListOf(ghost.drivezonePos)}, {"Scale", ListOf(ghost.drivezoneScale)}})},
        {"KART", ghost.kartJson},
        {"CHARACTER", ghost.characterJson},
    });
    return Json::Object({{"Metadata", metadata}, {"Data", Codes::ToBase64(Codes::Gzip(block))}});
}

GhostData GhostDataProcessor::ParseJSON(const Json& json) {
    const Json& metadata = json["Metadata"];
    GhostData ghost;
    ghost.data = UnpackData(ReadSamples(json["Data"]), ReadDriveZone(metadata["DriveZone"]));
    ghost.trackName = metadata.Get<std::string>("TrackName");
    ghost.totalTime = metadata.Get<float>("Time");
    AppendNumbers(metadata["LapTimes"], ghost.lapTimes);
    ghost.timestep = metadata.Get<float>("TimeStep");
    ghost.frameInterval = metadata.Get<int>("FrameInterval");
    ghost.kartJson = RecordOrNull(metadata["KART"]);
    ghost.characterJson = RecordOrNull(metadata["CHARACTER"]);

    if (ghost.lapTimes.empty())
        metadata["LapTimes"].ThrowExpected("at least one lap time");
    if (!(ghost.SampleTime() >= shortestSampleTime && ghost.SampleTime() <= longestSampleTime))
        metadata["TimeStep"].ThrowExpected("a step that samples can be played at");
    return ghost;
}

std::shared_ptr<HighscoreItem> GhostDataProcessor::GetGhost(std::string_view text) {
    auto entry = std::make_shared<HighscoreItem>();
    entry->Metadata = text;
    return entry;
}
