/*
 * Checks decals from the geometry up to the karts that wear them. The first fixture bakes a
 * projector against flat grids of known size and judges the resulting mesh by its area, positions
 * and texture coordinates. The second goes through the manager: a decal is placed and chosen for a
 * kart, written to the settings as JSON when the garage closes, read back, and handed as text to a
 * kart that builds a merged mesh from it.
 */
#include "engine/documents/Settings.h"
#include "engine/render/MeshRenderer.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "presentation/decals/DecalManager.h"
#include "presentation/decals/DecalMath.h"
#include "presentation/decals/DecalProjector.h"
#include "support/GameTest.h"
#include "ui/menu/MenuStateController.h"

namespace {

using namespace MeshDecals;

float AreaOf(const Mesh& mesh) {
    float area = 0;
    const std::vector<std::uint32_t>& indices = mesh.triangles.at(0);
    for (std::size_t i = 0; i < indices.size(); i += 3)
        area += Length(AreaNormal(
                    {mesh.positions[indices[i]], mesh.positions[indices[i + 1]], mesh.positions[indices[i + 2]]})) /
                2;
    return area;
}

/// A projector at the origin that looks along z, with a picture of 0.4 by 0.4 that reaches 1 far.
class Projection : public GameTest {
protected:
    Projection() {
        projector->object->Add<MeshRenderer>();
        // The scale holds half sizes: 0.2 stands for a width of 0.4, and 0.5 for a reach from z 0
        // to z 1.
        projector->decalScale = {0.2f, 0.2f, 0.5f};
    }

    /// A square of side 0.8 that faces the projector.
    static Ref<MeshRenderer> AddGrid(std::uint32_t cells, float z = 0.5f) {
        const Ref<Mesh> mesh = MakeLinked<Mesh>();
        std::vector<std::uint32_t>& indices = mesh->triangles.emplace_back();
        const std::uint32_t row = cells + 1;
        for (std::uint32_t i = 0; i < row * row; ++i) {
            // Vertex i sits in column i % row and line i / row. With 4 cells the step is 0.2, so
            // the columns lie at -0.4, -0.2, 0, 0.2 and 0.4.
            mesh->positions.push_back(Vec3{float(i % row), float(i / row), 0} * 0.8f / float(cells) -
                                      Vec3{0.4f, 0.4f, 0});
            // The last vertex of a line and the whole last line start no cell. With 1 cell only
            // vertex 0 does, giving the triangles 0, 2, 1 and 1, 2, 3.
            if (i % row < cells && i / row < cells)
                indices.insert(indices.end(), {i, i + row, i + 1, i + 1, i + row, i + row + 1});
        }
        mesh->normals.emplace(row * row, Vec3::back);
        // Has to follow the loop, since the bounds come from the positions filled in there.
        mesh->RecalculateBounds();
        const Ref<MeshRenderer> grid = Make<MeshRenderer>();
        grid->mesh = mesh;
        grid->transform->SetPosition({0, 0, z});
        return grid;
    }

    // Returns the mesh that the projector's renderer holds and not a copy, so read it before
    // baking again.
    const Mesh& Bake(const Ref<MeshRenderer>& target) const {
        projector->BakeDecal(target);
        return *projector->Get<MeshRenderer>()->mesh;
    }

    const Ref<DecalProjector> projector = Make<DecalProjector>();
};

TEST_F(Projection, CoversItsBoxExactlyAlsoWhereVerticesLieOnItsFaces) {
    // With 4 and 8 cells, vertices fall exactly on the box faces at -0.2 and 0.2; with 1 and 3
    // cells the faces cut through the triangles. The area must be 0.4 * 0.4 = 0.16 in both cases.
    for (const std::uint32_t cells : {1, 3, 4, 8}) {
        const Mesh& decal = Bake(AddGrid(cells));
        EXPECT_NEAR(AreaOf(decal), 0.16, 1e-4) << cells;
        for (std::size_t i = 0; i < decal.positions.size(); ++i) {
            // The decal floats in front of the surface by the offset, towards the projector.
            EXPECT_NEAR(decal.positions[i].z, 0.5 - projector->offset, 1e-5);
            // The picture spans the box: x -0.2 becomes 0 and x 0.2 becomes 1.
            EXPECT_LT(Distance((*decal.uvs[0])[i], decal.positions[i].XY() / 0.4f + Vec2::one / 2), 1e-4);
        }
    }
}

TEST_F(Projection, LeavesOutWhatIsBeyondItsBoxOnOtherLayersOrTurnedAway) {
    // A grid at 1.1 is past the reach of 1, and one at 0 lies in the projector's own plane, which
    // counts as outside as well.
    EXPECT_EQ(AreaOf(Bake(AddGrid(2, 1.1f))), 0);
    EXPECT_EQ(AreaOf(Bake(AddGrid(2, 0))), 0);

    const Ref<MeshRenderer> turned = AddGrid(2);
    turned->transform->SetEuler({0, 180, 0});
    // Without a target the projector finds what lies in its box by itself. Culling is still off,
    // so the grid that faces away is covered in full.
    projector->BakeDecal();
    EXPECT_NEAR(AreaOf(*projector->Get<MeshRenderer>()->mesh), 0.16, 1e-4);
    projector->backfaceCulling = true;
    EXPECT_EQ(AreaOf(Bake(turned)), 0);
    projector->layers = Layer::Named("player");
    // This new grid faces the projector and lies inside the box, so only the layer mask can be
    // what leaves it out, even though it is named as the target.
    EXPECT_EQ(AreaOf(Bake(AddGrid(2))), 0);
}

TEST_F(Projection, SimplifiesWhatIsFlatAndKeepsWhatIsNot) {
    projector->optimizeMesh = true;
    projector->decalGenerationType = DecalGenerationType::QUALITY;
    const Ref<MeshRenderer> grid = AddGrid(10);
    EXPECT_LE(Bake(grid).positions.size(), 6);
    EXPECT_NEAR(AreaOf(Bake(grid)), 0.16, 1e-4);

    grid->mesh->positions[60].z = -0.1f;
    EXPECT_NEAR(Bake(grid).bounds.Size().z, 0.1, 1e-4);
}

TEST_F(Projection, TakesItsPictureFromAnAtlas) {
    projector->decalMaterialType = DecalMaterialType::TEXTURE_ATLAS;
    // With the atlas type chosen but no atlas set, all coordinates collapse to zero instead of
    // failing.
    EXPECT_THAT(*Bake(AddGrid(1)).uvs[0], testing::Each(Vec2::zero));
    projector->decalAtlas = MakeLinked<DecalAtlas>();
    projector->decalAtlas->uvRects = {{0.5f, 0.25f, 0.5f, 0.25f}};
    // The rectangle starts at 0.5, 0.25 and measures 0.5 by 0.25, so the opposite corner of the
    // picture lands on 1, 0.5.
    EXPECT_THAT(*Bake(AddGrid(1)).uvs[0], testing::IsSupersetOf({Vec2{0.5f, 0.25f}, Vec2{1, 0.5f}}));
}

class Decals : public GameTest {
protected:
    static Ref<KartDef> ShownKart(int index = 0) {
        return KartManager::Instance()->GetVisualKartInstance(index)->Get<KartDef>();
    }

    // A missing renderer or mesh counts as area 0, so a kart without a decal can be compared like
    // any other.
    static float ShownArea(const KartDef& kart) {
        const Ref<MeshRenderer> merged = kart.decalRoot->Get<MeshRenderer>();
        return merged && merged->mesh ? AreaOf(*merged->mesh) : 0;
    }

    DecalManager& decals = *DecalManager::Instance();
};

TEST_F(Decals, AreRoundedToHundredthsWithTiesToEven) {
    // 12.5 goes to 12 and 37.5 to 38, each the even neighbour; -12.5 goes to -12 in the same way.
    for (const auto& [value, stored] :
         {std::pair(0.125f, 12), {0.375f, 38}, {-0.125f, -12}, {1.005f, 100}, {0.135f, 14}})
        EXPECT_EQ(TwoDecimalIntVector3({value, 0, 0}).x, stored) << value;
}

TEST_F(Decals, AreStoredWhenTheGarageClosesAndReadBack) {
    // Numbers are stored as hundredths, angles included: 0.12 becomes 12 and 90 degrees become
    // 9000. The comparison below is on exact text, so the order of the keys counts too.
    const std::string one = R"({"DecalId":"DECAL_NO_DECAL","Position":{"x":12,"y":50,"z":-30},)"
                            R"("Rotation":{"x":0,"y":9000,"z":4500},"Scale":{"x":20,"y":20,"z":40},"Mirrored":false})";
    MenuStateController::OnMenuStateClosed.Raise("GARAGE");
    decals.SetDecalTransform("KART_KART", {0.12f, 0.5f, -0.3f}, Quat::FromEuler({0, 90, 45}), {0.2f, 0.2f, 0.4f},
                             false);
    decals.ChangeDecal("KART_KART", Decal::none);
    MenuStateController::OnMenuStateClosed.Raise("SHOP");
    // Covers both closings so far: the garage closed before anything had changed, and the shop is
    // not a state that stores decals.
    EXPECT_FALSE(Settings::Has("decals"));
    MenuStateController::OnMenuStateClosed.Raise("GARAGE");
    EXPECT_EQ(Settings::Text("decals"), R"({"saves":[{"decals":[)" + one + R"(],"KartId":"KART_KART"}]})");

    decals.ChangeDecal("KART_KART", "DECAL_STAR");
    EXPECT_TRUE(decals.IsDecalSelected("KART_KART"));
    // The star was chosen but not stored, so loading puts the saved empty decal back.
    decals.LoadDecalFromProtectedStore();
    EXPECT_FALSE(decals.IsDecalSelected("KART_KART"));
    EXPECT_EQ(decals.GetDecalJSONForKart("KART_KART"), R"({"decals":[)" + one + "]}");
    EXPECT_EQ(decals.GetDecalJSONForKart("KART_ROCKET"), "");

    decals.ChangeDecal("KART_KART", "DECAL_STAR");
    MenuStateController::OnGarageForward.Raise();
    EXPECT_THAT(Settings::Text("decals"), testing::HasSubstr("DECAL_STAR"));
}

TEST_F(Decals, ShowOnBothSidesOfEveryKartFromItsDefaultPlaceAtAnySize) {
    for (int index = 0; index < std::ssize(KartManager::Instance()->karts); ++index) {
        const Ref<KartDef> kart = ShownKart(index), large = ShownKart(index);
        // The second kart is moved, turned and three times as large. Its decal must come out with
        // nearly the same area in local space, so projecting may not depend on where the kart
        // stands.
        large->transform->SetLocalPose({50, 3, 9}, Quat::FromEuler({0, 70, 0}), Vec3::one * 3);
        decals.ChangeDecal(kart->kartID, "DECAL_STAR");
        for (const Ref<KartDef>& each : {kart, large})
            each->UseDecal(decals.GetDecalJSONForKart(kart->kartID));
        ASSERT_GT(ShownArea(*kart), 0.08) << kart->kartID;
        EXPECT_NEAR(ShownArea(*large), ShownArea(*kart), 0.1 * ShownArea(*kart)) << kart->kartID;
        // A decal on one side only would pull the centre of the bounds away from 0.
        EXPECT_NEAR(kart->decalRoot->Get<MeshRenderer>()->mesh->bounds.Centre().x, 0, 0.02) << kart->kartID;
        // Nothing used while projecting may stay behind below the root once the meshes are merged.
        EXPECT_EQ(kart->decalRoot->object->ChildCount(), 0);
    }
}

TEST_F(Decals, ThatAnotherDeviceHasBrokenCostOnlyThemselves) {
    // In turn: an unknown id, a scale of zero, a number too large for a float, a list of the wrong
    // type, text that breaks off, and an object without a list.
    for (const char* text : {R"({"decals": [{"DecalId": "DECAL_GONE", "Scale": {"x": 20, "y": 20, "z": 30}}]})",
                             R"({"decals": [{"DecalId": "DECAL_STAR", "Scale": {"x": 20, "y": 0, "z": 30}}]})",
                             R"({"decals": [{"DecalId": "DECAL_STAR", "Scale": {"x": 1e99, "y": 20, "z": 30}}]})",
                             R"({"decals": 1})", R"({"decals": [)", "{}"}) {
        const Ref<KartDef> kart = ShownKart();
        kart->UseDecal(text);
        EXPECT_EQ(ShownArea(*kart), 0) << text;
    }
    // Only one decal is taken per kart, however many the text lists.
    EXPECT_EQ(DecalManager::ConvertDecalJsonArrayToList(R"({"decals": [{}, {}, {}]})").size(), 1);
}

TEST_F(Decals, AreWornByFourBotsInFive) {
    int worn = 0;
    for (int bot = 0; bot < 500; ++bot)
        worn += !decals.GetRandomDecalSettingForBot(*KartManager::Instance()->GetKart(bot % 8)).empty();
    // 4/5 of 500 is 400, with a standard deviation of about 9, so 30 leaves room for chance. An
    // empty setting stands for a bot without a decal.
    EXPECT_NEAR(worn, 400, 30);
}

} // namespace
