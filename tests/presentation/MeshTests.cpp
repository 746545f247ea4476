/*
 * Checks the tools that merge, split and light meshes, and the image that a camera draws for the
 * interface. The merge and split tests build their input from one tiny mesh with two sub-meshes,
 * small enough to work out the results by hand. The others describe a small scene as JSON and look
 * at what its components make of it.
 */
#include "engine/assets/Assets.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "presentation/meshes/CombinedLightMaps.h"
#include "presentation/meshes/MaterialSafeMeshCombine.h"
#include "presentation/meshes/MeshExtension.h"
#include "presentation/meshes/RenderImage.h"
#include "support/GameTest.h"

namespace {

class Meshes : public GameTest {
protected:
    /// A triangle for each sub-mesh, the second with its corners in falling order.
    static Ref<Mesh> TwoTriangles() {
        const Ref<Mesh> mesh = MakeLinked<Mesh>();
        // The two triangles share corners 1 and 2, so a sub-mesh cannot be cut out without
        // renumbering its corners.
        mesh->positions = {{0, 0, 0}, {0, 1, 0}, {1, 0, 0}, {1, 1, 0}};
        mesh->triangles = {{0, 1, 2}, {3, 2, 1}};
        return mesh;
    }

    // Makes a new material for each name, so two parts with "Blue" hold different objects of the
    // same name. The number of names may differ from the two sub-meshes on purpose.
    static Ref<SceneObject> Part(const Ref<SceneObject>& parent, std::initializer_list<const char*> materials) {
        const Ref<MeshRenderer> renderer = SceneObject::CreateEmpty("Part", parent)->Add<MeshRenderer>();
        renderer->mesh = TwoTriangles();
        for (const char* name : materials)
            renderer->shared.push_back(Assets::Make<Material>(name));
        return renderer->object;
    }
};

// Red gets 3 indices from the first part; blue gets 3 from the first and 6 from the second, so 9.
// The second part begins at x 5 and is 1 wide, which gives a width of 6 in the root's own space,
// whatever the root's place, turn and scale. The misfit has one material for two sub-meshes: it
// adds nothing but goes with the merged pieces. The ignored part stays, and the passenger moves up
// to the root.
TEST_F(Meshes, AreMergedByTheNamesOfTheirMaterialsInTheSpaceOfTheRoot) {
    const Ref<SceneObject> root = SceneObject::CreateEmpty("Root");
    root->transform->SetLocalPose({100, 0, 0}, Quat::FromEuler({0, 90, 0}), Vec3::one * 3);
    const Ref<SceneObject> first = Part(root, {"Red", "Blue"}), second = Part(first, {"Blue", "Blue"});
    const Ref<SceneObject> misfit = Part(root, {"Green"}), ignored = Part(root, {"Gold", "Gold"});
    const Ref<SceneObject> passenger = SceneObject::CreateEmpty("Passenger", second);
    second->transform->SetLocalPosition({5, 0, 0});
    const Ref<Material> firstBlue = first->Get<Renderer>()->shared[1];

    const Ref<MeshRenderer> merged = MaterialSafeMeshCombine::MeshCombine(*root, true, {&ignored, 1});
    Frames();
    ASSERT_EQ(merged->shared.size(), 2u);
    EXPECT_EQ(merged->shared[1], firstBlue);
    EXPECT_THAT(merged->mesh->triangles, testing::ElementsAre(testing::SizeIs(3), testing::SizeIs(9)));
    EXPECT_EQ(merged->mesh->bounds.Size(), (Vec3{6, 1, 0}));
    EXPECT_FALSE(first || second || misfit);
    EXPECT_TRUE(ignored && passenger && passenger->Parent() == root);
}

// The piece that was switched off comes back, the merged object goes with its child, and the lamp,
// which has no LightMapDataSetter, is left alone. No frame runs before the checks, so this must be
// done when Revert returns.
TEST_F(Meshes, RevertingAMergeBringsBackThePiecesAndDestroysWhatWasMadeOfThem) {
    const Ref<SceneObject> scenery = CreateFromJson(R"({"components": [{"type": "MeshCombineObject"}], "children": [
        {"name": "Piece", "active": false, "components": [{"type": "LightMapDataSetter"}]},
        {"name": "Merged", "components": [{"type": "LightMapDataSetter"}], "children": [{"name": "Far"}]},
        {"name": "Lamp"}]})");
    scenery->Get<MeshCombineObject>()->Revert();
    EXPECT_TRUE(scenery->Find("Piece")->ActiveSelf() && scenery->Find("Lamp"));
    EXPECT_FALSE(scenery->Find("Merged"));
}

TEST_F(Meshes, AllOfACombinedSceneTakesTheFirstLightMap) {
    const Ref<SceneObject> scene = CreateFromJson(R"({"components": [{"type": "SceneMeshCombinerHelper"}], "children": [
        {"name": "Street", "components": [{"type": "MeshRenderer", "lightMap": 3}], "children": [
            {"name": "House", "components": [{"type": "MeshRenderer"}]}]}]})");
    for (const Ref<MeshRenderer>& renderer : scene->AllInChildren<MeshRenderer>())
        EXPECT_EQ(renderer->lightMap, 0) << renderer->object->name;
}

// Corners are numbered in the order in which the triangle uses them: 3, 2, 1 become 0, 1, 2, and
// corner 0 is left out. The second set of texture coordinates follows the same order, so its first
// entry is that of corner 3. Channels the whole mesh lacks stay unset, and an index outside 0 and
// 1 gives nothing.
TEST_F(Meshes, ASubMeshHasOnlyItsOwnVerticesAndChannels) {
    const Ref<Mesh> whole = TwoTriangles();
    whole->uvs[1] = {{0, 0}, {0, 1}, {1, 0}, {1, 1}};
    const Ref<Mesh> part = MeshExtension::GetSubmesh(*whole, 1);
    EXPECT_THAT(part->positions, testing::ElementsAre(Vec3{1, 1, 0}, Vec3{1, 0, 0}, Vec3{0, 1, 0}));
    EXPECT_EQ(part->uvs[1]->front(), (Vec2{1, 1}));
    EXPECT_FALSE(part->colors || part->uvs[0]);
    EXPECT_FALSE(MeshExtension::GetSubmesh(*whole, 2) || MeshExtension::GetSubmesh(*whole, -1));
}

// Sizes are cut down to whole pixels, so 200.4 and 200.7 both mean 200 and keep the same texture,
// while 201.2 needs a new one. A width of 0 still gives one pixel. Switching the image off gives
// up the texture.
TEST_F(Meshes, ARenderImageHasAsManyPixelsAsItCovers) {
    const Ref<RenderImage> image = CreateFromJson(R"({"rect": {}, "components": [{"type": "Canvas"}], "children": [
        {"rect": {}, "components": [{"type": "Camera", "orthographic": true}, {"type": "RenderImage"}]}]})")
                                       ->InChildren<RenderImage>();
    const auto textureAt = [&](float width) {
        image->GetRect().SetSizeDelta({width, 100.5f});
        Frames(2);
        return image->GetTexture();
    };
    const Ref<Texture> first = textureAt(200.4f);
    EXPECT_EQ(first->Size(), (Vec2{200, 100}));
    EXPECT_FLOAT_EQ(image->Get<Camera>()->orthographicSize, 0.5f);
    EXPECT_EQ(textureAt(200.7f), first);
    EXPECT_EQ(textureAt(201.2f)->Width(), 201);
    EXPECT_EQ(textureAt(0)->Width(), 1);
    image->object->SetActive(false);
    EXPECT_FALSE(image->GetTexture());
}

} // namespace
