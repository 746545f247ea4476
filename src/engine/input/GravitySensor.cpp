#include "engine/input/GravitySensor.h"

#include "engine/base/Log.h"
#include "engine/device/Device.h"
#include "engine/device/GraphicsContext.h"
#include "engine/input/InputFeed.h"

#include <SDL.h>

#include <cmath>
#include <optional>

namespace {

/// The sensor also feels the player's hands shake and tap; what is over sooner than this hardly counts.
constexpr float settlingSeconds = 0.06f;

struct TiltState {
    bool started = false;
    SDL_Sensor* sensor = nullptr;
    SDL_DisplayOrientation orientation = SDL_ORIENTATION_UNKNOWN;
    /// In the device's own axes.
    std::optional<Vec3> down;
    Uint32 lastReading = 0;
} tilt;

std::optional<int> FindAccelerometer() {
    if (!tilt.started && Device::Graphics() && Device::Graphics()->HasWindow())
        tilt.started = SDL_InitSubSystem(SDL_INIT_SENSOR) == 0;
    for (int index = 0; tilt.started && index < SDL_NumSensors(); ++index)
        if (SDL_SensorGetDeviceType(index) == SDL_SENSOR_ACCEL)
            return index;
    return std::nullopt;
}

/// The sensor's axes are those of the upright device, however the picture is turned on it.
Vec3 InScreenAxes(Vec3 vector) {
    switch (tilt.orientation) {
    case SDL_ORIENTATION_LANDSCAPE:
        return {-vector.y, vector.x, vector.z};
    case SDL_ORIENTATION_LANDSCAPE_FLIPPED:
        return {vector.y, -vector.x, vector.z};
    case SDL_ORIENTATION_PORTRAIT_FLIPPED:
        return {-vector.x, -vector.y, vector.z};
    default:
        return vector;
    }
}

void Read(const SDL_SensorEvent& reading) {
    // At rest it measures the push of what holds the device up.
    const Vec3 down = -Vec3{reading.data[0], reading.data[1], reading.data[2]};
    const float seconds = static_cast<float>(reading.timestamp - tilt.lastReading) / 1000;
    tilt.down = Lerp(tilt.down.value_or(down), down, 1 - std::exp(-seconds / settlingSeconds));
    tilt.lastReading = reading.timestamp;
    Input::FeedGravity(InScreenAxes(*tilt.down));
}

void Open() {
    const std::optional<int> index = FindAccelerometer();
    if (!index)
        return;
    tilt.sensor = SDL_SensorOpen(*index);
    if (!tilt.sensor)
        Log::Warning(std::string("The tilt sensor can't be opened: ") + SDL_GetError());
    tilt.orientation = SDL_GetDisplayOrientation(0);
}

} // namespace

bool GravitySensor::Exists() {
    return FindAccelerometer().has_value();
}

void GravitySensor::Switch(bool on) {
    if (on && !tilt.sensor)
        Open();
    else if (!on && tilt.sensor)
        SDL_SensorClose(std::exchange(tilt.sensor, nullptr));
}

void GravitySensor::Handle(const SDL_Event& event) {
    if (event.type == SDL_SENSORUPDATE)
        Read(event.sensor);
    else if (event.type == SDL_DISPLAYEVENT && event.display.event == SDL_DISPLAYEVENT_ORIENTATION)
        tilt.orientation = static_cast<SDL_DisplayOrientation>(event.display.data1);
}

void GravitySensor::Reset() {
    Switch(false);
    if (tilt.started)
        SDL_QuitSubSystem(SDL_INIT_SENSOR);
    tilt = {};
}
