#include "support/EngineTest.h"

#include "engine/assets/Assets.h"
#include "engine/assets/Content.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/scene/Scenes.h"
#include "engine/time/Time.h"

#include <cstdlib>
#include <filesystem>

#include <execinfo.h>

/// Where the linker has put the program.
extern "C" const char __executable_start;

namespace {

/// As "/home/me/vantor/src/kart/KartDef.cpp:20", by the program that reads the compiler's tables of lines.
std::string PlaceOfEmptyRef() {
    void* calls[10];
    std::string command =
        fmt::format("llvm-symbolizer-19 -e '{}'", std::filesystem::read_symlink("/proc/self/exe").string());
    for (int i = 0, count = backtrace(calls, std::size(calls)); i < count; ++i)
        command += fmt::format(" {:#x}", static_cast<const char*>(calls[i]) - &__executable_start - 1);
    std::string place = "an unknown place";
    FILE* answer = popen((command + " 2>/dev/null").c_str(), "r");
    char line[1000];
    while (answer && std::fgets(line, sizeof line, answer)) {
        const std::string_view text = line;
        if (text.starts_with('/') && !text.contains("/engine/base/Ref.") && !text.contains("/support/EngineTest.cpp")) {
            place = text.substr(0, text.rfind(':'));
            break;
        }
    }
    if (answer)
        pclose(answer);
    return place;
}

} // namespace

ProgramOptions TestEngine::Unseen() {
    return {.step = 0.02, .seed = 1};
}

ProgramOptions TestEngine::Drawn(int width, int height) {
    return {.presentation = Presentation::Offscreen, .width = width, .height = height, .step = 0.02, .seed = 1};
}

TestEngine::TestEngine(ProgramOptions options)
    : scratchFolder(std::filesystem::temp_directory_path() / "vantor-test-XXXXXX") {
    placeOfEmptyRef = PlaceOfEmptyRef;
    if (!mkdtemp(scratchFolder.data()))
        throw std::runtime_error("can't make " + scratchFolder);
    Log::received.Add(this, [this](const LogEntry& entry) {
        if (entry.IsError())
            errors.push_back(entry.stack.empty() ? entry.message : entry.message + " in " + entry.stack);
    });
    options.contentFolders = {scratchFolder + "/content", Content::FolderBesideProgram()};
    if (!Program::Begin(options))
        throw std::runtime_error("the engine didn't start");
    Time::SetUtcNow(FirstDay());
}

TestEngine::~TestEngine() {
    Program::End();
    std::filesystem::remove_all(scratchFolder);
}

void TestEngine::Frames(int count) {
    for (int i = 0; i < count; ++i)
        Program::RunFrame();
}

bool TestEngine::RunUntil(const Function<bool()>& condition, double seconds) {
    const double end = Time::RealNow() + seconds;
    while (!condition()) {
        if (Time::RealNow() >= end)
            return false;
        Program::RunFrame();
    }
    return true;
}

bool TestEngine::OpenScene(const std::string& name) {
    const Loading loading = Scenes::Load(name);
    Frames();
    return loading.IsDone();
}

Ref<SceneObject> TestEngine::CreateFromJson(std::string_view json) {
    const std::string path = fmt::format("Written{}.json", ++templatesWritten);
    WriteContent(path, json);
    return SceneObject::Create(Assets::Load<SceneObject>(path));
}

void TestEngine::WriteContent(const std::string& path, std::string_view content) {
    const std::filesystem::path file = scratchFolder + "/content/" + path;
    std::filesystem::create_directories(file.parent_path());
    if (!Files::Write(file, content))
        throw std::runtime_error("can't write " + path);
}

std::vector<std::string> TestEngine::TakeErrors() {
    return std::exchange(errors, {});
}

void EngineTest::TearDown() {
    EXPECT_THAT(TakeErrors(), testing::IsEmpty());
}
