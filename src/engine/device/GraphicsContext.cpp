#include "engine/device/GraphicsContext.h"

#include "engine/render/Picture.h"

#include <GLES3/gl3.h>
#include <SDL.h>
#include <malloc.h>

#include <stdexcept>
#include <string>
#include <thread>
#include <utility>

namespace {

/// Software drawing takes and frees megabytes in each frame. Handing them back to the system each time costs a
/// seventh of a frame.
void KeepFreedMemory() {
#ifdef __GLIBC__
    constexpr int kept = 32 << 20;
    mallopt(M_TRIM_THRESHOLD, 2 * kept);
    mallopt(M_MMAP_THRESHOLD, kept);
#endif
}

/// Otherwise the window's edges, with the buttons there, would lie beside a small screen.
Uint32 MaximisedIfTooLarge(int width, int height) {
    constexpr int titleBar = 40;
    SDL_Rect room{};
    const bool fits = SDL_GetDisplayUsableBounds(0, &room) != 0 || (width <= room.w && height + titleBar <= room.h);
    return fits ? 0 : SDL_WINDOW_MAXIMIZED;
}

} // namespace

#ifdef VANTOR_SANITIZE
/// A driver that is unloaded takes the only pointers to its memory along, and the address checks would see leaks.
extern "C" int dlclose(void*) {
    return 0;
}
#endif

GraphicsContext::GraphicsContext(bool inWindow, int width, int height) : inWindow(inWindow) {
    // It must win over an SDL_VIDEODRIVER that is left in the environment.
    if (inWindow)
        SDL_ResetHint(SDL_HINT_VIDEODRIVER);
    else
        SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0)
        throw std::runtime_error(SDL_GetError());

    if (TryToOpen(SDL_GL_CONTEXT_PROFILE_ES, 0, width, height)) {
        shaderHeader = "#version 300 es\nprecision highp float;\nprecision highp int;\nprecision highp sampler2D;\n";
    } else if (TryToOpen(SDL_GL_CONTEXT_PROFILE_CORE, 3, width, height)) {
        shaderHeader = "#version 330 core\n";
    } else {
        const std::string reason = SDL_GetError();
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        throw std::runtime_error("there is neither OpenGL ES 3.0 nor OpenGL 3.3 (" + reason + ")");
    }

    const std::string_view renderer = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    software = renderer.contains("llvmpipe") || renderer.contains("softpipe") || renderer.contains("SwiftShader");
    if (software)
        KeepFreedMemory();
    anisotropic = SDL_GL_ExtensionSupported("GL_EXT_texture_filter_anisotropic");
    glGetIntegerv(GL_MAX_SAMPLES, &mostSamples);
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &longestTextureSide);
    SDL_GL_SetSwapInterval(inWindow ? 1 : 0);
}

GraphicsContext::~GraphicsContext() {
    SDL_GL_DeleteContext(context);
    SDL_DestroyWindow(window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void GraphicsContext::SetIcon(const Picture& icon) {
    // The window system wants the upper row first.
    std::vector<Color32> pixels;
    for (int row = icon.height - 1; row >= 0; --row)
        pixels.insert(pixels.end(), icon.pixels.begin() + row * icon.width,
                      icon.pixels.begin() + (row + 1) * icon.width);
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(pixels.data(), icon.width, icon.height, 32,
                                                              icon.width * 4, SDL_PIXELFORMAT_RGBA32);
    SDL_SetWindowIcon(window, surface);
    SDL_FreeSurface(surface);
}

Vec2 GraphicsContext::WindowPoints() const {
    int width = 0, height = 0;
    SDL_GetWindowSize(window, &width, &height);
    return {static_cast<float>(width), static_cast<float>(height)};
}

Vec2 GraphicsContext::WindowPixels() const {
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(window, &width, &height);
    return {static_cast<float>(width), static_cast<float>(height)};
}

void GraphicsContext::Present(int framesPerSecond) {
    if (!inWindow)
        return glFinish();
    SDL_GL_SwapWindow(window);
    KeepPace(framesPerSecond);
}

void GraphicsContext::KeepPace(int framesPerSecond) {
    if (framesPerSecond > 0) {
        std::this_thread::sleep_until(nextFrame);
        const auto interval = std::chrono::nanoseconds(std::chrono::seconds(1)) / framesPerSecond;
        nextFrame = std::max(nextFrame + interval, std::chrono::steady_clock::now());
    }
}

// The window is made anew for each attempt: its pixel format belongs to the profile that is asked for.
bool GraphicsContext::TryToOpen(int profile, int minorVersion, int width, int height) {
    SDL_GL_ResetAttributes();
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, profile);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, minorVersion);
    for (const SDL_GLattr channel : {SDL_GL_RED_SIZE, SDL_GL_GREEN_SIZE, SDL_GL_BLUE_SIZE})
        SDL_GL_SetAttribute(channel, 8);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0); // The picture is drawn in a frame buffer of our own.

    Uint32 flags = SDL_WINDOW_OPENGL;
    if (inWindow)
        flags |= SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI | MaximisedIfTooLarge(width, height);
    window = SDL_CreateWindow("Vantor", SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height, flags);
    if (!window)
        return false;
    context = SDL_GL_CreateContext(window);
    if (!context)
        SDL_DestroyWindow(std::exchange(window, nullptr));
    return context != nullptr;
}
