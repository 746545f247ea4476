#include "engine/device/Screen.h"

#include <SDL.h>

#include <algorithm>
#include <utility>

Event<> Screen::resized;

namespace {

constexpr int largestSide = 8192;
// A phone's notch and rounded corners, as shares of its shorter side.
constexpr float sideInset = 0.09f;
constexpr float bottomInset = 0.035f;

struct ScreenState {
    int width = 1280, height = 720;
    bool inWindow = false;
    bool full = false;
    bool showsPointer = true;
    Vec2 windowPoints{1280, 720}, windowPixels{1280, 720};
    /// The picture's pixels for each of the window's.
    Vec2 scale = Vec2::one;
    int samples = 4;
    int textureSizeLimit = 4096;
    int textureHalvings = 0;
    int frameRate = 0;
} screen;

void Resize(Vec2 size) {
    const int width = Clamp(RoundToInt(size.x), 1, largestSide), height = Clamp(RoundToInt(size.y), 1, largestSide);
    if (width == screen.width && height == screen.height)
        return;
    screen.width = width;
    screen.height = height;
    Screen::resized.Raise();
}

} // namespace

int Screen::Width() {
    return screen.width;
}

int Screen::Height() {
    return screen.height;
}

Vec2 Screen::Size() {
    return {static_cast<float>(screen.width), static_cast<float>(screen.height)};
}

Vec2 Screen::NativeSize() {
    return screen.windowPixels;
}

Rect Screen::SafeArea() {
    const Vec2 size = Size();
    if (screen.inWindow || size.x <= 2 * size.y)
        return Rect::Between({}, size);
    const float side = Round(size.y * sideInset);
    return Rect::Between({side, Round(size.y * bottomInset)}, {size.x - side, size.y});
}

Vec2 Screen::FromWindow(float x, float y) {
    return Scale({x / screen.windowPoints.x, 1 - y / screen.windowPoints.y}, Size());
}

void Screen::SetResolution(int width, int height) {
    screen.scale = {width / screen.windowPixels.x, height / screen.windowPixels.y};
    Resize(Scale(screen.windowPixels, screen.scale));
}

int Screen::Multisampling() {
    return screen.samples;
}

void Screen::SetMultisampling(int samples) {
    screen.samples = std::max(samples, 1);
}

int Screen::TextureSizeLimit() {
    return screen.textureSizeLimit;
}

void Screen::SetTextureSizeLimit(int pixels) {
    screen.textureSizeLimit = std::max(pixels, 1);
}

int Screen::TextureHalvings() {
    return screen.textureHalvings;
}

void Screen::SetTextureHalvings(int times) {
    screen.textureHalvings = std::max(times, 0);
}

int Screen::FrameRate() {
    return screen.frameRate;
}

void Screen::SetFrameRate(int framesPerSecond) {
    screen.frameRate = std::max(framesPerSecond, 0);
}

void Screen::SetKeepAwake(bool awake) {
    if (screen.inWindow)
        awake ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
}

bool Screen::ShowsPointer() {
    return screen.showsPointer;
}

void Screen::ShowPointer(bool shown) {
    if (std::exchange(screen.showsPointer, shown) != shown && screen.inWindow)
        SDL_ShowCursor(shown ? SDL_ENABLE : SDL_DISABLE);
}

bool Screen::IsFull() {
    return screen.full;
}

void Screen::SetFull(bool full) {
    screen.full = full;
    if (screen.inWindow)
        SDL_SetWindowFullscreen(SDL_GL_GetCurrentWindow(), full ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
}

void Screen::Reset(int width, int height, bool inWindow) {
    screen = {.width = Clamp(width, 1, largestSide), .height = Clamp(height, 1, largestSide), .inWindow = inWindow};
    screen.windowPoints = screen.windowPixels = Size();
}

void Screen::FollowWindow(Vec2 points, Vec2 pixels) {
    screen.windowPoints = Max(points, Vec2::one);
    screen.windowPixels = Max(pixels, Vec2::one);
    Resize(Scale(screen.windowPixels, screen.scale));
}
