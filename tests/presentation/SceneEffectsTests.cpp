/*
 * Checks scenery that changes by itself or with the camera, such as switches, skies, bolts, water
 * and decorations, and then the tools for building tracks. Components are made alone or from a
 * short JSON scene, and frames are run at fifty a second so that results can be worked out by
 * hand. A few tests need a loaded track or the scene for rays.
 */
#include "backend/data/Shared.h"
#include "engine/assets/Assets.h"
#include "engine/base/Files.h"
#include "engine/interface/RectTransform.h"
#include "engine/render/Camera.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Picture.h"
#include "engine/time/Time.h"
#include "kart/track/tools/RaycastTest.h"
#include "kart/track/tools/TrackHelperTool.h"
#include "presentation/environment/GaussianBlur.h"
#include "presentation/environment/HighlightController.h"
#include "presentation/environment/TimedSwitch.h"
#include "presentation/lighting/LightPlacement.h"
#include "presentation/lighting/Skybox.h"
#include "presentation/lighting/SkyboxTrigger.h"
#include "race/core/RaceController.h"
#include "support/GameTest.h"
#include "support/TestRace.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

class SceneEffects : public GameTest {};

// A cycle is 10 seconds on and 5 off, with a warning 2 seconds before each change: at 8, 13 and
// 23. The indication is taken back just before the state changes, so "calm" stands ahead of "on"
// and "off".
TEST_F(SceneEffects, ATimedSwitchWarnsBeforeEachChangeAndBeginsAnewWithTheCountdown) {
    const Ref<TimedSwitch> timed = Make<TimedSwitch>();
    timed->onLength = 10;
    timed->offLength = 5;
    // Lets the switch run for about 2.5 seconds first. If the countdown did not begin the cycle
    // anew, the times below would be shifted by that much.
    Frames(123);
    const double begin = Time::Now();
    std::vector<std::string> heard;
    const auto note = [&](const char* what) {
        heard.push_back(fmt::format("{} {}", std::lround(Time::Now() - begin), what));
    };
    timed->OnIndication.Add(timed, [&](bool near) { note(near ? "warn" : "calm"); });
    timed->OnStateChanged.Add(timed, [&](bool on) { note(on ? "on" : "off"); });
    RaceController::OnCountdownStart.Raise();
    Frames(24 * 50);
    EXPECT_THAT(heard,
                ElementsAre("0 calm", "0 on", "8 warn", "10 calm", "10 off", "13 warn", "15 calm", "15 on", "23 warn"));
}

// Settings hold a far distance and whether the sky shows. Entering the cave puts it in place of
// the gorge, so leaving the gorge, even twice, changes nothing. Leaving the cave leads back to the
// defaults and not to the gorge.
TEST_F(SceneEffects, TheSkyTriggerThatWasEnteredLastCounts) {
    const Ref<SkyboxTriggerController> controller = Make<SkyboxTriggerController>();
    const Ref<Camera> camera = Make<Camera>();
    const Ref<SceneObject> sky = SceneObject::CreateEmpty("Sky");
    controller->defaultSettings = {900, true};
    controller->Set(sky, camera);
    const SkyboxTriggerSettings gorge{400, true}, cave{100, false};

    controller->TriggerEnter(gorge);
    controller->TriggerEnter(cave);
    controller->TriggerExit(gorge);
    controller->TriggerExit(gorge);
    EXPECT_EQ(camera->far, 100);
    EXPECT_FALSE(sky->ActiveSelf());
    controller->TriggerExit(cave);
    EXPECT_EQ(camera->far, 900);
    EXPECT_TRUE(sky->ActiveSelf());
}

// The toggle comes at the end of a round and the track is loaded again at the start of the next,
// so the choice must outlast a load. The second toggle puts the first choice back.
TEST_F(SceneEffects, EitherTheEngineOrTheSkysOwnMeshDrawsTheSky) {
    for (const bool byMesh : {false, true}) {
        TestRace::Load({.trackID = "Sunset_Canyon", .bots = 0});
        EXPECT_EQ(Scenes::FindFirst<SkyboxHandler>()->Get<MeshRenderer>()->Enabled(), byMesh);
        EXPECT_EQ(Camera::Main()->clear, byMesh ? Camera::Clear::Depth : Camera::Clear::Sky);
        SkyboxController::Instance()->ToggleSkyboxType();
    }
}

// A share of 0.5 of the far distance 1000 gives 500 for "props". Comparing the whole array shows
// that the unknown "moon" has not written into another layer.
TEST_F(SceneEffects, LayersAreCulledAtAShareOfTheFarDistanceAndUnknownOnesAreSkipped) {
    const Ref<SceneObject> object = CreateFromJson(R"({"components": [{"type": "Camera", "far": 1000},
        {"type": "LayerCullManager", "mainCamera": ".", "cullLayers": [{"layerName": "moon", "cullDistance": 0.1},
                                                                       {"layerName": "props", "cullDistance": 0.5}]}]})");
    Frames();
    std::array<float, 32> expected{};
    expected[Layer::Named("props").index] = 500;
    EXPECT_EQ(object->Get<Camera>()->layerDistance, expected);
}

// Five points over a length of 40 lie 10 apart, so the second has z 10 exactly and may stray by
// 0.8 at most in x and y. The shape holds for a further frame and has changed five frames later,
// so it is not drawn anew each frame.
TEST_F(SceneEffects, ABoltKeepsItsEndsAndStraysOnlySoFarBetweenThem) {
    const Ref<SceneObject> bolt = CreateFromJson(R"({"children": [{"name": "End", "position": [0, 0, 40]}],
        "components": [{"type": "LightningScript", "target": "End", "mat": "Materials/Effects/Lightning"}]})");
    Frames(2);
    const std::vector<Vec3> first = bolt->Get<LineRenderer>()->points;
    ASSERT_EQ(first.size(), 5u);
    EXPECT_EQ(first.front(), Vec3{});
    EXPECT_EQ(first.back(), (Vec3{0, 0, 40}));
    EXPECT_EQ(first[1].z, 10);
    EXPECT_LE(std::max(std::abs(first[1].x), std::abs(first[1].y)), 0.8f);
    Frames();
    EXPECT_EQ(bolt->Get<LineRenderer>()->points, first);
    Frames(5);
    EXPECT_NE(bolt->Get<LineRenderer>()->points, first);
}

// The water moves by an offset on its material. The loaded material must stay at zero, since other
// objects that share it would otherwise move along.
TEST_F(SceneEffects, AFallFlowsOnAMaterialOfItsOwn) {
    const Ref<SceneObject> fall = CreateFromJson(R"({"components": [
        {"type": "MeshRenderer", "shared": ["Materials/Track/RunningWater"]}, {"type": "FlowingWaterController"}]})");
    Frames(75);
    EXPECT_NEAR(fall->Get<MeshRenderer>()->shared.front()->Offset("_MainTex").y, 0.5f, 0.03f);
    EXPECT_EQ(Assets::Load<Material>("Materials/Track/RunningWater")->Offset("_MainTex"), Vec2{});
}

// The dates are set far apart so that the event is running and the switch alone decides. The
// decoration is made after the switch is set, once for each value.
TEST_F(SceneEffects, AnEventsDecorationIsOnlyThereWhileItRuns) {
    SharedSpecialEvents& events = Shared::sharedData().SpecialEvents;
    events.Events.front().StartDate = "2000-01-01T00:00:00Z";
    events.Events.front().EndDate = "2100-01-01T00:00:00Z";
    for (const bool enabled : {true, false}) {
        events.SpecialEventsEnabled = enabled;
        const Ref<SceneObject> decoration = CreateFromJson(
            R"({"components": [{"type": "SpecialEventObject", "specialEventId": "Summer", "visibleDuringFtue": true}]})");
        Frames();
        EXPECT_EQ(decoration->ActiveSelf(), enabled);
    }
}

// One cycle is 2 seconds of rest and 1 of crossing, so the 150 frames cover a whole one. The gleam
// rests at exactly -200 for about 100 of them, and its greatest place, beyond 200, shows that it
// passes the far end of the button.
TEST_F(SceneEffects, AGleamRestsBesideItsButtonAndThenCrossesAllOfIt) {
    const Ref<SceneObject> button = CreateFromJson(R"({"rect": {"sizeDelta": [200, 50]},
        "components": [{"type": "HighlightController", "highLightItem": "Gleam", "time": 1, "delay": 2}],
        "children": [{"name": "Gleam", "rect": {"sizeDelta": [20, 50]}}]})");
    const Ref<RectTransform> gleam = button->Get<HighlightController>()->highLightItem;
    Frames(2);
    std::vector<float> places;
    for (int frame = 0; frame < 3 * 50; ++frame, Frames())
        places.push_back(gleam->AnchoredPosition().x);
    EXPECT_NEAR(std::ranges::count(places, -200.0f), 2 * 50, 2);
    EXPECT_GT(std::ranges::max(places), 200);
}

// The weights across three pixels are about 0.274, 0.452 and 0.274. At an edge one of them falls
// outside and counts as nothing, which leaves 0.726 of 200, or 145. In a corner this happens in
// both directions: 0.726 times 0.726 of 200 is 105.
TEST_F(SceneEffects, ABlurKeepsAnEvenPictureAndFadesItsEdges) {
    const Picture grey{5, 5, std::vector<Color32>(25, {200, 200, 200})};
    const Picture blurred = GaussianBlur::Blur(grey, 3, 1);
    EXPECT_EQ(blurred.At(2, 2), grey.At(2, 2));
    EXPECT_NEAR(blurred.At(0, 2).r, 145, 1);
    EXPECT_NEAR(blurred.At(0, 0).r, 105, 1);
}

class TrackTools : public GameTest {};

// The smallest x is taken off and the result doubled, so x 1 to 5 becomes 0 to 8. Depth is turned
// over because y points down in SVG: with 2 as the largest, z 0 becomes 4 and z 2 becomes 0. The
// first file is read after both calls, and the second call has written to a name of its own.
TEST_F(TrackTools, AnOutlineIsWrittenUprightAndOverwritesNothing) {
    const Ref<TrackHelperTool> tool = Make<TrackHelperTool>();
    tool->folder = ScratchFolder() + "/maps";
    tool->scale = 2;
    tool->bPoints = {{{1, 0, 0}, {5, 0, 0}, {3, 0, 2}, {1, 0, 1}, {5, 0, 1}, {2, 0, 2}, {4, 0, 2}}};
    tool->CreateSVG();
    tool->CreateSVG();
    EXPECT_EQ(AsText(Files::Read(tool->folder + "/test.svg").value()),
              R"(<svg width="8" height="4" xmlns="http://www.w3.org/2000/svg"><path d="M0 4 C 0 2, 2 0, 4 0 )"
              R"(C 6 0, 8 2, 8 4 C 0 4, 8 4, 0 4 " stroke="black" fill="transparent"/> </svg>)");
    EXPECT_THAT(std::string(AsText(Files::Read(tool->folder + "/test(1).svg").value())), HasSubstr("M0 0 "));
}

// The width of 10 counts from the middle to an edge, so a gap of 1 puts probes at 9 and 11 on
// either side. Two samples with five probes each make ten. They lie at the start and halfway
// along, near z 50, and not at the end of the open spline.
TEST_F(TrackTools, LightIsMeasuredInTheMiddleOfTheRoadAndOnBothSidesOfItsEdges) {
    const Ref<LightProbePlacer> placer = CreateFromJson(R"({"components": [
        {"type": "SplineSampler", "points": [[0, 0, 0], [0, 0, 50], [0, 0, 100]], "loops": false},
        {"type": "LightProbePlacer", "trackSplines": ["."], "samples": 2, "trackWidth": 10, "trackEdgeGap": 1}]})")
                                             ->Get<LightProbePlacer>();
    placer->PlaceProbes();
    ASSERT_EQ(placer->probePositions.size(), 10u);
    std::vector<long> across;
    for (const Vec3 place : placer->probePositions)
        across.push_back(std::lround(place.x));
    EXPECT_THAT(across, ElementsAre(0, 9, 11, -9, -11, 0, 9, 11, -9, -11));
    EXPECT_NEAR(placer->probePositions.back().z, 50, 1);
}

// After two calls in a row the counter stands at 1001, which is 91 rows of eleven, the size of a
// row in the next test. Room must appear as the rays move on, and be gone again within 30 seconds.
TEST_F(TrackTools, RaysAreOnlyAddedWhileThereIsRoomBehindTheLastOnes) {
    ASSERT_TRUE(OpenScene("raycast_test"));
    const Ref<RaycastTest> test = Scenes::FindFirst<RaycastTest>();
    test->SpawnRaycasters();
    test->SpawnRaycasters();
    EXPECT_EQ(test->counter, 1001u);
    EXPECT_TRUE(RunUntil([&] { return test->CanSpawn(); }));
    EXPECT_NEAR(Scenes::FindFirst<Raycaster>()->sphere->Position().y, 0.25f, 0.01f);
    EXPECT_TRUE(RunUntil([&] { return !test->CanSpawn(); }, 30));
}

// Spawns a single row and starts it by hand. The row has eleven rays, and from the second to the
// last it spans 18 units.
TEST_F(TrackTools, SeenRaysSetOffInRowsAcrossTheRoad) {
    ASSERT_TRUE(OpenScene("raycast_test"));
    const Ref<RaycastTest> test = Scenes::FindFirst<RaycastTest>();
    test->Start(test->Spawn());
    Frames(3);
    const std::vector<Ref<Raycaster>> probes = Scenes::FindAll<Raycaster>();
    ASSERT_EQ(probes.size(), 11u);
    EXPECT_EQ(test->counter, 11u);
    EXPECT_NEAR(Distance(probes[1]->transform->Position(), probes.back()->transform->Position()), 18, 0.01f);
}

} // namespace
