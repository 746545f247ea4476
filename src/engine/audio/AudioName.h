#pragma once

/// What the sound device calls a buffer or a source. It may outlive the device, and then reads as 0.
class AudioName {
public:
    AudioName() = default;
    explicit AudioName(unsigned name) : name(name), device(currentDevice) {}

    /// The device is about to go, and takes all that it has named with it.
    static void ForgetAll() { ++currentDevice; }

    unsigned Get() const { return device == currentDevice ? name : 0; }

private:
    static inline int currentDevice = 1;

    unsigned name = 0;
    int device = 0;
};
