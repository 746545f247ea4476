/*
 * Turns a test's wishes into SDL controller events and hands them straight to the game's input,
 * with no device involved. Buttons and stick axes go through the two Send overloads. Hold and
 * Release run no frames themselves.
 */
#include "support/Pad.h"

#include "engine/input/InputFeed.h"
#include "support/EngineTest.h"

#include <SDL2/SDL_events.h>

namespace {

void Send(SDL_GameControllerButton button, bool down) {
    const Uint32 type = down ? SDL_CONTROLLERBUTTONDOWN : SDL_CONTROLLERBUTTONUP;
    Input::Handle({.cbutton = {.type = type,
                               .button = static_cast<Uint8>(button),
                               .state = static_cast<Uint8>(down ? SDL_PRESSED : SDL_RELEASED)}});
}

void Send(SDL_GameControllerAxis axis, float share) {
    // A share of 1 becomes 32767 and -1 becomes -32767; a share beyond that range would not fit
    // the 16 bits.
    Input::Handle({.caxis = {.type = SDL_CONTROLLERAXISMOTION,
                             .axis = static_cast<Uint8>(axis),
                             .value = static_cast<Sint16>(share * 32767)}});
}

} // namespace

void Pad::Hold(SDL_GameControllerButton button) {
    Send(button, true);
}

void Pad::Release(SDL_GameControllerButton button) {
    Send(button, false);
}

void Pad::Press(SDL_GameControllerButton button) {
    Hold(button);
    TestEngine::Frames();
    Release(button);
    TestEngine::Frames();
}

void Pad::PushStick(Vec2 place) {
    Send(SDL_CONTROLLER_AXIS_LEFTX, place.x);
    // SDL counts a stick's y axis downwards, so up, y = 1, is sent as -1.
    Send(SDL_CONTROLLER_AXIS_LEFTY, -place.y);
}
