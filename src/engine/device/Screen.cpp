#include "engine/device/Screen.h"

#include <SDL.h>

#include <algorithm>

Event<> Screen::resized;

namespace {

constexpr int largestSide = 8192;
// A phone's notch and rounded corners, as shares of its shorter side.
constexpr float sideInset = 0.09f;
constexpr float bottomInset = 0.035f;

struct State {
    int width = 1280, height = 720;
    bool inWindow = false;
    Vec2 windowPoints{1280, 720}, windowPixels{1280, 720};
    /// The picture's pixels for each of the window's.
    Vec2 scale = Vec2::one;
    int samples = 4;
    int textureSizeLimit = 4096;
    int frameRate = 0;
} state;

void Resize(Vec2 size) {
    const int width = Clamp(RoundToInt(size.x), 1, largestSide), height = Clamp(RoundToInt(size.y), 1, largestSide);
    if (width == state.width && height == state.height)
        return;
    state.width = width;
    state.height = height;
    Screen::resized.Raise();
}

} // namespace

int Screen::Width() {
    return state.width;
}

int Screen::Height() {
    return state.height;
}

Vec2 Screen::Size() {
    return {static_cast<float>(state.width), static_cast<float>(state.height)};
}

Rect Screen::SafeArea() {
    const Vec2 size = Size();
    if (state.inWindow || size.x <= 2 * size.y)
        return Rect::Between({}, size);
    const float side = Round(size.y * sideInset);
    return Rect::Between({side, Round(size.y * bottomInset)}, {size.x - side, size.y});
}

Vec2 Screen::FromWindow(float x, float y) {
    return Scale({x / state.windowPoints.x, 1 - y / state.windowPoints.y}, Size());
}

void Screen::SetResolution(int width, int height) {
    state.scale = {width / state.windowPixels.x, height / state.windowPixels.y};
    Resize(Scale(state.windowPixels, state.scale));
}

int Screen::Multisampling() {
    return state.samples;
}

void Screen::SetMultisampling(int samples) {
    state.samples = std::max(samples, 1);
}

int Screen::TextureSizeLimit() {
    return state.textureSizeLimit;
}

void Screen::SetTextureSizeLimit(int pixels) {
    state.textureSizeLimit = std::max(pixels, 1);
}

int Screen::FrameRate() {
    return state.frameRate;
}

void Screen::SetFrameRate(int framesPerSecond) {
    state.frameRate = std::max(framesPerSecond, 0);
}

void Screen::SetKeepAwake(bool awake) {
    if (state.inWindow)
        awake ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
}

void Screen::Reset(int width, int height, bool inWindow) {
    state = {.width = Clamp(width, 1, largestSide), .height = Clamp(height, 1, largestSide), .inWindow = inWindow};
    state.windowPoints = state.windowPixels = Size();
}

void Screen::FollowWindow(Vec2 points, Vec2 pixels) {
    state.windowPoints = Max(points, Vec2::one);
    state.windowPixels = Max(pixels, Vec2::one);
    Resize(Scale(state.windowPixels, state.scale));
}
