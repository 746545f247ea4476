#pragma once

#include "engine/describe/Description.h"
#include "engine/describe/Types.h"
#include "engine/scene/Scenes.h"
#include "support/EngineTest.h"

/// Writes its callbacks into a diary, and lets a test act from inside one of them.
class Probe : public Component {
public:
    static void Describe(Description<Probe>& d) {
        d.Field("number", &Probe::number);
        d.Field("link", &Probe::link);
        d.Field("model", &Probe::model);
        d.Field("pressed", &Probe::pressed);
        d.Method("SetNumber", &Probe::SetNumber);
    }

    void OnCreate() override { Note("create"); }
    void OnEnable() override { Note("enable"); }
    void OnStart() override { Note("start"); }
    void OnFixedStep() override { Note("step"); }
    void OnFrame() override { Note("frame"); }
    void OnLateFrame() override { Note("late"); }
    void OnDisable() override { Note("disable"); }
    void OnDestroy() override { Note("destroy"); }
    void SetNumber(int value) { number = value; }

    static inline std::string diary;
    /// Runs once, in the callback with that entry, such as "start:A".
    static inline std::pair<std::string, Function<void(Probe&)>> trap;

    int number = 0;
    Ref<Probe> link;
    Ref<SceneObject> model;
    Event<int> pressed;

private:
    void Note(const std::string& callback) {
        const std::string entry = callback + ":" + object->name;
        diary += (diary.empty() ? "" : " ") + entry;
        if (trap.first == entry)
            std::exchange(trap, {}).second(*this);
    }
};

class ProbeTest : public EngineTest {
protected:
    ProbeTest() {
        Types::Known().Add<Probe>();
        Probe::diary.clear();
        Probe::trap = {};
    }

    static std::string Diary() { return std::exchange(Probe::diary, {}); }

    /// An object A with a child B, each with a probe.
    Ref<SceneObject> CreatePair() {
        return CreateFromJson(R"({"name": "A", "components": [{"type": "Probe", "link": "B"}],
                                  "children": [{"name": "B", "components": [{"type": "Probe", "link": ".."}]}]})");
    }
};
