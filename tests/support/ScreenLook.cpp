/*
 * Puts a screen through a set of window sizes and turns each flaw found into a test failure. Two
 * environment variables steer it: one asks for pictures, the other narrows the run to one language
 * and size. Check uses the current language, so a test goes through Languages and sets each one
 * itself.
 */
#include "support/ScreenLook.h"

#include "engine/assets/Content.h"
#include "engine/device/Screen.h"
#include "engine/documents/Texts.h"
#include "engine/render/Render.h"
#include "support/EngineTest.h"
#include "support/ScreenFlaws.h"

#include <filesystem>

namespace {

constexpr Vec2 screenSizes[] = {{1280, 720}, {2400, 1080}, {1024, 768}};

const char* PictureFolder() {
    return std::getenv("VANTOR_PICTURES");
}

/// Such as "en-1280"; empty for all.
std::string_view WantedLook() {
    const char* look = std::getenv("VANTOR_LOOK");
    return look ? look : "";
}

void Resize(Vec2 size) {
    Screen::FollowWindow(size, size);
}

} // namespace

ProgramOptions ScreenLook::Options() {
    return PictureFolder() ? TestEngine::Drawn(1280, 720) : TestEngine::Unseen();
}

std::vector<std::string> ScreenLook::Languages() {
    // The part before the dash is the language: "ru-2400" gives "ru".
    if (const std::string_view look = WantedLook(); !look.empty())
        return {std::string(look.substr(0, look.find('-')))};
    std::vector<std::string> languages;
    for (const std::string& table : Content::List("Texts"))
        languages.push_back(Content::NameOf(table));
    return languages;
}

void ScreenLook::Shrink() {
    Resize({320, 180});
}

void ScreenLook::Check(const SceneObject& root, const std::string& view) {
    for (const Vec2 size : screenSizes) {
        const std::string look = fmt::format("{}-{}", Texts::Language(), size.x);
        // The whole name has to match, language and width alike.
        if (!WantedLook().empty() && look != WantedLook())
            continue;
        Resize(size);
        // Gives the interface two frames at the new size before it is judged.
        TestEngine::Frames(2);
        const std::string name = view + "-" + look;
        // These failures don't end the test, so one run reports the flaws of every size looked at.
        for (const std::string& flaw : FindFlaws(root))
            ADD_FAILURE() << name << ": " << flaw;
        if (const char* folder = PictureFolder()) {
            std::filesystem::create_directories(folder);
            EXPECT_TRUE(Render::SavePicture(fmt::format("{}/{}.png", folder, name)));
        }
    }
}
