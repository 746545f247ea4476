/*
 * Checks that effects appear where and when they should and are used again instead of being made
 * anew. Most tests ask the manager for effects on an otherwise empty scene and compare the names
 * of those showing. Two others go by a different way: one feeds in calls as they arrive from the
 * network, the other watches an emitter in a menu.
 */
#include "presentation/effects/ParticleManager.h"

#include "engine/assets/Assets.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/Particles.h"
#include "engine/scene/Scenes.h"
#include "net/game/GameHelper.h"
#include "presentation/effects/ParticleSystemUI.h"
#include "support/GameTest.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class Effects : public GameTest {
protected:
    /// The names of the pooled effects that are showing.
    static std::vector<std::string> Showing() {
        // Takes only particle systems that stand at the top of the scene or directly under a
        // "Kart". Systems nested inside an effect are left out, so each effect gives one name.
        std::vector<std::string> names;
        for (const Ref<Particles>& particles : Scenes::FindAll<Particles>())
            if (const Ref<SceneObject> above = particles->object->Parent(); !above || above->name == "Kart")
                names.push_back(particles->object->name);
        return names;
    }

    // Counts transforms, including those of inactive objects, so that effects waiting in the pool
    // are counted too.
    static std::size_t ObjectCount() { return Scenes::FindAll<Transform>(Inactive::Include).size(); }

    ParticleManager& manager =
        *SceneObject::Create(Assets::Load<SceneObject>("Race/RaceParticles"))->Get<ParticleManager>();
    Ref<Transform> kart = SceneObject::CreateEmpty("Kart")->transform;
};

// The lower-case "mine" shows that ids are matched by case: it falls back to the plain explosion.
// The effect must stand at the given point and not be shifted by the kart, which is moved and
// turned for this reason. Each one has to vanish within 6.1 seconds, or the next case would find
// two names.
TEST_F(Effects, AWeaponsIdChoosesItsExplosion) {
    const std::tuple<const char*, const char*, int> cases[] = {
        {"MINE", "SoapExplosion", 0}, {"MINEX3", "SoapExplosion", 0}, {"HORN", "Horn", 0},
        {"EMP", "EmpShot", 0},        {"EMP_HIT", "EmpHit", 0},       {"BIG_ROCKET", "BigExplosion", 1},
        {"mine", "Explosion", 1},
    };
    int shakes = 0;
    ParticleManager::ShakeOnExplosion.Add(this, [&](Vec3) { ++shakes; });
    kart->SetPose({5, 0, 5}, Quat::FromEuler(0, 70, 0));
    for (const auto& [weapon, effect, expectedShakes] : cases) {
        shakes = 0;
        manager.CreateExplosion({1, 2, 3}, weapon, kart);
        ASSERT_THAT(Showing(), ElementsAre(effect));
        EXPECT_LT(Distance(Scenes::Find(effect)->transform->Position(), {1, 2, 3}), 0.001f);
        EXPECT_EQ(shakes, expectedShakes) << weapon;
        EXPECT_TRUE(RunUntil([] { return Showing().empty(); }, 6.1)) << weapon;
    }
}

TEST_F(Effects, AWarmPoolMakesNothingNewAndPlaysItsEffectsAgain) {
    // Five effects at once need five instances. The hundred frames afterwards let them end and
    // return, so the next round can use them again. The particle count shows that an effect taken
    // from the pool really plays.
    const auto pickUpFive = [&] {
        for (int i = 0; i < 5; ++i)
            manager.CreateChargeEffect(kart, Vec3::up);
        Frames(3);
        for (const Ref<SceneObject>& effect : kart->object->Children())
            EXPECT_GT(effect->InChildren<Particles>()->Count(), 0);
        Frames(100);
    };
    const std::size_t cold = ObjectCount();
    pickUpFive();
    const std::size_t warm = ObjectCount();
    for (int round = 0; round < 5; ++round)
        pickUpFive();

    // More objects than at the start shows that the first round made some; without that, the equal
    // count below would prove nothing.
    EXPECT_GT(warm, cold);
    EXPECT_EQ(ObjectCount(), warm);
}

TEST_F(Effects, EffectsOutliveTheKartsThatUsedThem) {
    // The first horn belongs to the kart and is over after 110 frames. The second is asked for
    // without a kart, so it must survive when the kart is destroyed, while the two effects on the
    // kart disappear with it.
    manager.CreateExplosion({}, "HORN", kart);
    Frames(110);
    manager.CreateExplosion({}, "HORN");
    manager.CreateBoxExplosion(kart, {});
    manager.CreateKartCollisionEffect(kart, {});

    kart->object->Destroy();
    Frames();
    EXPECT_THAT(Showing(), ElementsAre("Horn"));

    Frames(110);
    // A new kart gets both effects again, although those used last were on the destroyed one.
    // Asking twice for a collision still shows a single "KartHit".
    kart = SceneObject::CreateEmpty("Kart")->transform;
    manager.CreateBoxExplosion(kart, {});
    manager.CreateKartCollisionEffect(kart, {});
    manager.CreateKartCollisionEffect(kart, {});
    EXPECT_THAT(Showing(), ElementsAre("BoxExplosion", "KartHit"));
}

TEST_F(Effects, AnEffectThatIsEndedGoesInTheNextFrame) {
    // With a lifetime of 30 the effect would not end by itself after five frames, so its end comes
    // from the removal.
    const auto overcharge = manager.CreateOverChargeEffect(kart, {}, 30);
    Frames(5);
    manager.RemoveExplosionInstance(*overcharge);
    EXPECT_THAT(Showing(), ElementsAre("Overcharge"));
    Frames();
    EXPECT_THAT(Showing(), IsEmpty());
}

// The target moves after the bolt was made. The last point lands one unit above it, at (0, 1, 9).
TEST_F(Effects, ABoltFollowsItsTarget) {
    const Ref<Transform> target = SceneObject::CreateEmpty("Target")->transform;
    manager.CreateLightningRod(kart, target);
    target->SetPosition({0, 0, 9});
    Frames();
    EXPECT_LT(Distance(kart->InChildren<LineRenderer>()->points.back(), {0, 1, 9}), 0.001f);
}

TEST_F(Effects, RemoteCallsWithWrongArgumentsShowNothing) {
    const auto receive = [](const char* name, PackedList arguments) {
        GameHelper::Instance()->rpcHelper.Parse(RPCHelper::CreateRPC(name, std::move(arguments)));
    };
    const std::string horn = "HORN";
    // Each list goes to both calls. They hold nothing, too few values, a number in place of the
    // weapon, a word or NaN in place of a coordinate, and a word in place of the player's id.
    for (const PackedList& arguments : std::vector<PackedList>{{},
                                                               {1.0f, 2.0f, horn},
                                                               {1.0f, 2.0f, 3.0f, 4.0f},
                                                               {1.0f, horn, 3.0f, horn},
                                                               {1.0f, std::nanf(""), 3.0f, horn},
                                                               {horn, 1.0f, 2.0f, 3.0f, horn}}) {
        receive("CreateExplosion", arguments);
        receive("CreatePlayerExplosion", arguments);
    }
    // This list has the right form but names a player who does not exist, and it is the one call
    // that reports an error. The malformed ones above were dropped in silence.
    receive("CreatePlayerExplosion", {4711u, 1.0f, 2.0f, 3.0f, horn});
    EXPECT_THAT(TakeErrors(), ElementsAre("Player not found for explosion: 4711"));
    EXPECT_THAT(Showing(), IsEmpty());

    // A correct call still works afterwards, which shows that the silence before was not a broken
    // receiver.
    receive("CreateExplosion", {1.0f, 2.0f, 3.0f, horn});
    EXPECT_THAT(Showing(), ElementsAre("Horn"));
}

TEST_F(Effects, AMenuBurstWaitsUntilEnoughParticlesAreFree) {
    const Ref<SceneObject> emitter = CreateFromJson(R"({"name": "Emitter", "rect": {}, "components": [
        {"type": "ParticleSystemUI", "maxParticleCount": 5, "emitMode": "BURST", "burstInterval": 0.1,
         "burstParticleCount": 3, "minLifetime": 1, "maxLifetime": 1, "minSpeed": 100, "maxSpeed": 100}]})");
    Frames(30);
    const std::vector<Ref<UIParticle>> flying = emitter->AllInChildren<UIParticle>();
    ASSERT_EQ(flying.size(), 3u);
    EXPECT_NEAR(Length(flying[0]->transform->LocalPosition()), 50, 5);

    Frames(40);
    EXPECT_EQ(emitter->AllInChildren<UIParticle>().size(), 3u);
    EXPECT_EQ(emitter->ChildCount(), 5);
}

} // namespace
