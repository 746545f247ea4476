#include "engine/describe/Enums.h"
#include "engine/device/Device.h"
#include "engine/input/InputFeed.h"
#include "support/InterfaceTest.h"
#include "support/Pad.h"

#include <SDL2/SDL_events.h>
#include <fmt/core.h>

namespace {

class Inputs : public EngineTest {
protected:
    static std::string NextTouches() {
        Frames();
        std::string listed;
        for (const Touch& touch : Input::Touches())
            listed += fmt::format("{}:{}@{} ", touch.id, EnumName(touch.phase), touch.position.x);
        return listed;
    }
    static void SendKey(SDL_Scancode code) {
        Input::Handle({.key = {.type = SDL_KEYDOWN, .keysym = {.scancode = code}}});
    }
    static void SendFinger(Uint32 type, SDL_FingerID id, float x, SDL_TouchID device = 1) {
        Input::Handle({.tfinger = {.type = type, .touchId = device, .fingerId = id, .x = x, .y = 0.25f}});
    }
    static void SendAcceleration(Uint32 milliseconds, Vec3 push) {
        Input::Handle(
            {.sensor = {.type = SDL_SENSORUPDATE, .timestamp = milliseconds, .data = {push.x, push.y, push.z}}});
    }
};

TEST_F(Inputs, LoseNoTapThatFallsBetweenTwoFrames) {
    for (const float x : {10.0f, 20.0f}) {
        Input::BeginTouch(1, {x, 0});
        Input::MoveTouch(1, {x + 1, 0});
        Input::EndTouch(1);
    }
    Input::BeginTouch(2, {99, 0});
    EXPECT_EQ(NextTouches(), "1:Began@10 2:Began@99 ");
    EXPECT_TRUE(Input::Primary().pressed && Input::Primary().held);
    EXPECT_EQ(NextTouches(), "1:Ended@11 2:Held@99 ");
    EXPECT_TRUE(Input::Primary().released && !Input::Primary().held);
    Input::MoveTouch(2, {98, 0});
    EXPECT_EQ(NextTouches(), "2:Moved@98 1:Began@20 ");
}

TEST_F(Inputs, TellAPressOnceAndARepeatOften) {
    SendKey(SDL_SCANCODE_W);
    Frames();
    EXPECT_TRUE(Input::KeyPressed(Key::W) && Input::KeyHeld(Key::W));
    SendKey(SDL_SCANCODE_W);
    Frames();
    EXPECT_TRUE(!Input::KeyPressed(Key::W) && Input::KeyRepeated(Key::W) && Input::KeyHeld(Key::W));
}

TEST_F(Inputs, MakeTwoTouchesOfTheMouseAndLetGoWithTheFocus) {
    SendKey(SDL_SCANCODE_LALT);
    Frames();
    EXPECT_TRUE(Input::ButtonHeld("Fire2"));
    Input::Handle(
        {.button = {.type = SDL_MOUSEBUTTONDOWN, .button = SDL_BUTTON_LEFT, .state = SDL_PRESSED, .x = 100, .y = 20}});
    Frames();
    ASSERT_EQ(Input::Touches().size(), 2);
    EXPECT_THAT(Input::Touches()[0].position, IsAbout(100, 700));
    EXPECT_THAT(Input::Touches()[1].position, IsAbout(1180, 20));

    Input::Handle({.window = {.type = SDL_WINDOWEVENT, .event = SDL_WINDOWEVENT_FOCUS_LOST}});
    Frames(2);
    EXPECT_TRUE(Input::Touches().empty());
    EXPECT_FALSE(Input::KeyHeld(Key::Alt));
}

TEST_F(Inputs, TiltByKeysOnlyWhileTheSensorIsOn) {
    Input::FeedKey(Key::Q, true);
    Frames(20);
    EXPECT_EQ(Input::Gravity(), Vec3::zero);
    Input::SetGyroscope(true);
    EXPECT_THAT(Input::Gravity().XY(), IsAbout(-0.6, -0.8));
    Input::FeedGravity({9.81f, 0, 0});
    EXPECT_TRUE(Input::HasGyroscope());
    EXPECT_EQ(Input::Gravity(), Vec3::right);
}

TEST_F(Inputs, FollowEachFingerOnceFromWhereItLandsToWhereItLifts) {
    SendFinger(SDL_FINGERDOWN, 7, 0.25f);
    SendFinger(SDL_FINGERDOWN, 8, 0.75f);
    // The finger repeated as a mouse, and a mouse repeated as a finger.
    Input::Handle({.button = {.type = SDL_MOUSEBUTTONDOWN,
                              .which = SDL_TOUCH_MOUSEID,
                              .button = SDL_BUTTON_LEFT,
                              .state = SDL_PRESSED}});
    SendFinger(SDL_FINGERDOWN, 0, 0.5f, SDL_MOUSE_TOUCHID);
    EXPECT_EQ(NextTouches(), "7:Began@320 8:Began@960 ");
    EXPECT_THAT(Input::Primary().position, IsAbout(320, 540));

    SendFinger(SDL_FINGERMOTION, 8, 1);
    SendFinger(SDL_FINGERUP, 7, 0.5f);
    EXPECT_EQ(NextTouches(), "7:Ended@640 8:Moved@1280 ");
    EXPECT_EQ(NextTouches(), "8:Held@1280 ");
}

TEST_F(Inputs, TellTheWayDownInTheAxesOfTheTurnedScreen) {
    // In each the picture is upright but for a tilt to the right.
    const std::pair<SDL_DisplayOrientation, Vec3> cases[] = {{SDL_ORIENTATION_PORTRAIT, {-6, 8, 0}},
                                                             {SDL_ORIENTATION_LANDSCAPE, {8, 6, 0}},
                                                             {SDL_ORIENTATION_PORTRAIT_FLIPPED, {6, -8, 0}},
                                                             {SDL_ORIENTATION_LANDSCAPE_FLIPPED, {-8, -6, 0}}};
    Input::SetGyroscope(true);
    EXPECT_FALSE(Input::HasGyroscope());
    Uint32 now = 0;
    for (const auto& [orientation, push] : cases) {
        Input::Handle(
            {.display = {.type = SDL_DISPLAYEVENT, .event = SDL_DISPLAYEVENT_ORIENTATION, .data1 = orientation}});
        SendAcceleration(now += 1000, push);
        EXPECT_THAT(Input::Gravity().XY(), IsAbout(0.6, -0.8)) << orientation;
    }
    SendAcceleration(now + 5, {-8, 6, 0});
    EXPECT_GT(Input::Gravity().x, 0.5f) << "a short jolt doesn't steer";
}

TEST_F(Inputs, PasteOnEveryKeyboardLayout) {
    const struct {
        SDL_Keysym key;
        const char* typed;
    } cases[] = {
        {{SDL_SCANCODE_V, SDLK_v, KMOD_LCTRL}, "4711"}, {{SDL_SCANCODE_PERIOD, SDLK_v, KMOD_RCTRL}, "4711"},
        {{SDL_SCANCODE_V, U'м', KMOD_LCTRL}, "4711"},   {{SDL_SCANCODE_V, SDLK_k, KMOD_LCTRL}, ""},
        {{SDL_SCANCODE_V, SDLK_v, KMOD_NONE}, ""},
    };
    Device::Copy("4711");
    for (const auto& [key, typed] : cases) {
        Input::Handle({.key = {.type = SDL_KEYDOWN, .keysym = key}});
        Frames();
        EXPECT_EQ(Input::Typed(), typed) << key.sym;
    }
}

TEST_F(Inputs, TakeAPadsButtonsForTheKeysThatDoTheSame) {
    Pad::Hold(SDL_CONTROLLER_BUTTON_A);
    Pad::Hold(SDL_CONTROLLER_BUTTON_B);
    Frames();
    EXPECT_TRUE(Input::KeyHeld(Key::Space) && Input::KeyHeld(Key::Enter) && Input::KeyPressed(Key::Escape));
    EXPECT_EQ(Input::LastUsed(), InputKind::Pad);
    Frames();
    EXPECT_TRUE(Input::KeyHeld(Key::Space));
    EXPECT_FALSE(Input::KeyHeld(Key::Escape)) << "held like a brake, it must not leave the race";
    Pad::Release(SDL_CONTROLLER_BUTTON_A);

    const auto pull = [](Sint16 by) {
        Input::Handle(
            {.caxis = {.type = SDL_CONTROLLERAXISMOTION, .axis = SDL_CONTROLLER_AXIS_TRIGGERRIGHT, .value = by}});
        Frames();
        return Input::KeyHeld(Key::Space);
    };
    EXPECT_FALSE(pull(12000));
    EXPECT_TRUE(pull(20000) && pull(12000));
    Pad::Hold(SDL_CONTROLLER_BUTTON_A);
    Frames();
    EXPECT_TRUE(Input::KeyPressed(Key::Space)) << "the trigger, which is the same key, was held";
    EXPECT_FALSE(pull(500));
}

TEST_F(Inputs, TellAStickFromOneThatIsOnlyWorn) {
    Pad::PushStick({0.1f, -0.1f});
    Frames();
    EXPECT_NE(Input::LastUsed(), InputKind::Pad);
    Pad::PushStick({-1, 0.5f});
    Frames();
    EXPECT_THAT(Input::Stick(), IsAbout(-1, 0.5));
    EXPECT_EQ(Input::LastUsed(), InputKind::Pad);
    SendFinger(SDL_FINGERDOWN, 1, 0.5f);
    EXPECT_EQ(Input::LastUsed(), InputKind::Pointer);
    Input::ReleaseAll();
    Frames();
    EXPECT_EQ(Input::Stick(), Vec2::zero);
}

TEST_F(Inputs, SteerByThePadThatIsHeldWhileAnotherLiesThere) {
    Pad::PushStick({-1, 0});
    Input::Handle(
        {.caxis = {.type = SDL_CONTROLLERAXISMOTION, .which = 1, .axis = SDL_CONTROLLER_AXIS_LEFTX, .value = 900}});
    Frames();
    EXPECT_THAT(Input::Stick(), IsAbout(-1, 0));
    Pad::PushStick({});
}

TEST_F(Inputs, TakeAltAndEnterForF11) {
    const SDL_Keysym enter{.scancode = SDL_SCANCODE_RETURN, .mod = KMOD_RALT};
    Input::Handle({.key = {.type = SDL_KEYDOWN, .keysym = enter}});
    Frames();
    EXPECT_TRUE(Input::KeyPressed(Key::F11));
    EXPECT_FALSE(Input::KeyHeld(Key::Enter));
    Input::Handle({.key = {.type = SDL_KEYUP, .keysym = {.scancode = SDL_SCANCODE_RETURN}}});
    Frames();
    EXPECT_FALSE(Input::KeyHeld(Key::F11));
}

} // namespace
