/*
 * Checks how JSON content becomes objects, assets and scenes. The fixture registers two extra
 * types and writes small templates and scenes; tests add files of their own, load them and look at
 * the resulting objects, the Probe diary or the logged errors. The diary and the error list are
 * shared state that is emptied by reading, so a test that compares them exactly must first take
 * away what earlier steps left there.
 */
#include "engine/Probe.h"
#include "engine/assets/TextAsset.h"
#include "engine/assets/Theme.h"
#include "engine/interface/controls/Button.h"

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// An asset type whose next link can lead to another file or to a Tune written in place. As it is
// no component, one of the error cases uses it to show that it can't be added to an object.
struct Tune : Asset {
    static void Describe(Description<Tune>& d) {
        d.Field("tempo", &Tune::tempo);
        d.Field("next", &Tune::next);
    }

    int tempo = 0;
    Ref<Tune> next;
};

// The required link makes every object with a Hinge fail to load until a door is given, which the
// error cases rely on.
struct Hinge : Component {
    static void Describe(Description<Hinge>& d) { d.Field("door", &Hinge::door, Mark::Required); }

    Ref<SceneObject> door;
};

struct ContentLoading : ProbeTest {
    ContentLoading() {
        Types::Known().Add<Tune>();
        Types::Known().Add<Hinge>();
        WriteContent("Hinged.json", R"({"offers": {"door": "Hinge.door"}, "components": [{"type": "Hinge"}]})");
        // The first listener names Lock and passes on the raised value; the second names no
        // target, so it finds the Probe on Door itself, and hands it the fixed 9.
        WriteContent("Door.json", R"({"name": "Door", "components": [{"type": "Probe", "number": 1, "link": "Lock",
            "pressed": [{"to": "Lock", "call": "Probe.SetNumber"}, {"call": "Probe.SetNumber", "with": 9}]}],
            "children": [{"name": "Lock", "components": [{"type": "Probe"}]}]})");
        // Lock is switched off, so its Probe writes nothing into the diary and the scene tests see
        // only Front, though Lock still counts as a live object.
        WriteContent("Scenes/hall.json", R"([{"use": "Door", "name": "Front", "set": {"Lock.active": false}}])");
        WriteContent("Scenes/yard.json", R"([{"name": "Y", "components": [{"type": "Probe", "model": "@Door"}]}])");
    }
};

} // namespace

TEST_F(ContentLoading, AUsedTemplateIsChangedOnlyInItsCopy) {
    // The link "/Back" starts at the root and names a sibling that comes later in the list, so
    // links can be resolved only once the whole tree stands. Lock is addressed by its template
    // name although the same "set" renames it to Bolt.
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
    // Clear leaves the listeners that came from the content. Raising 5 therefore still sets the
    // copied door to the fixed 9 and its Lock to 5, while the original keeps its 1.
    door->pressed.Clear();
    door->pressed.Raise(5);
    EXPECT_EQ(door->number, 9);
    EXPECT_EQ(door->link->number, 5);
    EXPECT_EQ(original->Get<Probe>()->number, 1);
}

// Bell builds on Hinged and passes its "door" on, so the user of Bell can fill the required link.
// Children given to Bell land under Tray. The button names no target: the search climbs from Knob
// over Tray and stops at Bell's Probe, before it reaches the one on the house.
TEST_F(ContentLoading, OffersAreHandedDownAndEventsFindTheNearestListenerAbove) {
    WriteContent("Bell.json", R"({"use": "Hinged", "components": [{"type": "Probe"}], "children": [{"name": "Tray"}],
        "offers": {"door": "Hinge.door", "number": "Probe.number", "children": "Tray.children"}})");
    const Ref<SceneObject> house = CreateFromJson(R"({"components": [{"type": "Probe"}], "children": [
        {"use": "Bell", "number": 3, "door": "Knob", "children": [
            {"name": "Knob", "rect": {}, "components": [{"type": "Button", "clicked": {"call": "Probe.SetNumber", "with": 7}}]}]}]})");
    const Ref<SceneObject> bell = house->Child(0);
    EXPECT_EQ(bell->Get<Probe>()->number, 3);
    EXPECT_EQ(bell->Get<Hinge>()->door->Parent()->name, "Tray");
    bell->InChildren<Button>()->clicked.Raise();
    EXPECT_EQ(bell->Get<Probe>()->number, 7);
}

TEST_F(ContentLoading, ColoursHaveTheNamesOfTheTheme) {
    WriteContent("Theme.json", R"({"colors": {"Red": "#0000FF"}})");
    ASSERT_TRUE(Theme::Load());
    // The theme's name counts with its capital: "Red" is the blue from the file, at half opacity,
    // while "red" remains the ordinary colour.
    EXPECT_EQ(Read<Color>("Red 50%"), (Color{0, 0, 1, 0.5f}));
    EXPECT_EQ(Read<Color>("red"), (Color{1, 0, 0, 1}));
}

TEST_F(ContentLoading, ACallThroughAnEmptyLinkNamesItsTypeAndPlace) {
    EXPECT_THAT([] { Ref<SceneObject>()->Destroy(); },
                testing::ThrowsMessage<std::logic_error>(
                    testing::AllOf(HasSubstr("link to SceneObject at "), HasSubstr("ContentLoadingTests.cpp:"))));
}

TEST_F(ContentLoading, EachFaultIsOneErrorThatNamesFileAndField) {
    // Each pair holds a document and a part of its error message. The expected parts carry the
    // path of the object and field where there is one, as in "A/Hinge.door".
    const std::pair<const char*, const char*> cases[] = {
        {R"({"name": "A", "components": [{"type": "Probe", "numbr": 1}]})", "A/Probe: there is no field \"numbr\""},
        {R"({"name": "A", "components": [{"type": "Probe", "number": "x"}]})", "A/Probe.number: expected a number"},
        {R"({"name": "A", "components": [{"type": "Probe", "link": "../B"}]})", "link: there is no object \"../B\""},
        {R"({"name": "A", "components": [{"type": "Probe", "model": "@Nix"}]})", "model: Nix: there is no such file"},
        {R"({"components": [{"type": "Probe", "pressed": [{"call": "Probe.Fly"}]}]})", "no method \"Probe.Fly\""},
        {R"({"components": [{"type": "Probe", "pressed": "Text.SetText"}]})", "there is no Text at or above"},
        {R"({"use": "Ui/Spacer", "gro": 1})", "gro: objects have no such member; its template offers size, grow"},
        {R"({"use": "Ui/Label", "color": "Teal 120%"})", "Text.color: expected a colour"},
        {R"({"name": "A", "components": [{"type": "Hinge"}]})", "A/Hinge.door: the link is needed"},
        {R"({"name": "A", "components": [{"type": "Hinge", "door": ""}]})", "A/Hinge.door: the link is needed"},
        {R"({"name": "A", "use": "Hinged"})", "A/Hinge.door: the link is needed"},
        {R"({"components": [{"type": "Probe", "link": "Door/Lock"}], "children": [{"use": "Door"}, {"use": "Door"}]})",
         "two siblings named \"Door\""},
        {R"({"rect": {"stretch": [0, 0, 0, 0], "sizeDelta": [1, 1]}})", "rect: \"stretch\" contradicts \"sizeDelta\""},
        {R"({"rect": {"anchorMin": [1, 0], "anchorMax": [0, 1]}})", "rect: \"anchorMin\" lies beyond"},
        {R"({"name": "A", "rect": {"pivot": [0, 0], "pivot": [1, 1]}})", "A: rect: \"pivot\" stands twice"},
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
        // ElementsAre with one matcher demands exactly one error, so a consequential second
        // message would fail the test too.
        EXPECT_THAT(TakeErrors(), ElementsAre(AllOf(testing::StartsWith("Broken.json: "), HasSubstr(expected))));
        // Without the release, the next round could be answered from the asset already loaded
        // under this name instead of the new text.
        Assets::Release("Broken");
    }
}

TEST_F(ContentLoading, TheOldSceneGoesBeforeTheNewOneComes) {
    ASSERT_TRUE(OpenScene("hall"));
    Make<Probe>("Survivor")->object->SurviveLoads();
    Scenes::loaded.Add(this, [](Scene scene) { Probe::diary += " loaded:" + scene.name; });
    Scenes::activeChanged.Add(this, [](Scene) { Probe::diary += " changed"; });
    // Discards what hall and Survivor have written so far. Survivor has not started yet, which is
    // why its start still turns up below, ahead of the younger Y.
    Diary();
    ASSERT_TRUE(OpenScene("yard"));
    EXPECT_THAT(Diary(), testing::StartsWith("disable:Front destroy:Front create:Y enable:Y loaded:yard changed "
                                             "start:Survivor start:Y"));
}

// The unreadable file must be noticed before the open scene is taken down: Front is still found
// after the failed opening.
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
        // Loading yard additively must not make it the active scene.
        ASSERT_EQ(Scenes::ActiveName(), "hall");
        const Ref<SceneObject> added = Scenes::Find("Y");
        Scenes::Unload("yard");
        Frames();
        ASSERT_FALSE(added);
        // The two are Front and its inactive Lock; Y must be gone with its scene.
        ASSERT_EQ(Scenes::LiveObjectCount(), 2);
    }
    Assets::UnloadUnused();
    // Hall is still open here, yet the count must be back at its starting value.
    EXPECT_EQ(Assets::LoadedCount(), loadedBefore);
}

TEST_F(ContentLoading, AssetsStayWhileAHandleReachesThem) {
    WriteContent("Tunes/A.json", R"({"type": "Tune", "tempo": 1, "next": "Tunes/B"})");
    WriteContent("Tunes/B.json", R"({"type": "Tune", "tempo": 2, "next": {"tempo": 3}})");
    WriteContent("Tunes/C.json", R"({"type": "Tune"})");
    WriteContent("Tunes/Order.json", R"(["C"])");
    const Ref<Tune> first = Assets::Load<Tune>("Tunes/A");
    // This handle points at a component deep inside the template, and that alone must keep the
    // whole Door asset loaded through UnloadUnused.
    const Ref<Probe> lock = Assets::Load<SceneObject>("Door")->Child(0)->Get<Probe>();
    Assets::UnloadUnused();
    EXPECT_TRUE(lock);
    EXPECT_EQ(first->next->next->tempo, 3);
    // Order.json puts C first; A and B, which it doesn't mention, follow. The list holds the same
    // assets that the handles point at, not further copies.
    EXPECT_THAT(Assets::LoadAll<Tune>("Tunes"), ElementsAre(Assets::Load<Tune>("Tunes/C"), first, first->next));

    const Ref<Tune> copy = Assets::Copy(first);
    // Release removes the asset even though a handle exists, and the handle turns empty. The copy
    // is independent and still reaches B.
    Assets::Release("Tunes/A");
    EXPECT_FALSE(first);
    EXPECT_EQ(copy->next->name, "B");
}

TEST_F(ContentLoading, NoPathLeadsOutOfTheContent) {
    EXPECT_FALSE(Assets::Load<TextAsset>("../content/Door.json"));
    EXPECT_FALSE(Assets::Load<TextAsset>("/etc/passwd"));
    EXPECT_EQ(TakeErrors().size(), 2);
}
