#include "engine/assets/Assets.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Contact.h"
#include "engine/physics/Physics.h"
#include "engine/render/Mesh.h"
#include "support/EngineTest.h"
#include "support/Near.h"

#include <array>

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

/// Writes down what its object is told: a letter for each trigger report (Enter, Stay, eXit), and the contacts.
struct Witness : Component {
    void OnTrigger(Phase phase, Ref<Collider>) override {
        triggers += "ESX"[static_cast<int>(phase)];
        if (reaction)
            reaction();
    }
    void OnContact(Phase phase, const Contact& contact) override {
        contacts += "ESX"[static_cast<int>(phase)];
        for (const ContactPoint& point : contact.points)
            normals.push_back(point.normal);
    }

    std::string triggers, contacts;
    std::vector<Vec3> normals;
    Function<void()> reaction;
};

auto IsAbout(Vec3 expected) {
    return IsNear(expected, 0.01f);
}

class PhysicsTest : public EngineTest {
protected:
    static Ref<SceneObject> Place(std::string_view layer, Vec3 position) {
        const Ref<SceneObject> object = SceneObject::CreateEmpty("Thing");
        object->SetLayer(Layer::Named(layer));
        object->transform->SetPosition(position);
        object->Add<Witness>();
        return object;
    }

    static Ref<BoxCollider> MakeBox(std::string_view layer, Vec3 position, Vec3 size, bool trigger = false) {
        const Ref<BoxCollider> box = Place(layer, position)->Add<BoxCollider>();
        box->SetSize(size);
        box->trigger = trigger;
        return box;
    }

    /// A ball of radius 1.
    static Ref<Body> MakeBall(std::string_view layer, Vec3 position, Body::Kind kind) {
        const Ref<SceneObject> ball = Place(layer, position);
        ball->Add<SphereCollider>()->SetRadius(1);
        const Ref<Body> body = ball->Add<Body>();
        body->kind = kind;
        return body;
    }

    /// A thin upright wall along the points, made of many narrow triangles. Its front is on the right.
    static Ref<MeshCollider> MakeFence(const std::vector<Vec3>& points) {
        const Ref<Mesh> mesh = Assets::Make<Mesh>();
        std::vector<std::uint32_t>& indices = mesh->triangles.emplace_back();
        for (std::size_t leg = 0; leg + 1 < points.size(); ++leg) {
            for (int piece = 0; piece < 40; ++piece) {
                const auto first = static_cast<std::uint32_t>(mesh->positions.size());
                for (const int end : {piece, piece + 1})
                    for (const float height : {-3.0f, 3.0f})
                        mesh->positions.push_back(Lerp(points[leg], points[leg + 1], end / 40.0f).WithY(height));
                indices.insert(indices.end(), {first, first + 1, first + 2, first + 2, first + 1, first + 3});
            }
        }
        const Ref<MeshCollider> fence = Place("wall", {})->Add<MeshCollider>();
        fence->SetMesh(mesh);
        return fence;
    }

    static void Drive(const Ref<Body>& body, Vec3 eachStep, int steps) {
        for (int step = 0; step < steps; ++step) {
            body->MoveTo(body->transform->Position() + eachStep, {});
            Frames();
        }
    }
};

TEST_F(PhysicsTest, RaysHitWhatTheyAreAskedFor) {
    MakeBox("wall", {0, 0, 10}, {2, 2, 2});
    MakeBox("triggers", {0, 0, 5}, {2, 2, 2}, true);
    MakeBall("props", {0, 0, 20}, Body::Kind::Placed);
    MakeFence({{30, 0, -10}, {30, 0, 10}});

    const struct {
        const char* what;
        Vec3 from, direction;
        float length;
        LayerMask layers;
        Triggers triggers;
        std::optional<float> distance;
    } cases[] = {
        {"past a trigger", {}, Vec3::forward, Physics::endless, LayerMask::all, Triggers::Ignore, 9},
        {"a trigger", {}, Vec3::forward, Physics::endless, LayerMask::all, Triggers::Include, 4},
        {"one layer", {}, Vec3::forward * 7, infinity, Layer::Named("props"), Triggers::Include, 19},
        {"too short", {}, Vec3::forward, 8.9f, LayerMask::all, Triggers::Ignore, {}},
        {"from inside a box", {0, 0, 10}, Vec3::forward, 50, LayerMask::all, Triggers::Ignore, 9},
        {"from inside a ball", {0, 0, 20}, Vec3::forward, 50, LayerMask::all, Triggers::Ignore, {}},
        {"a mesh from its front", {35, 0, 0.1f}, Vec3::left, 50, LayerMask::all, Triggers::Ignore, 5},
        {"a mesh from behind", {25, 0, 0.1f}, Vec3::right, 50, LayerMask::all, Triggers::Ignore, {}},
        {"no direction", {}, {}, 50, LayerMask::all, Triggers::Include, {}},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.what);
        const std::optional<Hit> hit = Physics::Ray(each.from, each.direction, each.length, each.layers, each.triggers);
        ASSERT_EQ(hit.has_value(), each.distance.has_value());
        if (hit) {
            EXPECT_NEAR(hit->distance, *each.distance, 1e-3);
            EXPECT_THAT(hit->normal, IsAbout(-Normalise(each.direction)));
            EXPECT_THAT(hit->point, IsAbout(each.from + Normalise(each.direction) * *each.distance));
        }
    }
}

TEST_F(PhysicsTest, QueriesSeeEveryChangeAtOnce) {
    const Ref<SceneObject> parent = Place("default", {});
    const Ref<BoxCollider> box = MakeBox("wall", {0, 0, 10}, {2, 2, 2});
    box->object->SetParent(parent);
    const auto distance = [] {
        const std::optional<Hit> hit = Physics::Ray({}, Vec3::forward, 100, Layer::Named("wall"));
        return hit ? Round(hit->distance) : 0;
    };
    EXPECT_EQ(distance(), 9);
    parent->transform->SetPosition({0, 0, 5});
    EXPECT_EQ(distance(), 14);
    parent->transform->SetLocalScale({1, 1, 2});
    EXPECT_EQ(distance(), 23);
    box->SetCenter({0, 0, 1});
    EXPECT_EQ(distance(), 25);
    box->object->SetLayer(Layer::Named("ground"));
    EXPECT_EQ(distance(), 0);
    box->object->SetLayer(Layer::Named("wall"));
    box->object->Destroy();
    EXPECT_EQ(distance(), 25);
    Frames();
    EXPECT_EQ(distance(), 0);
}

TEST_F(PhysicsTest, OverlapTestsShapesAndFillsOnlyWhatItIsGiven) {
    const Ref<Collider> first = MakeBox("aiObstacle", {3, 0, 0}, {2, 2, 2}, true);
    MakeBox("aiObstacle", {3, 3, 3}, {2, 2, 2}, true);
    const Ref<Collider> second = MakeBox("aiObstacle", {}, {20, 20, 20}, true);
    MakeBox("aiObstacle", {}, {1, 1, 1}, true);

    std::array<Ref<Collider>, 2> found;
    EXPECT_EQ(Physics::Overlap({}, 2.5f, LayerMask::all, Triggers::Ignore, found), 0);
    EXPECT_EQ(Physics::Overlap({}, 2.5f, LayerMask::all, Triggers::Include, found), 2);
    EXPECT_THAT(found, ElementsAre(first, second));
}

TEST_F(PhysicsTest, TriggersTellBothSidesWhatHappensToThePair) {
    using Act = void (*)(Collider& zone, Body& kart);
    const Act nothing = [](Collider&, Body&) {};
    const struct {
        const char* what;
        Act first, then;
        const char* told;
    } cases[] = {
        {"stays", nothing, nothing, "ESS"},
        {"leaves", [](Collider&, Body& kart) { kart.SetPose({9, 0, 0}, {}); }, nothing, "EX"},
        {"is left", [](Collider& zone, Body&) { zone.transform->SetPosition({9, 0, 0}); }, nothing, "EX"},
        {"switched off", [](Collider& zone, Body&) { zone.SetEnabled(false); }, nothing, "E"},
        {"off, later on", [](Collider& zone, Body&) { zone.SetEnabled(false); },
         [](Collider& zone, Body&) { zone.SetEnabled(true); }, "EE"},
        {"hidden and shown between steps",
         [](Collider& zone, Body&) {
             zone.object->SetActive(false);
             zone.object->SetActive(true);
         },
         nothing, "EES"},
        {"destroyed", [](Collider& zone, Body&) { zone.Destroy(); }, nullptr, "ES"},
        {"destroyed at once", [](Collider& zone, Body&) { zone.DestroyNow(); }, nullptr, "E"},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.what);
        const Ref<Collider> zone = MakeBox("triggers", {}, {4, 4, 4}, true);
        const Ref<Witness> zoneWitness = zone->Get<Witness>();
        const Ref<Body> kart = MakeBall("player", {}, Body::Kind::Guided);
        Frames();
        each.first(*zone, *kart);
        Frames();
        if (each.then)
            each.then(*zone, *kart);
        Frames();
        EXPECT_EQ(kart->Get<Witness>()->triggers, each.told);
        EXPECT_EQ(zoneWitness->triggers, each.told);
        kart->object->DestroyNow();
        zoneWitness->object->DestroyNow();
    }
}

TEST_F(PhysicsTest, AGuidedBodyThatIsPutBehindAWallInTheStepOfAMoveStaysThere) {
    MakeFence({{5, 0, -10}, {5, 0, 10}});
    const Ref<Body> kart = MakeBall("player", {}, Body::Kind::Guided);
    kart->MoveTo({1, 0, 0}, {});
    kart->transform->SetPosition({9, 0, 0});
    Frames();
    EXPECT_THAT(kart->transform->Position(), IsAbout({9, 0, 0}));
    EXPECT_THAT(kart->Get<Witness>()->contacts, IsEmpty());
}

TEST_F(PhysicsTest, TriggersNeedABodyAndLayersThatMeetAndReachTheBodysObject) {
    const Ref<Collider> zone = MakeBox("triggers", {}, {4, 4, 4}, true);
    const Ref<Collider> part = MakeBox("player", {}, {1, 1, 1}, true);
    MakeBall("ground", {}, Body::Kind::Placed);
    Frames();
    EXPECT_THAT(zone->Get<Witness>()->triggers, IsEmpty());

    const Ref<SceneObject> whole = Place("player", {});
    part->object->SetParent(whole);
    whole->Add<Body>()->kind = Body::Kind::Placed;
    Frames();
    for (const Ref<SceneObject>& told : {zone->object, part->object, whole})
        EXPECT_EQ(told->Get<Witness>()->triggers, "E");
}

TEST_F(PhysicsTest, APickUpThatDestroysItselfIsStillReportedToAllWhoTouchIt) {
    const Ref<Collider> coin = MakeBox("triggers", {}, {9, 1, 1}, true);
    coin->Get<Witness>()->reaction = [&] { coin->object->Destroy(); };
    const Ref<Body> karts[] = {MakeBall("player", {-3, 0, 0}, Body::Kind::Guided),
                               MakeBall("player", {3, 0, 0}, Body::Kind::Guided)};
    Frames(3);
    for (const Ref<Body>& kart : karts)
        EXPECT_EQ(kart->Get<Witness>()->triggers, "E");
}

TEST_F(PhysicsTest, AKartPressedIntoACornerStaysInItAtAnySpeed) {
    for (const bool ofBoxes : {false, true}) {
        std::vector<Ref<Collider>> walls;
        if (ofBoxes)
            walls = {MakeBox("wall", {10.1f, 0, 0}, {0.2f, 6, 40}), MakeBox("wall", {0, 0, 10.1f}, {40, 6, 0.2f})};
        else
            walls = {MakeFence({{-20, 0, 10}, {10, 0, 10}, {10, 0, -20}})};

        for (const float eachStep : {0.3f, 0.8f, 2.5f}) {
            SCOPED_TRACE(testing::Message() << "boxes " << ofBoxes << ", step " << eachStep);
            const Ref<Body> kart = MakeBall("player", {}, Body::Kind::Guided);
            const Ref<Witness> witness = kart->Get<Witness>();
            const Vec3 way = Vec3{0.8f, 0, 0.6f} * eachStep;
            Drive(kart, way, 80);
            witness->normals.clear();
            Drive(kart, way, 1);
            EXPECT_THAT(kart->transform->Position(), IsAbout(Vec3{9, 0, 9}));
            EXPECT_THAT(witness->normals, testing::UnorderedElementsAre(IsAbout(Vec3::left), IsAbout(Vec3::back)));
            kart->object->DestroyNow();
        }
        for (const Ref<Collider>& wall : walls)
            wall->object->DestroyNow();
    }
}

TEST_F(PhysicsTest, AKartCannotBeWedgedThroughASharpCorner) {
    MakeFence({{-4, 0, -10}, {0, 0, 20}, {4, 0, -10}});
    const Ref<Body> kart = MakeBall("player", {0.5f, 0, 0}, Body::Kind::Guided);
    Drive(kart, {0, 0, 1.2f}, 200);
    EXPECT_LT(kart->transform->Position().z, 18);
    EXPECT_LT(std::abs(kart->transform->Position().x), 0.6);
}

TEST_F(PhysicsTest, AKartSlidesAlongAWallWithoutCatchingOnItsSeams) {
    MakeFence({{-1, 0, -5}, {-1, 0, 35}});
    const Ref<Body> kart = MakeBall("player", {}, Body::Kind::Guided);
    Drive(kart, {-0.3f, 0, 0.7f}, 40);
    EXPECT_THAT(kart->transform->Position(), IsAbout(Vec3{0, 0, 28}));
    EXPECT_EQ(kart->Get<Witness>()->contacts, "E" + std::string(39, 'S'));
    EXPECT_THAT(kart->Get<Witness>()->normals,
                testing::AllOf(testing::SizeIs(40), testing::Each(IsAbout(Vec3::right))));

    kart->SetPose({-10, 0, 0}, {});
    Frames();
    EXPECT_THAT(kart->transform->Position(), IsAbout(Vec3{-10, 0, 0})) << "a kart that is put somewhere passes walls";
}

TEST_F(PhysicsTest, KartsOnlyNoticeEachOtherAndNeverMeetTheGround) {
    MakeBox("ground", {}, {50, 1, 50});
    const Ref<Body> left = MakeBall("player", {-0.5f, 0, 0}, Body::Kind::Guided);
    const Ref<Body> right = MakeBall("player", {0.5f, 0, 0}, Body::Kind::Guided);
    Frames();
    EXPECT_THAT(left->transform->Position(), IsAbout(Vec3{-0.5f, 0, 0}));
    EXPECT_THAT(left->Get<Witness>()->normals, ElementsAre(IsAbout(Vec3::left)));
    EXPECT_THAT(right->Get<Witness>()->normals, ElementsAre(IsAbout(Vec3::right)));
}

TEST_F(PhysicsTest, APropFallsComesToRestAndGivesWay) {
    MakeBox("ground", {0, -1, 0}, {400, 2, 400});
    const Ref<BoxCollider> crate = MakeBox("props", {0, 3, 0}, {1, 1, 1});
    crate->SetCenter({0, 0.5f, 0});
    const Ref<Body> prop = crate->object->Add<Body>();
    prop->mass = 2;
    Frames(250);
    EXPECT_NEAR(prop->transform->Position().y, 0, 0.03);
    EXPECT_THAT(crate->Get<Witness>()->contacts, testing::StartsWith("E"));

    prop->AddForce({0, 500, 0});
    Frames();
    EXPECT_NEAR(prop->velocity.y, 500 / 2 * 0.02 - 9.81 * 0.02, 0.05);
    Frames(300);

    const Ref<Body> ball = MakeBall("default", {0, 0.6f, -5}, Body::Kind::Guided);
    Drive(ball, {0, 0, 0.4f}, 25);
    EXPECT_THAT(ball->transform->Position(), IsAbout(Vec3{0, 0.6f, 5}));
    EXPECT_GT(prop->transform->Position().z, 5);

    prop->kind = Body::Kind::Placed;
    prop->SetPose({0, 10, 50}, {});
    Frames(10);
    EXPECT_THAT(prop->transform->Position(), IsAbout(Vec3{0, 10, 50}));
}

TEST_F(PhysicsTest, APropThatFallsOffTheWorldComesToRestAndCanBePutBack) {
    const Ref<Body> prop = MakeBox("props", {0, -400, 0}, {1, 1, 1})->object->Add<Body>();
    Frames(300);
    const Vec3 end = prop->transform->Position();
    Frames(50);
    EXPECT_EQ(prop->transform->Position(), end);
    EXPECT_EQ(prop->velocity, Vec3{});

    prop->SetPose({0, 10, 0}, {});
    Frames(10);
    EXPECT_LT(prop->velocity.y, -1);
}

} // namespace
