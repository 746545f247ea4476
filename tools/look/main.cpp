// Shows one screen in the state that its sample gives it, to press and type in as a player would, and shows it anew
// whenever a file of its content is saved.

#include "engine/assets/Assets.h"
#include "engine/assets/Content.h"
#include "engine/base/Log.h"
#include "engine/base/Strings.h"
#include "engine/device/Screen.h"
#include "engine/documents/Texts.h"
#include "engine/input/Input.h"
#include "engine/interface/Graphic.h"
#include "engine/interface/Ui.h"
#include "engine/render/Render.h"
#include "engine/time/Time.h"
#include "look/ContentWatch.h"
#include "race/ai/Autopilot.h"
#include "screens/RaceSamples.h"
#include "screens/ScreenSamples.h"
#include "support/PlayerTest.h"
#include "ui/menu/MenuStateController.h"
#include "ui/popups/PopupManager.h"

namespace {

constexpr const char* usage = R"(Usage: look SCREEN [LANGUAGE] [WxH] [--picture FILE | --strip FILE]

SCREEN is one of those below: a template in MenuStates or Popups, one more view of it, or a moment of a race.
Save a file of the content, and the screen shows anew. The key Tab prints what is under the pointer.
With --picture nothing but that picture is made, which needs no display; with --strip one of the two seconds from there
on, a tenth of a second from each to the next.

)";

struct Wish {
    std::string screen = "MULTIPLAYER", language = "en", picture, strip;
    int width = 1280, height = 720;

    bool IsInWindow() const { return picture.empty() && strip.empty(); }
};

Wish WishOf(std::span<char*> arguments) {
    Wish wish;
    if (!arguments.empty())
        wish.screen = arguments[0];
    for (std::size_t i = 1; i < arguments.size(); ++i) {
        const std::string_view argument = arguments[i];
        const std::size_t cross = argument.find('x');
        if (argument == "--picture" && i + 1 < arguments.size()) {
            wish.picture = arguments[++i];
        } else if (argument == "--strip" && i + 1 < arguments.size()) {
            wish.strip = arguments[++i];
        } else if (cross != std::string_view::npos) {
            wish.width = ParseNumber<int>(argument.substr(0, cross)).value_or(wish.width);
            wish.height = ParseNumber<int>(argument.substr(cross + 1)).value_or(wish.height);
        } else {
            wish.language = argument;
        }
    }
    return wish;
}

/// From left to right, a quarter as large as the screen.
Picture TakeStrip() {
    constexpr int columns = 4, rows = 5, framesBetween = 5;
    Picture strip;
    for (int index = 0; index < columns * rows; ++index) {
        const Picture frame = Render::LastPicture().Halved().Halved();
        if (index == 0)
            strip = {frame.width * columns, frame.height * rows, {}};
        strip.pixels.resize(static_cast<std::size_t>(strip.width) * strip.height);
        // Pictures begin at the bottom.
        const std::size_t corner = static_cast<std::size_t>(rows - 1 - index / columns) * frame.height * strip.width +
                                   static_cast<std::size_t>(index % columns) * frame.width;
        for (int y = 0; y < frame.height; ++y)
            std::copy_n(&frame.pixels[static_cast<std::size_t>(y) * frame.width], frame.width,
                        &strip.pixels[corner + static_cast<std::size_t>(y) * strip.width]);
        TestEngine::Frames(framesBetween);
    }
    return strip;
}

/// The object under the pointer and those around it, the nearest with every field of its components.
void PrintUnderPointer() {
    const Ref<Graphic> graphic = Ui::GraphicAt(Input::Primary().position);
    if (!graphic)
        return;
    fmt::print("\n{}\n", graphic->object->Path());
    for (const Component* component : graphic->object->ComponentView())
        fmt::print("  {} {}\n", component->Type().name,
                   component->Type().WriteFields(dynamic_cast<const void*>(component)).Text());
    std::fflush(stdout);
}

/// A server, a player who is logged in to it, and the screen. It is a test's fixture that ends with its window.
class Look : public PlayerTest {
public:
    explicit Look(const Wish& wish) : PlayerTest(OptionsFor(wish)), wish(wish) {
        if (const auto found = ScreenSamples().find(wish.screen); found != ScreenSamples().end())
            sample = found->second;
        if (const auto found = std::ranges::find(RaceSamples(), wish.screen, &RaceSample::name);
            found != RaceSamples().end())
            showRace = found->show;
        Log::leastPrinted = LogKind::Warning;
    }

    void TestBody() override {
        LogIn(sample.player);
        if (sample.world) {
            server->Run([&, id = User::Me()->Id](ServerWorld& world) { sample.world(world, id); });
            Refresh();
        }
        ContentWatch watch(Content::FolderBesideProgram());
        const Autopilot driver;
        Show();
        if (!wish.picture.empty())
            return void(Render::SavePicture(wish.picture));
        if (!wish.strip.empty())
            return void(TakeStrip().SavePng(wish.strip));
        while (!Program::IsEndRequested()) {
            Frames();
            if (Input::KeyPressed(Key::Tab))
                PrintUnderPointer();
            if (Time::Frame() % framesBetweenLooks == 0)
                ShowAgain(watch.TakeStale());
        }
    }

private:
    static constexpr int framesBetweenLooks = 20;

    static ProgramOptions OptionsFor(const Wish& wish) {
        ProgramOptions options = TestEngine::Drawn(wish.width, wish.height);
        if (wish.IsInWindow()) {
            options.presentation = Presentation::Window;
            options.step.reset();
        }
        return options;
    }

    void ShowAgain(const std::set<std::string>& stale) {
        if (stale.empty())
            return;
        std::ranges::for_each(stale, [](const std::string& path) { Assets::Release(path); });
        Show();
        fmt::print("{} files read again\n", stale.size());
        std::fflush(stdout);
    }

    /// A broken file leaves its sentence in the log, and the next save tries again.
    void Show() {
        const Vec2 size = Screen::Size();
        try {
            Texts::SetLanguage(wish.language);
            if (PopupManager::Instance())
                PopupManager::Instance()->DestroyPopups();
            // On the way there a frame costs by the pixel. The shape stays: what opens goes by it.
            constexpr int widthOnTheWay = 320;
            if (!showRace || !wish.IsInWindow())
                Screen::SetResolution(widthOnTheWay, static_cast<int>(widthOnTheWay * size.y / size.x));
            MenuStateController::startMenuState = MenuStateController::defaultMenuState;
            OpenScene("mainmenu");
            Frames(20);
            PopupManager::Instance()->ClosePopup(true);
            if (showRace)
                showRace();
            else if (sample.open)
                sample.open();
            else if (PopupManager::HasTemplate(wish.screen))
                PopupManager::Instance()->OpenPopup(wish.screen);
            else if (wish.screen != MenuStateController::defaultMenuState)
                MenuStateController::OpenMenu(wish.screen);
        } catch (...) {
            Log::CaughtException("the screen");
        }
        Screen::SetResolution(static_cast<int>(size.x), static_cast<int>(size.y));
        // A menu moves for a while until it is there; in a window one sees it do so.
        Frames(showRace || wish.IsInWindow() ? 1 : 60);
    }

    Wish wish;
    ScreenSample sample;
    /// Set when a moment of a race is wished for.
    std::function<void()> showRace;
};

} // namespace

int main(int count, char** values) {
    std::set<std::string> names = NamesOfScreens();
    for (const RaceSample& sample : RaceSamples())
        names.insert(sample.name);
    if (count < 2 || std::string_view(values[1]) == "--help") {
        fmt::print("{}  {}\n", usage, fmt::join(names, "\n  "));
        return count < 2 ? 2 : 0;
    }
    if (!names.contains(values[1])) {
        fmt::print(stderr, "There is no screen {}: look without a name lists them\n", values[1]);
        return 2;
    }
    testing::InitGoogleTest(&count, values);
    Look look(WishOf({values + 1, values + count}));
    look.TestBody();
    return look.HasFailure() ? 1 : 0;
}
