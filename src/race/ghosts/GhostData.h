#pragma once

#include "engine/base/Bytes.h"
#include "engine/documents/Json.h"
#include "engine/math/Matrix.h"
#include "engine/math/Quat.h"

#include <memory>

class HighscoreItem;

/// A kart at one moment of a recorded drive, in the world.
struct GhostDataSample {
    Vec3 position;
    Quat rotation;
    bool isDriftBoostOn = false;
    bool isPadBoostOn = false;
    bool isItemBoostOn = false;
    bool isLandingBoostOn = false;
    bool isDrifting = false;
    int boostStage = 0;
    int sparkStage = -1;
    /// The steering, from -1 to 1.
    float input = 0;
};

/// One kart's drive through one race, and who drove it in what. Times are seconds.
struct GhostData {
    float SampleTime() const { return timestep * static_cast<float>(frameInterval); }

    std::string trackName;
    float totalTime = 0;
    std::vector<float> lapTimes;
    /// The length of a fixed step, and how many of them lie between two samples.
    float timestep = 0;
    int frameInterval = 0;
    Json kartJson;
    Json characterJson;
    /// Centre and half the size of the box that positions are stored in. Only writing needs them.
    Vec3 drivezonePos;
    Vec3 drivezoneScale;
    std::vector<GhostDataSample> data;
};

/// A sample as it is stored: its place within the drive zone, its Euler angles, and the rest in sixteen bits.
class SerializableGhostDataSample {
public:
    static constexpr std::size_t storedSize = 14;

    enum class Masks : std::uint16_t {
        ItemBoost = 0x0001,
        PadBoost = 0x0002,
        DriftBoost = 0x0004,
        LandingBoost = 0x0008,
        Input = 0x00C0,
        Drifting = 0x0100,
        BoostStages = 0x0E00,
        SparkStages = 0xF000,
    };

    static SerializableGhostDataSample Read(std::span<const std::uint8_t, storedSize> bytes);
    void AppendTo(Bytes& block) const;

    bool IsMaskSet(Masks mask) const { return (data & std::to_underlying(mask)) == std::to_underlying(mask); }
    int Input() const { return Number(Masks::Input) - 1; }
    int BoostStage() const { return Number(Masks::BoostStages); }
    int SparkStage() const { return Number(Masks::SparkStages) - 1; }

    // These only ever set bits, and none for a value that its bits can't hold.
    void SetMask(Masks mask, bool on = true) { SetNumber(mask, on); }
    void SetInput(int input) { SetNumber(Masks::Input, input <= 1 ? input + 1 : 0); }
    void SetBoostStage(int stage) { SetNumber(Masks::BoostStages, stage); }
    void SetSparkStage(int stage) { SetNumber(Masks::SparkStages, stage + 1); }

    std::int16_t posX = 0, posY = 0, posZ = 0;
    std::int16_t rotX = 0, rotY = 0, rotZ = 0;

private:
    int Number(Masks mask) const;
    void SetNumber(Masks mask, int number);

    std::uint16_t data = 0;
};

/// Writes and reads a ghost's text: `{"Metadata": {...}, "Data": Base64 of the gzipped samples}`.
namespace GhostDataProcessor {

Json GetJSON(const GhostData& ghost);
/// Other players write ghosts: one that is broken, or that could not be played, throws a `JsonError`.
GhostData ParseJSON(const Json& json);
/// The leaderboard entry that stands for an authored ghost.
std::shared_ptr<HighscoreItem> GetGhost(std::string_view text);

std::vector<SerializableGhostDataSample> PackData(const GhostData& ghost);
std::vector<GhostDataSample> UnpackData(std::span<const SerializableGhostDataSample> packed, const Matrix& driveZone);

/// Between -1 to 1 and all that sixteen bits hold. What lies beyond is stored as the nearer end.
std::int16_t FloatToShort(float share);
float ShortToFloat(std::int16_t stored);

} // namespace GhostDataProcessor
