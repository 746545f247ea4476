/*
 * Measures how loud the mix is over a stretch of frames, from the interleaved samples that they
 * leave.
 */
#include "support/Hearing.h"

#include "engine/audio/Audio.h"
#include "support/EngineTest.h"

Loudness ListenFor(int frames) {
    // Drops what was heard earlier, so that only these frames count.
    Audio::TakeHeard();
    TestEngine::Frames(frames);
    const std::vector<float> samples = Audio::TakeHeard();
    float sums[2] = {}, peak = 0;
    for (std::size_t i = 0; i < samples.size(); ++i) {
        // Even samples are the left side, odd ones the right.
        sums[i % 2] += Square(samples[i]);
        peak = std::max(peak, std::abs(samples[i]));
    }
    const float count = static_cast<float>(samples.size()) / 2;
    return {std::sqrt(sums[0] / count), std::sqrt(sums[1] / count), peak};
}
