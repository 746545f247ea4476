#include "engine/render/DrawnTest.h"

#include "engine/assets/Assets.h"
#include "engine/assets/Content.h"
#include "engine/device/Device.h"
#include "engine/device/Screen.h"
#include "engine/input/InputFeed.h"
#include "engine/render/Atmosphere.h"
#include "engine/render/Debug.h"
#include "engine/render/LevelsOfDetail.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/Particles.h"
#include "engine/render/ProjectedShadow.h"
#include "engine/render/ShadeReceiver.h"
#include "engine/render/SkinnedRenderer.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/render/Surface.h"
#include "engine/render/TrailRenderer.h"

#include <numeric>

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

namespace {

using Pictures = DrawnTest;

struct Mirror : Component {
    void OnBeforeRender() override { Render::invertCulling = true; }
    void OnAfterRender() override { Render::invertCulling = false; }
};

struct Surveyor : Component {
    int presses = 0;

    void OnDrawDebug() override {
        Debug::Line({-9, 0, 4}, {9, 0, 4}, Color::green);
        Debug::Label({0, 300}, "Here");
        presses += Debug::Button({0, 0, 200, 50}, "Again");
    }
};

Ref<Sprite> WhiteSprite() {
    const Ref<Sprite> sprite = Sprite::Create(Texture::Create(1, 1, std::array{Color32{}}));
    sprite->pixelsPerUnit = 0.5f;
    return sprite;
}

TEST_F(Pictures, FacesAreSeenFromTheFrontHoweverTheyAreMirrored) {
    const Ref<MeshRenderer> square = PlaceSquare({2, 2, 4});
    EXPECT_THAT(NextAt(0.75f, 0.75f), LooksLike(Color::red));
    square->transform->SetLocalEuler({0, 180, 0});
    EXPECT_THAT(NextAt(0.75f, 0.75f), LooksLike(Color::black));
    square->transform->SetLocalPose({2, 2, 4}, {}, {-1, 1, 1});
    EXPECT_THAT(NextAt(0.75f, 0.75f), LooksLike(Color::red));

    camera->SetProjection(camera->Projection() * Matrix::Scaling({-1, 1, 1}));
    EXPECT_THAT(NextAt(0.25f, 0.75f), LooksLike(Color::black));
    camera->object->Add<Mirror>();
    EXPECT_THAT(NextAt(0.25f, 0.75f), LooksLike(Color::red));
}

TEST_F(Pictures, AreTheSameFarFromTheOrigin) {
    const Ref<MeshRenderer> square = PlaceSquare({0.5f, 0, 3});
    square->transform->SetLocalEuler({20, 30, 40});
    camera->transform->SetLocalEuler({3, 7, 0});
    Frames();
    const Picture atOrigin = Render::LastPicture();

    for (const Ref<Transform>& each : {square->transform, camera->transform})
        each->SetPosition(each->Position() + Vec3{500'000, -500'000, 500'000});
    Frames();
    EXPECT_TRUE(Render::LastPicture().pixels == atOrigin.pixels);
}

TEST_F(Pictures, TransparentThingsGoByOrderThenFromBackToFront) {
    const auto place = [](float z, Color color) {
        const Ref<SpriteRenderer> renderer = Make<SpriteRenderer>();
        renderer->sprite = WhiteSprite();
        renderer->color = color.WithAlpha(0.5f);
        renderer->transform->SetPosition({0, 0, z});
        return renderer;
    };
    place(3, Color::red);
    const Ref<SpriteRenderer> further = place(4, Color::green);
    EXPECT_THAT(NextAt(), LooksLike(Color{0.5f, 0.25f, 0}));
    further->order = 1;
    EXPECT_THAT(NextAt(), LooksLike(Color{0.25f, 0.5f, 0}));
    PlaceSquare({0, 0, 3.5f}, Color::blue);
    EXPECT_THAT(NextAt(), LooksLike(Color{0.5f, 0, 0.5f}));
}

TEST_F(Pictures, TexturesStandUprightUnderLightMapAndHaze) {
    const Picture flag{1, 4, {Color::red, Color::red, Color::white, Color::white}};
    WriteContent("Flag.png", "");
    ASSERT_TRUE(flag.SavePng(Content::Locate("Flag.png")));
    const Ref<MeshRenderer> square = PlaceSquare({0, 0, 1}, Color::white);
    square->shared[0]->Set("_MainTex", Assets::Load<Texture>("Flag.png"));
    EXPECT_THAT(NextAt(0.5f, 0.25f), LooksLike(Color::red));
    square->shared[0]->SetOffset("_MainTex", {0, 0.5f});
    EXPECT_THAT(NextAt(0.5f, 0.25f), LooksLike(Color::white));

    const Ref<Atmosphere> air = Make<Atmosphere>();
    air->lightMaps = {Texture::Create(1, 1, std::array{Color32{128, 64, 0}})};
    square->lightMap = 0;
    EXPECT_THAT(NextAt(0.5f, 0.25f), LooksLike(Color{1, 0.5f, 0}));
    air->hazeColor = Color::blue;
    air->hazeStart = 0;
    air->hazeEnd = 2;
    EXPECT_THAT(NextAt(0.5f, 0.25f), LooksLike(Color{0.5f, 0.25f, 0.5f}));
}

TEST_F(Pictures, CamerasDrawByOrderIntoTheirViewportsAndTargets) {
    const Ref<Camera> inset = Make<Camera>();
    inset->clear = Camera::Clear::Color;
    inset->background = Color::green;
    inset->viewport = {0.5f, 0, 0.5f, 0.5f};
    inset->order = -1;
    EXPECT_THAT(NextAt(0.75f, 0.25f), LooksLike(Color::black));
    inset->order = 1;
    EXPECT_THAT(NextAt(0.75f, 0.25f), LooksLike(Color::green));
    EXPECT_THAT(At(0.25f, 0.25f), LooksLike(Color::black));

    inset->SetEnabled(false);
    inset->viewport = {0, 0, 1, 1};
    inset->target = RenderTexture::Create(30, 20, true, true);
    inset->Render();
    PlaceSquare({0, 0, 2}, Color::white)->shared[0]->Set("_MainTex", inset->target);
    EXPECT_THAT(NextAt(), LooksLike(Color::green));
    inset->target->Release();
    EXPECT_TRUE(inset->target->IsLost());
    inset->Render();
    EXPECT_FALSE(inset->target->IsLost());
}

TEST_F(Pictures, OnTexturesAreDrawnWhileTheWindowIsHidden) {
    PlaceSquare({0, 0, 2});
    camera->target = RenderTexture::Create(1, 1);
    Device::HideForGood();
    camera->Render();
    EXPECT_THAT(camera->target->SurfaceToDrawOn().Read().At(0, 0), LooksLike(Color::red));
}

TEST_F(Pictures, FarThingsAreCoarserAndThenLeftOut) {
    const Ref<MeshRenderer> fine = PlaceSquare({0, 0, 4}), coarse = PlaceSquare({0, 0, 4}, Color::blue);
    fine->object->Add<LevelsOfDetail>()->levels = {{0.2f, {fine}}, {0.1f, {coarse}}};
    for (const auto& [distance, color] : {std::pair{4.9f, Color::red}, {5.1f, Color::blue}, {10.1f, Color::black}}) {
        camera->transform->SetPosition({0, 0, 4 - distance});
        EXPECT_THAT(NextAt(), LooksLike(color)) << distance;
    }
}

TEST_F(Pictures, OnlyTheSeenPiecesOfALargeMeshAreDrawn) {
    std::vector<MeshPart> parts;
    for (int i = -2000; i < 2000; ++i)
        parts.push_back({MakeSquare(), 0, Matrix::From({2.0f * i, 0, 0})});
    PlaceSquare({0, 0, 4})->mesh = Mesh::Merge(parts, true, true);
    Frames();
    EXPECT_LT(Render::LastCounts().triangles, 600);
    for (const float x : {0.02f, 0.5f, 0.98f})
        EXPECT_THAT(At(x), LooksLike(Color::red));
}

TEST_F(Pictures, ASkinFollowsItsBones) {
    const Ref<MeshRenderer> pattern = PlaceSquare({0, 0, -9});
    const Ref<SkinnedRenderer> skin = Make<SkinnedRenderer>();
    skin->shared = pattern->shared;
    skin->mesh = pattern->mesh;
    skin->mesh->weights = std::vector(4, BoneWeights{{0, 1, 2}, {0.25f, 0.25f, 0.5f}});
    skin->mesh->bindPoses.resize(3);
    skin->localBounds = Box::Around({}, Vec3::one * 20);
    for (const Vec3 position : {Vec3{3, 3, 4}, {3, -3, 4}, {-9, 0, 4}}) {
        skin->bones.push_back(SceneObject::CreateEmpty("Bone"));
        skin->bones.back()->transform->SetPosition(position);
    }
    for (const auto& [influences, centre] : {std::pair{1, Vec3{3, 3, 4}}, {2, {3, 0, 4}}, {4, {-3, 0, 4}}}) {
        skin->influences = influences;
        const Vec3 point = camera->WorldToViewport(centre);
        EXPECT_THAT(NextAt(point.x, point.y), LooksLike(Color::red)) << influences;
        EXPECT_THAT(skin->Bake()->bounds.Centre(), IsAt(centre));
    }
}

TEST_F(Pictures, AShadowLiesOnItsTargetsOnly) {
    const Ref<MeshRenderer> wall = PlaceSquare({0, 0, 1}, Color::white);
    const Ref<ProjectedShadow> shadow = Make<ProjectedShadow>();
    shadow->sprite = WhiteSprite();
    shadow->size = 0.25f;
    shadow->aspect = 3;
    EXPECT_THAT(NextAt(), LooksLike(Color::white));
    shadow->AddTarget(wall);
    EXPECT_THAT(NextAt(0.8f, 0.5f), LooksLike(Color::grey));
    EXPECT_THAT(At(0.5f, 0.8f), LooksLike(Color::white));
    shadow->RemoveTarget(wall);
    EXPECT_THAT(NextAt(), LooksLike(Color::white));
}

TEST_F(Pictures, WhatMovesIntoABakedShadowLosesTheSun) {
    WritePicture("Light.png", {2, 1, {Color32{140, 134, 124}, Color32{78, 88, 110}}});
    const Ref<MeshRenderer> ground = PlaceSquare({0, -2, 2});
    ground->transform->SetEuler({90, 0, 0});
    ground->shared[0]->Set("_LightMap", Assets::Load<Texture>("Light.png"));
    const Ref<MeshRenderer> cart = PlaceSquare({0, 0, 2}, Color::grey);
    cart->shared[0]->SetShader(Shader::Find("Standard"));
    cart->mesh->normals = std::vector(4, Vec3::up);
    cart->object->Add<ShadeReceiver>();

    const Color shade = Atmosphere::Current().skyLight * 0.5f;
    const auto settledAt = [&](float x) {
        cart->transform->SetPosition({x, 0, 2});
        Frames(10);
        return At(0.5f + x / 4);
    };
    EXPECT_THAT(settledAt(-0.5f), Not(LooksLike(shade)));
    EXPECT_THAT(settledAt(0.5f), LooksLike(shade));
    EXPECT_THAT(settledAt(1.5f), Not(LooksLike(shade)));
    ground->transform->SetLocalScale({-1, 1, 1});
    EXPECT_THAT(settledAt(-0.5f), LooksLike(shade));
}

TEST_F(Pictures, AThingOfHalfItsDensityCoversHalfOfWhatLiesBehind) {
    PlaceSquare({0, 0, 0.5f})->density = 0.5f;
    Frames();
    const std::vector<Color32>& pixels = Render::LastPicture().pixels;
    const double red = std::accumulate(pixels.begin(), pixels.end(), 0.0,
                                       [](double sum, Color32 pixel) { return sum + pixel.r / 255.0; });
    EXPECT_NEAR(red / std::ssize(pixels), 0.5, 0.02);
}

TEST_F(Pictures, LinesTrailsAndParticlesAreWhereTheyShouldBe) {
    const Ref<LineRenderer> line = Make<LineRenderer>();
    line->points = {{-3, 2, 4}, {3, 2, 4}};
    line->startWidth = line->endWidth = 1;

    const Ref<Particles> thrown = Make<Particles>();
    thrown->material = Material::Create(Shader::Find("Particle"));
    thrown->OnFieldsRead();
    thrown->gravity = 16;
    thrown->Emit({.position = Vec3{-2, 0, 4}, .velocity = Vec3{8, 0, 0}, .lifetime = 0.6f, .size = 0.6f}, 1);

    const Ref<TrailRenderer> trail = Make<TrailRenderer>();
    trail->startWidth = trail->endWidth = 1;
    for (int frame = 0; frame < 25; ++frame) {
        trail->transform->SetPosition({frame * 0.25f - 3, 0, 4});
        trail->emitting = std::abs(frame - 12) > 3;
        Frames();
    }
    for (const Vec2 covered : {Vec2{0.5f, 0.75f}, {0.25f, 0.5f}, {0.75f, 0.5f}, {0.75f, 0.25f}})
        EXPECT_THAT(At(covered.x, covered.y), LooksLike(Color::white)) << covered.x << ", " << covered.y;
    EXPECT_THAT(At(), LooksLike(Color::black)) << "the trail's gap";

    line->Destroy();
    Frames(51);
    EXPECT_EQ(Render::LastCounts().triangles, 0);
}

TEST_F(Pictures, AParticleThatFillsTheViewFadesUnlessItLiesOnTheGround) {
    const Ref<Particles> wave = Make<Particles>();
    wave->material = Material::Create(Shader::Find("Particle"));
    wave->OnFieldsRead();
    wave->Emit({.position = Vec3{0, -1, 4}, .size = 20}, 1);
    Frames();
    EXPECT_THAT(At(0.5f, 0.3f), LooksLike(Color::black));

    wave->facing = Particles::Facing::Ground;
    Frames();
    EXPECT_THAT(At(0.5f, 0.3f), LooksLike(Color::white));
}

TEST_F(Pictures, ShadersCanReadTheDepthAndBrokenOnesAreToldOnce) {
    const std::string start = "#pragma blend Alpha\n#include \"Common.inc\"\n#ifdef VERTEX\n"
                              "void main() { gl_Position = OnScreen(WorldPosition()); }\n#else\n";
    WriteContent("Shaders/Depth.glsl",
                 start + "void main() { fragment = vec4(texelFetch(cameraDepth, ivec2(32), 0).rrr, 1); }\n#endif");
    WriteContent("Shaders/Broken.glsl", start + "void main() { nonsense; }\n#endif");
    camera->depthTexture = true;
    camera->near = 1;
    PlaceSquare({0, 0, 2});
    const Ref<Material> glass = PlaceSquare({0, 0, 1.5f})->shared[0];
    glass->SetShader(Shader::Find("Depth"));
    EXPECT_THAT(NextAt(), LooksLike(Color::grey));

    glass->SetShader(Shader::Find("Broken"));
    Frames(3);
    EXPECT_THAT(At(), LooksLike(Color::red));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("The shader Broken can't be compiled")));
}

TEST_F(Pictures, ARehearsalDrawsWhatIsHiddenOnceAndUnseen) {
    const Ref<MeshRenderer> square = PlaceSquare({0, 0, 2});
    square->object->SetActive(false);
    SceneObject::CreateEmpty("Sparks", square->object)->Add<Particles>()->overlay = true;
    Render::Rehearse(*square->object);
    EXPECT_THAT(NextAt(), LooksLike(Color::black));
    EXPECT_EQ(Render::LastCounts().triangles, 3);
    Frames();
    EXPECT_EQ(Render::LastCounts().triangles, 0);
}

TEST_F(Pictures, ARehearsalMayTakeSeveralFramesInWhichTheCamerasRest) {
    PlaceSquare({0, 0, 2});
    const Ref<SceneObject> props = SceneObject::CreateEmpty("Props");
    for (int i = 0; i < 9; ++i)
        PlaceSquare({0, 0, 1}, Color::blue)->object->SetParent(props);
    props->SetActive(false);
    Render::Rehearse(*props);
    for (int frame = 0; frame < 2; ++frame) {
        EXPECT_FALSE(Render::GoOnRehearsing(0));
        EXPECT_THAT(NextAt(), LooksLike(Color::black));
    }
    EXPECT_TRUE(Render::GoOnRehearsing(0));
    EXPECT_THAT(NextAt(), LooksLike(Color::red));

    // Whoever began it may be gone before the end.
    Render::Rehearse(*props);
    EXPECT_FALSE(Render::GoOnRehearsing(0));
    Frames();
    EXPECT_THAT(NextAt(), LooksLike(Color::red));
}

TEST_F(Pictures, DebugAidsLastOneFrame) {
    Screen::SetResolution(400, 400);
    camera->background = Color::white;
    const Ref<Surveyor> surveyor = Make<Surveyor>();
    Debug::shown = true;
    Input::BeginTouch(0, {20, 20});
    Frames(2);
    EXPECT_EQ(surveyor->presses, 1);
    EXPECT_THAT(Render::LastPicture().At(200, 200), LooksLike(Color::green));
    EXPECT_THAT(Render::LastPicture().At(5, 5), LooksLike(Color{0.4f, 0.4f, 0.4f}));

    surveyor->SetEnabled(false);
    Frames();
    EXPECT_EQ(Render::LastCounts().triangles, 0);
    Debug::shown = false;
}

TEST_F(Pictures, ThatWereReleasedComeBackWhenTheyAreDrawn) {
    WritePicture("Red.png", {1, 1, {Color::red}});
    const Ref<MeshRenderer> square = PlaceSquare({0, 0, 2}, Color::white);
    square->shared[0]->Set("_MainTex", Assets::Load<Texture>("Red.png"));
    EXPECT_THAT(NextAt(), LooksLike(Color::red));

    square->object->SetActive(false);
    Frames(4);
    WritePicture("Red.png", {1, 1, {Color::blue}}); // Which shows that it is read again.
    Texture::ReleaseUndrawn(2);
    square->object->SetActive(true);
    EXPECT_THAT(NextAt(), LooksLike(Color::blue));
    Texture::ReleaseUndrawn(2);
    WritePicture("Red.png", {1, 1, {Color::red}});
    EXPECT_THAT(NextAt(), LooksLike(Color::blue));
}

TEST_F(Pictures, TexturesAboveTheLimitAreHalvedButKeepTheirSize) {
    WritePicture("Halves.png", {2, 1, {Color::red, Color::blue}});
    Screen::SetTextureSizeLimit(1);
    const Ref<Texture> texture = Assets::Load<Texture>("Halves.png");
    PlaceSquare({0, 0, 1}, Color::white)->shared[0]->Set("_MainTex", texture);
    EXPECT_THAT(NextAt(0.25f), LooksLike(Color{0.5f, 0, 0.5f}));
    EXPECT_EQ(texture->Width(), 2);
}

TEST_F(Pictures, FollowTheResolution) {
    int told = 0;
    Screen::resized.Add(this, [&] { ++told; });
    Screen::SetResolution(100, 40);
    Frames();
    EXPECT_EQ(told, 1);
    EXPECT_EQ(Render::LastPicture().width, 100);
    EXPECT_FLOAT_EQ(camera->Aspect(), 2.5f);
    EXPECT_GT(Screen::SafeArea().x, 0);
}

} // namespace
