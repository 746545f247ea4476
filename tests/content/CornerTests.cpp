/*
 * Opens the corner scene as a whole and looks at its results from outside: pixels, loudness,
 * counts of objects and assets. The first test checks that it is drawn, heard and animated, the
 * second that an added scene can be removed without residue. The last runs the program itself
 * twice, with a window and without, and compares the picture files byte for byte.
 */
#include "engine/animation/Animator.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Content.h"
#include "engine/audio/Audio.h"
#include "engine/base/Files.h"
#include "engine/render/Render.h"
#include "engine/scene/Scenes.h"
#include "engine/time/Time.h"
#include "support/GameTest.h"
#include "support/Hearing.h"

#include <fmt/core.h>

#include <cstdlib>
#include <filesystem>

namespace {

class StandardCorner : public GameTest {
protected:
    StandardCorner() : GameTest(Drawn(320, 180)) {}

    // Game time is stopped before the frame is drawn, so that two pictures can be equal to the
    // last pixel. The scale stays 0 afterwards.
    static std::vector<Color32> NextStillPicture() {
        Time::scale = 0;
        Frames();
        return Render::LastPicture().pixels;
    }
    static int AssetsInUse() {
        // Unloads first, so that assets nobody holds any more don't count.
        Assets::UnloadUnused();
        return Assets::LoadedCount();
    }
};

TEST_F(StandardCorner, IsSeenHeardAndMoves) {
    Audio::Listen();
    ASSERT_TRUE(OpenScene("corner"));
    EXPECT_GT(ListenFor(5).Both(), 0.02f);

    const Picture picture = Render::LastPicture();
    // Rows count from the bottom: the sky is read at 176 of 180 and the road at 10. The colours
    // are compared with wide margins, so small changes of light don't matter.
    const Color32 sky = picture.At(165, 176), road = picture.At(60, 10), kart = picture.At(115, 57);
    EXPECT_GT(sky.b, sky.r + 100);
    EXPECT_NEAR(road.g, 110, 30);
    EXPECT_GT(kart.r, kart.g + 100);

    const Ref<Animator> driver = Scenes::Find("Driver")->InChildren<Animator>();
    // Advancing by the full length of the current clip brings the animator to its end, where the
    // cheer must follow.
    driver->Update(driver->Current().length);
    EXPECT_EQ(driver->Current().name, "character_drive_cheer");
}

TEST_F(StandardCorner, ASecondSceneGoesWithoutATrace) {
    ASSERT_TRUE(OpenScene("corner"));
    const std::vector<Color32> before = NextStillPicture();
    const int objects = Scenes::LiveObjectCount(), assets = AssetsInUse();

    Scenes::Load("corner_party", Scenes::Mode::Additive);
    // Without this, the second comparison would also pass if the added scene had never been drawn.
    EXPECT_FALSE(NextStillPicture() == before);
    Scenes::Unload("corner_party");
    EXPECT_TRUE(NextStillPicture() == before);
    EXPECT_EQ(Scenes::LiveObjectCount(), objects);
    // Fewer is fine, since the unloading may also drop what was only left over before.
    EXPECT_LE(AssetsInUse(), assets);
}

using Presentations = EngineTest;

TEST_F(Presentations, GiveTheSameFrameInAWindowAndWithoutOne) {
    const auto program = std::filesystem::path(Content::FolderBesideProgram()).replace_filename("vantor");
    const auto pictureOf = [&](std::string_view runner, std::string_view option) {
        const std::string file = fmt::format("{}/{}.png", ScratchFolder(), option);
        // A graphics card, which only one of the two might get, would draw other edges.
        const std::string command =
            fmt::format("LIBGL_ALWAYS_SOFTWARE=1 {} '{}' --{} 320x180 --scene corner --seed 1 --step 0.02 "
                        "--frames 5 --data '{}' --picture '{}'",
                        runner, program.string(), option, ScratchFolder(), file);
        EXPECT_EQ(std::system(command.c_str()), 0) << command;
        // A file that can't be read gives empty bytes.
        return Files::Read(file).value_or(Bytes{});
    };
    // The message bus's library would try to start a bus for the virtual display, and leaks when that fails.
    const Bytes offscreen = pictureOf("", "offscreen");
    EXPECT_TRUE(pictureOf("DBUS_SESSION_BUS_ADDRESS=disabled: xvfb-run -a", "window") == offscreen);

    // A scene stands no drivers before who is new.
    const Color32 helmet = Picture::Decode(offscreen).At(96, 91);
    EXPECT_GT(helmet.r, helmet.b + 100);
}

} // namespace
