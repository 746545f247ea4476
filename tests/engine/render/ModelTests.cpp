#include "engine/render/DrawnTest.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/assets/Assets.h"
#include "engine/render/SkinnedRenderer.h"

using testing::AllOf;
using testing::ContainsRegex;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

namespace {

// One triangle that faces +z, bound to the bone "Arm", which a clip turns by a quarter about y.
constexpr std::string_view document = R"({"scenes": [{"nodes": [0, 1]}],
 "nodes": [{"name": "Skin", "mesh": 0, "skin": 0, "extras": {"lightMap": 2}}, {"name": "Arm", "translation": [1, 2, 3]}],
 "meshes": [{"name": "Sail", "primitives": [{"attributes": {"POSITION": 0, "JOINTS_0": 1, "WEIGHTS_0": 2}, "material": 0}]}],
 "materials": [{"name": "Cloth", "pbrMetallicRoughness": {"baseColorFactor": [0.214, 0, 1, 1]}}],
 "skins": [{"joints": [1]}],
 "animations": [{"name": "Turn", "channels": [{"sampler": 0, "target": {"node": 1, "path": "rotation"}}],
                 "samplers": [{"input": 3, "output": 4}]}],
 "accessors": [{"bufferView": 0, "componentType": 5126, "type": "VEC3", "count": 3},
               {"bufferView": 0, "componentType": 5121, "type": "VEC4", "count": 3},
               {"bufferView": 0, "componentType": 5126, "type": "VEC4", "count": 3, "byteOffset": 36},
               {"bufferView": 0, "componentType": 5126, "type": "SCALAR", "count": 2, "byteOffset": 84},
               {"bufferView": 0, "componentType": 5126, "type": "VEC4", "count": 2, "byteOffset": 92}],
 "bufferViews": [{"byteLength": 124}]})";
constexpr float numbers[] = {0, 0, 0, 1, 0, 0, 0, 1, 0, 1, 0, 0, 0,       1, 0,      0,
                             0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 1, 0, 0.7071f, 0, 0.7071f};

std::string Number(std::size_t value) {
    const auto number = static_cast<std::uint32_t>(value);
    return {reinterpret_cast<const char*>(&number), sizeof number};
}

std::string ModelWith(std::string_view from = "", std::string_view to = "") {
    std::string json(document);
    json.replace(json.find(from), from.size(), to);
    const std::string binary(reinterpret_cast<const char*>(numbers), sizeof numbers);
    const std::string chunks = Number(json.size()) + "JSON" + json + Number(binary.size()) + "BIN" + '\0' + binary;
    return "glTF" + Number(2) + Number(chunks.size() + 12) + chunks;
}

using Models = EngineTest;

TEST_F(Models, BecomeTemplatesInTheGamesAxes) {
    WriteContent("Boat.glb", ModelWith());
    const Ref<SceneObject> boat =
        CreateFromJson(R"({"use": "Boat.glb", "components": [{"type": "ClipPlayer", "clips": ["Boat.glb#Turn"]}]})");
    const Ref<SkinnedRenderer> skin = boat->InChildren<SkinnedRenderer>();
    EXPECT_EQ(skin->lightMap, 2);
    EXPECT_EQ(skin->shared.at(0)->name, "Cloth");
    EXPECT_THAT(skin->shared[0]->Get<Color>("_Color"), LooksLike(Color{0.5f, 0, 1}));
    EXPECT_THAT(skin->Bake()->positions.at(1), IsAt(Vec3{-2, 2, 3}));

    const auto corner = [&](int index) { return skin->mesh->positions[skin->mesh->triangles.at(0).at(index)]; };
    EXPECT_THAT(Cross(corner(1) - corner(0), corner(2) - corner(0)), IsAt(Vec3::forward));

    Frames(60);
    EXPECT_THAT(skin->Bake()->positions.at(1), IsAt(Vec3{-1, 2, 2}));
    EXPECT_FALSE(boat->Get<ClipPlayer>()->IsPlaying());
}

TEST_F(Models, PreferTheContentsMaterialOfTheSameName) {
    WriteContent("Boat.glb", ModelWith());
    WriteContent("Materials/Cloth.json", R"({"shader": "Unlit"})");
    EXPECT_EQ(Assets::Load<SceneObject>("Boat.glb")->InChildren<Renderer>()->shared.at(0),
              Assets::Load<Material>("Materials/Cloth"));
}

TEST_F(Models, BrokenOnesGiveOneErrorThatNamesThem) {
    const std::pair<std::string, const char*> cases[] = {
        {"", "no binary glTF"},
        {ModelWith().substr(0, 100), "ends before"},
        {ModelWith(R"("byteLength": 124)", R"("byteLength": 125)"), "ends before"},
        {ModelWith(R"("VEC3", "count": 3)", R"("VEC3", "count": 4000000000)"), "ends before"},
        {ModelWith(R"("VEC3", "count": 3)", R"("VEC3", "count": 4)"), "3 values for 4 vertices"},
        {ModelWith(R"("material": 0)", R"("indices": 9)"), "has no entry 9"},
        {ModelWith(R"("material": 0)", R"("indices": 3)"), "no unsigned whole numbers"},
        {ModelWith(R"("name": "Arm")", R"("children": [1])"), "no tree"},
    };
    for (const auto& [bytes, named] : cases) {
        Assets::ReleaseAll();
        WriteContent("Broken.glb", bytes);
        EXPECT_FALSE(Assets::Load<SceneObject>("Broken.glb"));
        EXPECT_THAT(TakeErrors(), ElementsAre(AllOf(HasSubstr("Broken.glb"), Not(ContainsRegex("Broken.*Broken")),
                                                    HasSubstr(named))));
    }
}

} // namespace
