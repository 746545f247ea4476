/*
 * Checks both outcomes of Options::Parse: a good line fills the settings, and a bad one comes back
 * as an error that tells the user what is wrong.
 */
#include "app/Options.h"
#include "engine/base/Strings.h"

#include <gmock/gmock.h>

TEST(CommandLine, AreReadIntoTheSettings) {
    const auto options =
        Options::Parse(Split("--offscreen 640x360 --step 0.02 --seed 7 --bots 0 --drive computer", ' '));
    ASSERT_TRUE(options);
    EXPECT_EQ(options->program.height, 360);
    EXPECT_EQ(options->program.step, 0.02);
    EXPECT_EQ(options->program.dataFolder, "") << "a run without a window leaves the player's settings alone";
}

TEST(CommandLine, WhatIsWrongIsSaidInASentence) {
    // Only part of each message is given, so the words around it may change. The value nan
    // deserves its own case, since C++ number parsing can accept it as a floating-point value.
    const std::pair<const char*, const char*> cases[] = {
        {"--fly", "there is no option --fly"},
        {"--unseen --frames", "--frames needs N"},
        {"--unseen --laps 3x", "--laps needs a number from 1 to 10, not \"3x\""},
        {"--unseen --step nan", "--step needs a number"},
        {"--offscreen 640", "a size such as 1280x720"},
        {"--unseen --weapon-panel", "--weapon-panel needs --developer"},
        {"--window 640x360 --sound a.wav", "--sound takes the sound card's place"},
        {"--unseen --picture a.png", "--picture needs something drawn"},
    };
    for (const auto& [line, sentence] : cases) {
        const auto options = Options::Parse(Split(line, ' '));
        // The test must stop here if the line was accepted, because error() may be read only when
        // there is no value.
        ASSERT_FALSE(options) << line;
        EXPECT_THAT(options.error(), testing::HasSubstr(sentence));
    }
}
