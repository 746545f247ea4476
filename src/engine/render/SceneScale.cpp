#include "engine/render/SceneScale.h"

#include "engine/math/Scalars.h"

#include <algorithm>

namespace {

constexpr float step = 0.8f;
/// Fewer lines would show, and by less than half the picture turns to mush on any screen.
constexpr float fewestLines = 540, leastShare = 0.5f;
/// Half a second: long enough for a few frames that load something not to count.
constexpr int framesPerVerdict = 30;
constexpr int usualFrameRate = 60;
constexpr double tolerance = 1.15, leastGain = 0.9;

} // namespace

void SceneScale::BeginAnew(int windowHeight) {
    least = Clamp(fewestLines / static_cast<float>(windowHeight), leastShare, 1.0f);
    current = Clamp(current / step, least, 1.0f);
    frames.clear();
    medianOfAll = 0;
    isInVain = false;
}

void SceneScale::Note(double frameSeconds, int wantedFrameRate) {
    frames.push_back(frameSeconds);
    if (frames.size() < framesPerVerdict)
        return;
    const auto middle = frames.begin() + framesPerVerdict / 2;
    std::ranges::nth_element(frames, middle);
    Judge(*middle, tolerance / (wantedFrameRate > 0 ? wantedFrameRate : usualFrameRate));
    frames.clear();
}

// A display shows a frame only at its own beats, so a single step down may seem to gain nothing: only the last one
// tells whether drawing is what takes the time.
void SceneScale::Judge(double median, double bearable) {
    if (median <= bearable || isInVain)
        return;
    if (current == 1)
        medianOfAll = median;
    if (current > least) {
        current = std::max(current * step, least);
    } else if (medianOfAll > 0 && median > medianOfAll * leastGain) {
        current = 1;
        isInVain = true;
    }
}
