#include "engine/device/Device.h"

#include "engine/assets/Content.h"
#include "engine/base/Log.h"
#include "engine/device/GraphicsContext.h"
#include "engine/device/Screen.h"
#include "engine/input/Gamepads.h"
#include "engine/input/InputFeed.h"
#include "engine/program/Program.h"
#include "engine/render/Debug.h"
#include "engine/render/GpuObject.h"
#include "engine/render/Picture.h"
#include "engine/scene/ProjectSettings.h"
#include "engine/scene/Scenes.h"

#include <SDL.h>
#include <sys/utsname.h>

namespace {

struct State {
    std::unique_ptr<GraphicsContext> graphics;
    bool paused = false;
    /// Without a window there is no clipboard but this.
    std::string copied;
    std::optional<SDL_Haptic*> motor;
} state;

/// Others than the main thread ask for it, too.
std::atomic<bool> focused = true;

bool HasWindow() {
    return state.graphics && state.graphics->HasWindow();
}

void FollowWindow() {
    try {
        Screen::FollowWindow(state.graphics->WindowPoints(), state.graphics->WindowPixels());
    } catch (...) {
        Log::CaughtException("Screen::resized");
    }
}

/// The focus goes and comes with it, as on a phone: a window that only lies beside the active one is still watched.
void SetPaused(bool paused) {
    if (std::exchange(state.paused, paused) == paused)
        return;
    Scenes::TellAll(Callback::Focus, "OnFocus", [paused](Component& each) { each.OnFocus(!paused); });
    Scenes::TellAll(Callback::Pause, "OnPause", [paused](Component& each) { each.OnPause(paused); });
}

void SetFocused(bool isFocused) {
    if (!focused.exchange(isFocused) && isFocused) {
        try {
            Device::focusRegained.Raise();
        } catch (...) {
            Log::CaughtException("Device::focusRegained");
        }
    }
}

void ShowIcon() {
    const std::string& path = ProjectSettings::Current().icon;
    if (path.empty())
        return;
    try {
        state.graphics->SetIcon(Picture::Decode(Content::ReadBytes(path)));
    } catch (const std::runtime_error& error) {
        Log::Warning(fmt::format("The window has no icon: {}: {}", path, error.what()));
    }
}

void HandleWindowEvent(int kind) {
    switch (kind) {
    case SDL_WINDOWEVENT_FOCUS_GAINED:
    case SDL_WINDOWEVENT_FOCUS_LOST:
        return SetFocused(kind == SDL_WINDOWEVENT_FOCUS_GAINED);
    case SDL_WINDOWEVENT_SIZE_CHANGED:
        return FollowWindow();
    case SDL_WINDOWEVENT_MINIMIZED:
        return SetPaused(true);
    case SDL_WINDOWEVENT_RESTORED:
    case SDL_WINDOWEVENT_MAXIMIZED:
        return SetPaused(false);
    }
}

void ShowAboveOthers() {
    // The window has been closed, and only waits for a last save.
    if (Program::IsEndRequested())
        return;
    SDL_Window* window = SDL_GL_GetCurrentWindow();
    SDL_RestoreWindow(window);
    SDL_RaiseWindow(window);
}

void Handle(const SDL_Event& event) {
    if (event.type == SDL_QUIT)
        Device::Quit();
    else if (event.type == SDL_USEREVENT)
        ShowAboveOthers();
    else if (event.type == SDL_WINDOWEVENT)
        HandleWindowEvent(event.window.event);
    else if (event.type == SDL_APP_DIDENTERBACKGROUND || event.type == SDL_APP_DIDENTERFOREGROUND)
        SetPaused(event.type == SDL_APP_DIDENTERBACKGROUND);
    else if (event.type == SDL_KEYDOWN && event.key.keysym.sym == SDLK_F3 && !event.key.repeat &&
             Program::Options().isForDevelopers)
        Debug::shown = !Debug::shown;
    Input::Handle(event);
}

/// Looked for on first use: the search takes a while.
SDL_Haptic* Motor() {
    if (!state.motor) {
        const bool found = HasWindow() && SDL_InitSubSystem(SDL_INIT_HAPTIC) == 0 && SDL_NumHaptics() > 0;
        state.motor = found ? SDL_HapticOpen(0) : nullptr;
        if (*state.motor)
            SDL_HapticRumbleInit(*state.motor);
    }
    return *state.motor;
}

utsname SystemNames() {
    utsname names{};
    uname(&names);
    return names;
}

} // namespace

void Device::Quit() {
    Program::RequestEnd();
}

bool Device::IsHidden() {
    return state.paused;
}

bool Device::HasFocus() {
    return focused;
}

void Device::ComeToFront() {
    SDL_Event event{.type = SDL_USEREVENT};
    SDL_PushEvent(&event);
}

bool Device::OpenUrl(const std::string& url) {
    // The system's opener would also run files and take options.
    if (!url.starts_with("https://") && !url.starts_with("http://") && !url.starts_with("mailto:")) {
        Log::Error(fmt::format("\"{}\" is no web or mail address, and isn't opened", url));
        return false;
    }
    if (HasWindow() && SDL_OpenURL(url.c_str()) == 0)
        return true;
    Log::Warning(fmt::format("Nothing here can open {}", url));
    return false;
}

void Device::Copy(const std::string& text) {
    state.copied = text;
    if (HasWindow())
        SDL_SetClipboardText(text.c_str());
}

std::string Device::Copied() {
    if (!HasWindow())
        return state.copied;
    const std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), SDL_free);
    return text ? text.get() : "";
}

void Device::Vibrate(Haptic kind) {
    constexpr Vibration byKind[] = {{0.25f, 1, 0.01f},   {0.35f, 0.6f, 0.02f}, {0.6f, 0.5f, 0.04f}, {1, 0.4f, 0.08f},
                                    {0.6f, 0.7f, 0.12f}, {0.8f, 0.5f, 0.16f},  {1, 0.3f, 0.25f}};
    Vibrate(byKind[static_cast<std::size_t>(kind)]);
}

void Device::Vibrate(Vibration vibration) {
    if (Gamepads::Rumble(vibration.intensity, vibration.seconds))
        return;
    if (SDL_Haptic* motor = Motor())
        SDL_HapticRumblePlay(motor, Clamp01(vibration.intensity), std::max(RoundToInt(vibration.seconds * 1000), 0));
}

std::string Device::AppVersion() {
    return fmt::format("{}.{}.{}", VANTOR_MAJOR, VANTOR_MINOR, VANTOR_PATCH);
}

int Device::AppBuild() {
    return VANTOR_MAJOR * 10000 + VANTOR_MINOR * 100 + VANTOR_PATCH;
}

std::string Device::AppId() {
    return "games.vantor.client";
}

std::string Device::Platform() {
    return SDL_GetPlatform();
}

std::string Device::SystemName() {
    const utsname names = SystemNames();
    return fmt::format("{} {}", names.sysname, names.release);
}

std::string Device::DeviceName() {
    return SystemNames().nodename;
}

std::string Device::Country() {
    // A list that ends with an empty entry.
    const std::unique_ptr<SDL_Locale, decltype(&SDL_free)> locales(SDL_GetPreferredLocales(), SDL_free);
    for (const SDL_Locale* each = locales.get(); each && each->language; ++each)
        if (each->country)
            return each->country;
    return {};
}

bool Device::Open(const ProgramOptions& options) {
    const bool inWindow = options.presentation == Presentation::Window;
    Screen::Reset(options.width, options.height, inWindow);
    if (options.presentation == Presentation::Unseen)
        return true;
    // Without a window nobody polls, so a signal that is turned into an event would never end the program.
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, inWindow ? "0" : "1");
    try {
        state.graphics = std::make_unique<GraphicsContext>(inWindow, Screen::Width(), Screen::Height());
    } catch (const std::runtime_error& error) {
        Log::Error(fmt::format("Nothing can be drawn: {}", error.what()));
        return false;
    }
    if (inWindow) {
        ShowIcon();
        FollowWindow();
        Gamepads::Open();
    }
    return true;
}

void Device::PollEvents() {
    if (!HasWindow())
        return;
    const auto mustWait = [] { return state.paused && !runsInBackground && !Program::IsEndRequested(); };
    for (SDL_Event event; mustWait() ? SDL_WaitEvent(&event) : SDL_PollEvent(&event);)
        Handle(event);
}

void Device::HideForGood() {
    if (HasWindow())
        SDL_HideWindow(SDL_GL_GetCurrentWindow());
    SetPaused(true);
}

void Device::Close() {
    Gamepads::Close();
    if (state.motor.value_or(nullptr))
        SDL_HapticClose(*state.motor);
    GpuObject::ForgetAll();
    state = {};
    focused = true;
}

GraphicsContext* Device::Graphics() {
    return state.graphics.get();
}
