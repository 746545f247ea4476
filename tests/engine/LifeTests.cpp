/*
 * Checks the life of objects and components through the diary, in which each Probe notes its
 * callbacks. A test builds objects, changes them, runs frames and compares the entries. Reading
 * the diary empties it, so each comparison covers only what happened since the last one.
 * Probe::trap names one such entry and a deed to perform when it comes up, which lets the tests
 * interfere from inside a callback.
 */
#include "engine/Probe.h"
#include "engine/time/Time.h"
#include "support/Near.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

using LifeOfObjects = ProbeTest;

TEST_F(LifeOfObjects, CallbacksComeInTheirOrder) {
    const Ref<SceneObject> a = CreatePair();
    EXPECT_EQ(Diary(), "create:A create:B enable:A enable:B");
    Frames();
    // Each pass goes through all objects, parent before child, ahead of the next pass.
    EXPECT_EQ(Diary(), "start:A start:B step:A step:B frame:A frame:B late:A late:B");
    a->SetActive(false);
    Frames();
    EXPECT_EQ(Diary(), "disable:A disable:B");
    // A is hidden at this moment, so disabling its Probe causes no callback. When A is shown again
    // only B is enabled, and it isn't started a second time.
    a->Get<Probe>()->SetEnabled(false);
    a->SetActive(true);
    Frames();
    EXPECT_EQ(Diary(), "enable:B step:B frame:B late:B");
    a->DestroyNow();
    EXPECT_EQ(Diary(), "disable:B destroy:A destroy:B");
}

// Neither creation nor destruction is announced, because creating is put off until an object first
// becomes active.
TEST_F(LifeOfObjects, WhatWasNeverActiveIsNeitherCreatedNorDestroyed) {
    CreateFromJson(R"({"name": "A", "active": false, "components": [{"type": "Probe"}]})")->Destroy();
    Frames();
    EXPECT_EQ(Diary(), "");
}

TEST_F(LifeOfObjects, ADestroyedObjectIsWholeUntilTheFramesEndButNoLongerFound) {
    const Ref<SceneObject> a = CreatePair();
    const Ref<SceneObject> b = a->Child(0);
    const Ref<Probe> probe = b->Get<Probe>();
    Frames();
    Diary();

    b->Destroy();
    // A second Destroy before the frame's end has no further effect: the diary shows one destroy.
    b->Destroy();
    // The destroyed child still follows its parent, and it still gets all passes of the frame
    // below. Only searches and the child count leave it out at once.
    a->transform->SetPosition({1, 0, 0});
    EXPECT_THAT(probe->transform->Position(), IsNear({1, 0, 0}));
    EXPECT_EQ(a->ChildCount(), 0);
    EXPECT_FALSE(Scenes::Find("B"));
    Frames();
    EXPECT_EQ(Diary(), "step:A step:B frame:A frame:B late:A late:B disable:B destroy:B");
    EXPECT_FALSE(b || probe || a->Get<Probe>()->link);
    EXPECT_THROW(probe->SetNumber(1), std::logic_error);
}

// Destroying A also dooms its children, but B has left the tree before the frame ends and is
// spared.
TEST_F(LifeOfObjects, WhatIsMovedOutOfADestroyedObjectLivesOnAndStarts) {
    const Ref<SceneObject> a = CreatePair();
    const Ref<SceneObject> b = a->Child(0);
    a->Destroy();
    b->SetParent({});
    Frames();
    EXPECT_THAT(Diary(), testing::AllOf(HasSubstr("start:B"), Not(HasSubstr("start:A")), Not(HasSubstr("destroy:B"))));
    EXPECT_TRUE(b && !a);
}

TEST_F(LifeOfObjects, EveryCallbackMayCreateDestroyOrThrow) {
    // Each deed is tried at every callback of both objects, 8 × 2 × 6 = 96 rounds. Whatever
    // happens, creations and destructions must balance, as must enabling and disabling, and no
    // object may remain.
    const std::pair<std::string, Function<void(Probe&)>> deeds[] = {
        {"throws", [](Probe&) { throw std::runtime_error("trap"); }},
        {"creates", [](Probe& probe) { SceneObject::CreateEmpty("C", probe.object)->Add<Probe>(); }},
        {"destroys itself", [](Probe& probe) { probe.Destroy(); }},
        {"destroys all", [](Probe& probe) { probe.object->Root()->Destroy(); }},
        {"destroys the other now", [](Probe& probe) { probe.link->object->DestroyNow(); }},
        {"hides all", [](Probe& probe) { probe.object->Root()->SetActive(false); }},
    };
    const auto count = [](const std::string& diary, const std::string& word) {
        int found = 0;
        for (std::size_t at = 0; (at = diary.find(word, at)) != std::string::npos; ++at)
            ++found;
        return found;
    };
    for (const char* callback : {"create", "enable", "start", "step", "frame", "late", "disable", "destroy"}) {
        for (const char* name : {":A", ":B"}) {
            for (const auto& [what, deed] : deeds) {
                Probe::trap = {std::string(callback) + name, deed};
                SCOPED_TRACE(Probe::trap.first + " " + what);
                const Ref<SceneObject> a = CreatePair();
                Frames(2);
                // The deed may already have destroyed A, and a call through an empty handle would
                // throw.
                if (a)
                    a->Destroy();
                // Destroy takes effect only at the end of a frame, so one more has to run before
                // counting.
                Frames();

                const std::string diary = Diary();
                EXPECT_EQ(count(diary, "create"), count(diary, "destroy")) << diary;
                EXPECT_EQ(count(diary, "enable"), count(diary, "disable")) << diary;
                EXPECT_EQ(Scenes::LiveObjectCount(), 0);
                // Even callbacks that come up in both frames give one error, as the trap springs
                // only once.
                EXPECT_EQ(TakeErrors().size(), what == "throws" ? 1 : 0);
            }
        }
    }
}

TEST_F(LifeOfObjects, AnExceptionIsLoggedWithItsOriginAndTheNextCallbackRuns) {
    CreatePair();
    Probe::trap = {"frame:A", [](Probe&) { throw std::runtime_error("trap"); }};
    Frames();
    EXPECT_THAT(Diary(), HasSubstr("frame:A frame:B"));
    EXPECT_THAT(TakeErrors(), ElementsAre("trap in OnFrame of Probe on \"A\""));
}

TEST_F(LifeOfObjects, OrderNumbersGoBeforeAge) {
    struct Pump : Probe {};
    // The fixed pass runs the younger Pump before A, the late pass runs it after B. In the frame
    // pass it has no number of its own and stands by age, between the two.
    Types::Known().Add<Pump>().Order(Pass::Fixed, -1).Order(Pass::Late, 1);
    Make<Probe>("A");
    Make<Pump>("P");
    Make<Probe>("B");
    Frames();
    EXPECT_THAT(Diary(), testing::EndsWith("step:P step:A step:B frame:A frame:P frame:B late:A late:B late:P"));
}

TEST_F(LifeOfObjects, WhatIsCreatedDuringAPassJoinsTheNext) {
    Make<Probe>("A");
    Probe::trap = {"frame:A", [](Probe&) { Make<Probe>("B"); }};
    Frames();
    // B is created and enabled on the spot but misses the running frame pass. It is started before
    // the late pass, the first one it takes part in.
    EXPECT_THAT(Diary(), testing::EndsWith("frame:A create:B enable:B start:B late:A late:B"));
}

// A link to something within the copied tree leads to the matching part of the copy; a link to the
// outside keeps its target.
TEST_F(LifeOfObjects, ACopyLinksItselfInsideAndTheSameOutside) {
    const Ref<SceneObject> outside = SceneObject::CreateEmpty("Outside");
    const Ref<SceneObject> original = CreatePair();
    original->Get<Probe>()->model = outside;
    const Ref<SceneObject> copy = SceneObject::Create(original);
    EXPECT_EQ(copy->Get<Probe>()->link, copy->Child(0)->Get<Probe>());
    EXPECT_EQ(copy->Get<Probe>()->model, outside);
}

TEST_F(LifeOfObjects, ANewParentKeepsThePoseInTheWorldOrTheOwnValues) {
    const Ref<SceneObject> parent = CreateFromJson(R"({"position": [10, 0, 0], "rotation": [0, 90, 0], "scale": 2})");
    const Ref<SceneObject> child = CreateFromJson(R"({"position": [0, 0, 1]})");
    child->SetParent(parent, Keep::Local);
    // The parent's quarter turn takes (0, 0, 1) to (1, 0, 0), its scale makes that (2, 0, 0), and
    // its position adds 10.
    EXPECT_THAT(child->transform->Position(), IsNear({12, 0, 0}));
    // Without a parent, the world values become the child's own: position 12 and scale 2. Going
    // back must restore (0, 0, 1).
    child->SetParent({}, Keep::World);
    EXPECT_THAT(child->transform->LocalPosition(), IsNear({12, 0, 0}));
    EXPECT_THAT(child->transform->LocalScale(), IsNear({2, 2, 2}));
    child->SetParent(parent, Keep::World);
    EXPECT_THAT(child->transform->LocalPosition(), IsNear({0, 0, 1}));
    EXPECT_THAT(child->transform->Forward(), IsNear(Vec3::right));

    // A parent can't move below its own child, as the tree would then be a ring; this is logged
    // and not thrown.
    parent->SetParent(child);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("below itself")));
}

TEST_F(LifeOfObjects, GameTimeIsCutToFiveStepsAndStandsAtScaleZero) {
    Make<Probe>("A");
    // A hundredfold frame would need far more steps, but five are the limit, and the excess is
    // dropped from game time.
    Time::scale = 100;
    Frames();
    EXPECT_THAT(Diary(), HasSubstr("start:A step:A step:A step:A step:A step:A frame:A"));
    Time::scale = 0;
    Frames();
    EXPECT_EQ(Diary(), "frame:A late:A");
    // Five steps of 0.02 make 0.1, and the frame at scale zero has added nothing, though its frame
    // and late passes ran.
    EXPECT_NEAR(Time::Now(), 0.1, 1e-9);
    Time::scale = 0.25f;
    Frames();
    // A quarter of a step has gathered, too little to run one, and is reported as the fraction.
    EXPECT_FLOAT_EQ(Time::StepFraction(), 0.25f);
}
