#include "engine/Probe.h"
#include "engine/assets/TextAsset.h"

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

struct Tune : Asset {
    static void Describe(Description<Tune>& d) {
        d.Field("tempo", &Tune::tempo);
        d.Field("next", &Tune::next);
    }

    int tempo = 0;
    Ref<Tune> next;
};

struct ContentLoading : ProbeTest {
    ContentLoading() {
        Types::Known().Add<Tune>();
        WriteContent("Door.json", R"({"name": "Door", "components": [{"type": "Probe", "number": 1, "link": "Lock",
            "pressed": [{"to": "Lock", "call": "Probe.SetNumber"}, {"call": "Probe.SetNumber", "with": 9}]}],
            "children": [{"name": "Lock", "components": [{"type": "Probe"}]}]})");
        WriteContent("Scenes/hall.json", R"([{"use": "Door", "name": "Front", "set": {"Lock.active": false}}])");
        WriteContent("Scenes/yard.json", R"([{"name": "Y", "components": [{"type": "Probe", "model": "@Door"}]}])");
    }
};

} // namespace

TEST_F(ContentLoading, AUsedTemplateIsChangedOnlyInItsCopy) {
    const Ref<SceneObject> house = CreateFromJson(R"({"layer": "wall", "children": [
        {"use": "Door", "set": {"Probe.number": 2, "Lock/Probe.link": "/Back", "Lock.name": "Bolt"}},
        {"use": "Door", "name": "Back"}]})");
    EXPECT_EQ(house->Child(0)->Get<Probe>()->number, 2);
    EXPECT_EQ(house->Child(1)->Get<Probe>()->number, 1);
    EXPECT_EQ(house->Find("Bolt")->Get<Probe>()->link, house->Child(1)->Get<Probe>());
    EXPECT_EQ(house->Find("Bolt")->GetLayer().Name(), "wall");
}

TEST_F(ContentLoading, BoundListenersLeadIntoTheCopyAndOutlastAClear) {
    const Ref<SceneObject> original = Assets::Load<SceneObject>("Door");
    const Ref<Probe> door = CreateFrom(original->Get<Probe>());
    door->pressed.Clear();
    door->pressed.Raise(5);
    EXPECT_EQ(door->number, 9);
    EXPECT_EQ(door->link->number, 5);
    EXPECT_EQ(original->Get<Probe>()->number, 1);
}

TEST_F(ContentLoading, EachFaultIsOneErrorThatNamesFileAndField) {
    const std::pair<const char*, const char*> cases[] = {
        {R"({"name": "A", "components": [{"type": "Probe", "numbr": 1}]})", "A/Probe: there is no field \"numbr\""},
        {R"({"name": "A", "components": [{"type": "Probe", "number": "x"}]})", "A/Probe.number: expected a number"},
        {R"({"name": "A", "components": [{"type": "Probe", "link": "../B"}]})", "link: there is no object \"../B\""},
        {R"({"name": "A", "components": [{"type": "Probe", "model": "@Nix"}]})", "model: Nix: there is no such file"},
        {R"({"components": [{"type": "Probe", "pressed": [{"call": "Probe.Fly"}]}]})", "no method \"Probe.Fly\""},
        {R"({"components": [{"type": "Prob"}]})", "there is no type \"Prob\""},
        {R"({"components": [{"type": "Tune"}]})", "Tune can't be added"},
        {R"({"children": [{"name": "B", "position": [1, 2]}]})", "B.position: expected a list of 3"},
        {R"({"children": [{"name": "B", "layer": "attic"}]})", "no layer \"attic\""},
        {R"({"children": [{"use": "Broken"}]})", "needs itself"},
        {R"({"use": "Door", "set": {"Knob/Probe.number": 1}})", "no object \"Knob\""},
        {R"({"name": "A",)", "line 1, column 14"},
        {R"([])", "expected an object"},
    };
    for (const auto& [text, expected] : cases) {
        WriteContent("Broken.json", text);
        Assets::Load<SceneObject>("Broken");
        EXPECT_THAT(TakeErrors(), ElementsAre(AllOf(testing::StartsWith("Broken.json: "), HasSubstr(expected))));
        Assets::Release("Broken");
    }
}

TEST_F(ContentLoading, TheOldSceneGoesBeforeTheNewOneComes) {
    ASSERT_TRUE(OpenScene("hall"));
    Make<Probe>("Survivor")->object->SurviveLoads();
    Scenes::loaded.Add(this, [](Scene scene) { Probe::diary += " loaded:" + scene.name; });
    Scenes::activeChanged.Add(this, [](Scene) { Probe::diary += " changed"; });
    Diary();
    ASSERT_TRUE(OpenScene("yard"));
    EXPECT_THAT(Diary(), testing::StartsWith("disable:Front destroy:Front create:Y enable:Y loaded:yard changed "
                                             "start:Survivor start:Y"));
}

TEST_F(ContentLoading, ASceneThatCantBeReadLeavesTheOldOneOpen) {
    ASSERT_TRUE(OpenScene("hall"));
    WriteContent("Scenes/ruin.json", "[{");
    EXPECT_FALSE(OpenScene("ruin"));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Scenes/ruin.json")));
    EXPECT_TRUE(Scenes::Find("Front"));
}

TEST_F(ContentLoading, AHundredLoadsLeaveNothingBehind) {
    const int loadedBefore = Assets::LoadedCount();
    for (int i = 0; i < 100; ++i) {
        ASSERT_TRUE(OpenScene("hall"));
        Scenes::Load("yard", Scenes::Mode::Additive);
        Frames();
        ASSERT_EQ(Scenes::ActiveName(), "hall");
        const Ref<SceneObject> added = Scenes::Find("Y");
        Scenes::Unload("yard");
        Frames();
        ASSERT_FALSE(added);
        ASSERT_EQ(Scenes::LiveObjectCount(), 2);
    }
    Assets::UnloadUnused();
    EXPECT_EQ(Assets::LoadedCount(), loadedBefore);
}

TEST_F(ContentLoading, AssetsStayWhileAHandleReachesThem) {
    WriteContent("Tunes/A.json", R"({"type": "Tune", "tempo": 1, "next": "Tunes/B"})");
    WriteContent("Tunes/B.json", R"({"type": "Tune", "tempo": 2, "next": {"tempo": 3}})");
    WriteContent("Tunes/C.json", R"({"type": "Tune"})");
    WriteContent("Tunes/Order.json", R"(["C"])");
    const Ref<Tune> first = Assets::Load<Tune>("Tunes/A");
    const Ref<Probe> lock = Assets::Load<SceneObject>("Door")->Child(0)->Get<Probe>();
    Assets::UnloadUnused();
    EXPECT_TRUE(lock);
    EXPECT_EQ(first->next->next->tempo, 3);
    EXPECT_THAT(Assets::LoadAll<Tune>("Tunes"), ElementsAre(Assets::Load<Tune>("Tunes/C"), first, first->next));

    const Ref<Tune> copy = Assets::Copy(first);
    Assets::Release("Tunes/A");
    EXPECT_FALSE(first);
    EXPECT_EQ(copy->next->name, "B");
}

TEST_F(ContentLoading, NoPathLeadsOutOfTheContent) {
    EXPECT_FALSE(Assets::Load<TextAsset>("../content/Door.json"));
    EXPECT_FALSE(Assets::Load<TextAsset>("/etc/passwd"));
    EXPECT_EQ(TakeErrors().size(), 2);
}
