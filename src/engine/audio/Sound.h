#pragma once

#include "engine/assets/Asset.h"
#include "engine/audio/AudioName.h"
#include "engine/base/Bytes.h"

#include <future>

/// A recording, from an Ogg Vorbis file. Only one with a single channel can be placed to the left or right.
/// It is decoded on a worker, and only where there is a device to hear it.
class Sound : public Asset {
public:
    static Ref<Sound> Import(const std::string& path);
    ~Sound() override;

    /// In seconds.
    float Length() const { return length; }
    /// The device's name for the samples; 0 while they are still being decoded.
    unsigned Buffer();

private:
    void BeginDecoding();

    /// Kept for the next device.
    Bytes encoded;
    int channels = 0;
    int rate = 0;
    float length = 0;
    std::future<std::vector<std::int16_t>> decoded;
    AudioName buffer;
};
