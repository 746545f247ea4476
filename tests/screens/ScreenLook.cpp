#include "screens/ScreenLook.h"

#include "engine/device/Screen.h"
#include "engine/documents/Texts.h"
#include "engine/render/Render.h"
#include "support/EngineTest.h"
#include "support/ScreenFlaws.h"

#include <filesystem>

namespace {

constexpr Vec2 screenSizes[] = {{1280, 720}, {2400, 1080}};

const char* PictureFolder() {
    return std::getenv("VANTOR_PICTURES");
}

void Resize(Vec2 size) {
    Screen::FollowWindow(size, size);
}

} // namespace

ProgramOptions ScreenLook::Options() {
    return PictureFolder() ? TestEngine::Drawn(1280, 720) : TestEngine::Unseen();
}

void ScreenLook::Shrink() {
    Resize({320, 180});
}

void ScreenLook::Check(const SceneObject& root, const std::string& view) {
    for (const Vec2 size : screenSizes) {
        Resize(size);
        TestEngine::Frames(2);
        const std::string name = fmt::format("{}-{}-{}", view, Texts::Language(), size.x);
        for (const std::string& flaw : FindFlaws(root))
            ADD_FAILURE() << name << ": " << flaw;
        if (const char* folder = PictureFolder()) {
            std::filesystem::create_directories(folder);
            EXPECT_TRUE(Render::SavePicture(fmt::format("{}/{}.png", folder, name)));
        }
    }
}
