#pragma once

#include "engine/program/Program.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/DateTime.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <string>
#include <vector>

/// A fresh engine for as long as it exists: unseen, seeded, 0.02 s a frame, with an empty scene and a folder of its
/// own that lies over the game's content. Tests derive from `EngineTest`; benchmarks make one of these.
class TestEngine : public Linked {
public:
    static ProgramOptions Unseen();
    static ProgramOptions Drawn(int width, int height);
    /// Where every test's calendar begins, whichever day it is run on.
    static DateTime FirstDay() { return DateTime::FromCalendar({2027, 3, 10, 12}); }

    explicit TestEngine(ProgramOptions options = Unseen());
    ~TestEngine() override;

    static void Frames(int count = 1);
    /// Runs frames until `condition` holds; false if it doesn't within so many seconds.
    static bool RunUntil(const Function<bool()>& condition, double seconds = 10);
    /// Loads a scene and runs the frame that opens it.
    static bool OpenScene(const std::string& name);

    /// A new object with one component.
    template<class T>
    static Ref<T> Make(const std::string& name = "Object") {
        return SceneObject::CreateEmpty(name)->Add<T>();
    }
    /// Creates an object from the JSON of a template.
    Ref<SceneObject> CreateFromJson(std::string_view json);
    /// `path` is below the content folder, with its extension.
    void WriteContent(const std::string& path, std::string_view content);
    /// A folder that is removed with the engine.
    const std::string& ScratchFolder() const { return scratchFolder; }

    /// The errors and exceptions that were logged since the last call.
    std::vector<std::string> TakeErrors();

private:
    std::string scratchFolder;
    std::vector<std::string> errors;
    int templatesWritten = 0;
};

/// Fails if an error is logged that the test doesn't take with `TakeErrors`.
class EngineTest : public testing::Test, public TestEngine {
protected:
    using TestEngine::TestEngine;

    void TearDown() override;
};
