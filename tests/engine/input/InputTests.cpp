#include "engine/describe/Enums.h"
#include "engine/input/InputFeed.h"
#include "support/InterfaceTest.h"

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

} // namespace
