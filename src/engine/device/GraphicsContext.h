#pragma once

#include "engine/math/Vectors.h"

#include <chrono>
#include <string_view>

struct Picture;
struct SDL_Window;

/// The way to the graphics library: in a window, or without any display. It asks for OpenGL ES 3.0 first, which is
/// what phones have, and for desktop OpenGL 3.3 second.
class GraphicsContext {
public:
    /// Throws if there is neither.
    GraphicsContext(bool inWindow, int width, int height);
    GraphicsContext(const GraphicsContext&) = delete;
    ~GraphicsContext();

    bool HasWindow() const { return inWindow; }
    void SetIcon(const Picture& icon);
    Vec2 WindowPoints() const;
    Vec2 WindowPixels() const;

    /// The lines with which each shader must begin.
    std::string_view ShaderHeader() const { return shaderHeader; }
    /// The processor draws, not a graphics card.
    bool IsSoftware() const { return software; }
    bool HasAnisotropicFilter() const { return anisotropic; }
    int MostSamples() const { return mostSamples; }
    /// In pixels; a card may stop at 2048.
    int LongestTextureSide() const { return longestTextureSide; }

    /// Returns when the frame is drawn, and in a window not sooner than `framesPerSecond` allows, unless that is 0.
    void Present(int framesPerSecond);
    /// All that `Present` does of it when there is nothing to show.
    void KeepPace(int framesPerSecond);

private:
    bool TryToOpen(int profile, int minorVersion, int width, int height);

    bool inWindow = false;
    SDL_Window* window = nullptr;
    void* context = nullptr;
    std::string_view shaderHeader;
    bool software = false;
    bool anisotropic = false;
    int mostSamples = 1;
    int longestTextureSide = 0;
    std::chrono::steady_clock::time_point nextFrame;
};
