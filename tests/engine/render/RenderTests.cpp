#include "engine/render/DrawnTest.h"

#include "engine/assets/Assets.h"
#include "engine/device/Device.h"
#include "engine/render/Particles.h"
#include "support/Allocations.h"

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

using Cameras = EngineTest;
using Materials = EngineTest;
using Meshes = EngineTest;
using ParticleSystems = EngineTest;
using Devices = EngineTest;

struct Lookout : Component {
    std::string heard;

    void OnVisible() override { heard += '+'; }
    void OnInvisible() override { heard += '-'; }
};

TEST_F(Cameras, TurnPointsIntoPixelsAndBack) {
    const Ref<Camera> camera = Make<Camera>();
    camera->transform->SetPose({10, 0, 0}, Quat::FromEuler(0, 90, 0));
    camera->fieldOfView = 90;
    camera->viewport = {0.5f, 0, 0.5f, 1};
    const Vec3 point{14, 2, -1};
    for (const auto& [orthographic, pixel] : {std::pair{false, Vec3{1050, 540, 4}}, {true, {1032, 504, 4}}}) {
        camera->orthographic = orthographic;
        EXPECT_THAT(camera->WorldToScreen(point), IsAt(pixel));
        EXPECT_THAT(camera->ScreenToWorld(pixel), IsAt(point));
        const Line ray = camera->ScreenRay(pixel.XY());
        EXPECT_THAT(ray.At(Distance(ray.origin, point)), IsAt(point));
    }
}

TEST_F(Cameras, LoseNothingAtTheSidesOfANarrowScreen) {
    const Ref<Camera> camera = Make<Camera>();
    camera->fieldOfView = 90;
    camera->narrowestAspect = 2;
    for (const auto& [aspect, x] : {std::pair{4.0f, 0.625f}, {2.0f, 0.75f}, {1.0f, 0.75f}}) {
        camera->SetAspect(aspect);
        EXPECT_FLOAT_EQ(camera->WorldToViewport({1, 0, 1}).x, x);
    }
}

TEST_F(Cameras, TellWhatTheySeeThoughNothingIsDrawn) {
    const Ref<MeshRenderer> square = PlaceSquare({0, 0, 50});
    const Ref<Lookout> lookout = square->object->Add<Lookout>();
    const Ref<Camera> first = Make<Camera>(), second = Make<Camera>();
    const std::pair<Function<void()>, const char*> steps[] = {
        {[] {}, "+"},
        {[&] { first->transform->SetEuler({0, 180, 0}); }, ""},
        {[&] { second->layerDistance[0] = 40; }, "-"},
        {[&] { second->layerDistance[0] = 0; }, "+"},
        {[&] { second->sees = LayerMask::none; }, "-"},
        {[&] { first->transform->SetEuler({}); }, "+"},
        {[&] { square->SetEnabled(false); }, "-"},
    };
    for (const auto& [change, heard] : steps) {
        change();
        Frames(2);
        EXPECT_EQ(std::exchange(lookout->heard, ""), heard);
    }
}

TEST_F(Materials, AnOwnCopyKeepsItsNameAndLeavesTheOthersAlone) {
    WriteContent("Materials/Gold.json", R"({"type": "Material", "properties": {"_Color": "#FF0000"}})");
    const Ref<Material> gold = Assets::Load<Material>("Materials/Gold");
    const Ref<MeshRenderer> renderer = Make<MeshRenderer>();
    renderer->shared = {gold};

    const Ref<Material> own = renderer->Own();
    own->Set("_Color", Color::blue);
    own->Set("_Unheard", 3.0f);
    EXPECT_EQ(renderer->Own(), own);
    EXPECT_EQ(own->name, "Gold");
    EXPECT_EQ(own->Get<float>("_Unheard"), 0);
    EXPECT_EQ(gold->Get<Color>("_Color"), Color::red);

    own->SetShader(Shader::Find("Particle"));
    EXPECT_EQ(own->Get<Color>("_Color"), Color::blue);
    renderer->shared[0] = gold;
    EXPECT_NE(renderer->Own(), gold);
    EXPECT_FALSE(Shader::Find("Unheard"));
}

TEST_F(Materials, FaultsNameFileAndField) {
    const std::pair<const char*, const char*> cases[] = {
        {R"({"shader": "Gone"})", "Gone"},
        {R"({"properties": {"_Colour": "#FFFFFF"}})", "properties._Colour"},
        {R"({"properties": {"_MainTex": "Gone.png"}})", "Gone.png"},
        {R"({"properties": {"_Gloss": "much"}})", "properties._Gloss"},
    };
    for (const auto& [text, named] : cases) {
        WriteContent("Materials/Broken.json", text);
        EXPECT_FALSE(Assets::Load<Material>("Materials/Broken"));
        EXPECT_THAT(TakeErrors(), ElementsAre(AllOf(HasSubstr("Materials/Broken.json"), HasSubstr(named))));
    }
}

TEST_F(Meshes, MergingKeepsOrderFacingAndAbsentChannels) {
    const Ref<Mesh> plain = MakeSquare(), colored = MakeSquare();
    colored->colors = std::vector<Color32>(4, Color::red);
    colored->triangles.push_back({3, 1, 2});
    const MeshPart parts[] = {{plain}, {colored, 1, Matrix::From({0, 0, 5}, {}, {-1, 1, 1})}};

    const Ref<Mesh> merged = Mesh::Merge(parts, false, true);
    EXPECT_THAT(merged->triangles, ElementsAre(plain->triangles[0], ElementsAre(6, 5, 4)));
    EXPECT_THAT(merged->positions.at(4), IsAt(Vec3{1, 1, 5}));
    EXPECT_EQ(merged->colors->at(3), Color32{});
    EXPECT_EQ(merged->colors->at(4), Color32(Color::red));
    EXPECT_FALSE(merged->normals);

    const Ref<Mesh> inPlace = Mesh::Merge(parts, true, false);
    EXPECT_THAT(inPlace->triangles, ElementsAre(ElementsAre(0, 1, 2, 0, 2, 3, 6, 4, 5)));
    EXPECT_EQ(inPlace->bounds.max.z, 0);
}

TEST_F(ParticleSystems, EmitWhatTheirSettingsSay) {
    struct Case {
        const char* fields;
        int frames, count;
        bool anyAlive;
    };
    const Case cases[] = {
        {R"("rate": 100)", 25, 50, true},
        {R"("rate": 100)", 200, 100, true},
        {R"("rate": 100, "prewarm": true)", 0, 100, true},
        {R"("rate": 100, "limit": 30)", 25, 30, true},
        {R"("rate": 100, "playOnEnable": false)", 25, 0, false},
        {R"("rate": 100, "looping": false, "duration": 0.25)", 40, 25, true},
        {R"("rate": 100, "looping": false, "duration": 0.25)", 70, 0, false},
        {R"("bursts": [{"at": 0, "count": 7}], "duration": 0.25, "lifetime": [9, 9])", 55, 35, true},
        {R"("bursts": [{"at": 0.5, "count": 7}], "looping": false)", 10, 0, true},
    };
    for (const Case& each : cases) {
        const Ref<Particles> system =
            CreateFromJson(std::string(R"({"components": [{"type": "Particles", )") + each.fields + "}]}")
                ->Get<Particles>();
        Frames(each.frames);
        EXPECT_NEAR(system->Count(), each.count, 1) << each.fields;
        EXPECT_EQ(system->AnyAlive(), each.anyAlive) << each.fields;
    }
}

TEST_F(ParticleSystems, TakeThoseBelowAlongAndAllocateNothing) {
    const Ref<Particles> top = Make<Particles>();
    const Ref<Particles> below = SceneObject::CreateEmpty("Below", top->object)->Add<Particles>();
    below->rate = 50;
    Frames(60);
    EXPECT_EQ(AllocationsDuring([] { Frames(100); }), 0);

    const int count = below->Count();
    top->Pause();
    Frames(100);
    EXPECT_EQ(below->Count(), count);
    top->Play();
    EXPECT_TRUE(below->IsPlaying());
    top->Stop();
    Frames(25);
    EXPECT_FALSE(below->IsPlaying());
    EXPECT_NEAR(below->Count(), count / 2, 1);
    EXPECT_TRUE(top->AnyAlive());
    top->Clear();
    EXPECT_FALSE(top->AnyAlive());

    below->Emit({.lifetime = 5}, 3);
    Frames(200);
    EXPECT_EQ(below->Count(), 3);
}

TEST_F(Devices, OpenNothingButWebAndMailAddresses) {
    for (const char* url : {"file:///etc/passwd", "--help", "/bin/sh", ""}) {
        EXPECT_FALSE(Device::OpenUrl(url));
        EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("no web or mail address")));
    }
}

} // namespace
