#include "engine/animation/Animator.h"

#include "engine/describe/Description.h"
#include "engine/describe/Types.h"
#include "engine/time/Time.h"
#include "support/Allocations.h"
#include "support/EngineTest.h"

using testing::ElementsAre;
using testing::HasSubstr;

struct Bell : Component {
    int rings = 0;
    float shine = 0;
    float seenLate = 0;

    static void Describe(Description<Bell>& d) {
        d.Field("shine", &Bell::shine);
        d.Method("Ring", &Bell::Ring);
    }
    void Ring(int times) { rings += times; }
    void OnLateFrame() override { seenLate = transform->LocalPosition().x; }
};

namespace {

class Animators : public EngineTest {
protected:
    Animators() {
        Types::Known().Add<Bell>();
        animator = CreateFromJson(R"({"children": [{"name": "Arm", "components": [{"type": "Bell"}]}],
          "components": [{"type": "Animator",
           "states": [
            {"name": "Walk", "loop": true, "clip": {
              "tracks": [{"object": "Arm", "property": "position", "keys": [[0, 0, 0, 0], [2, 2, 0, 0]]}],
              "calls": [{"at": 1, "object": "Arm", "call": "Bell.Ring", "with": 3}]}},
            {"name": "Hold", "clip": {"tracks": [{"object": "Arm", "property": "position", "keys": [[0, 10, 0, 0]]}]}},
            {"name": "Steer", "timeFrom": "steering", "clip": {
              "tracks": [{"object": "Arm", "property": "position", "keys": [[0, -1, 0, 0], [5, 1, 0, 0]]}]}},
            {"name": "Flash", "next": "Hold", "clip": {
              "tracks": [{"object": "Arm", "property": "Bell.shine", "keys": [[0, 0], [1, 8]]}]}},
            {"name": "Astray", "clip": {"tracks": [{"object": "Leg", "property": "scale", "keys": [[0, 1, 1, 1]]}]}},
            {"name": "Still", "layer": 1},
            {"name": "Over", "layer": 1, "clip": {"tracks": [{"object": "Arm", "property": "position", "keys": [[0, 7, 0, 0]]}]}}],
           "transitions": [{"trigger": "shine", "from": "Hold", "to": "Flash"}]}]})")
                       ->Get<Animator>();
        bell = animator->InChildren<Bell>();
    }

    float X() const { return bell->transform->LocalPosition().x; }

    Ref<Animator> animator;
    Ref<Bell> bell;
};

TEST_F(Animators, LoopByGameTimeAndPoseBeforeTheLatePass) {
    animator->speed = 2;
    Frames(10);
    EXPECT_EQ(AllocationsDuring([] { Frames(100); }), 0);
    EXPECT_NEAR(animator->Current().time, 2.2f, 1e-4f);
    EXPECT_NEAR(bell->seenLate, 0.4f, 1e-4f);
    EXPECT_EQ(bell->rings, 6);
    Time::scale = 0;
    Frames(10);
    EXPECT_NEAR(X(), 0.4f, 1e-4f);
    animator->realTime = true;
    Frames(10);
    EXPECT_NEAR(animator->Current().time, 2.4f, 1e-4f);
}

TEST_F(Animators, PlayGoesOnUnlessItIsGivenAMoment) {
    animator->Update(0.5f);
    animator->Play("Walk");
    EXPECT_EQ(animator->Current().time, 0.25f);
    animator->Play("Walk", 0, 0.75f);
    animator->Update(0);
    EXPECT_EQ(X(), 1.5f);
    EXPECT_EQ(bell->rings, 0);

    animator->Play("Steer");
    EXPECT_EQ(animator->Current().name, "Steer");
    EXPECT_EQ(animator->Current().length, 5);
    animator->SetFloat("steering", 0.75f);
    Frames(3);
    EXPECT_EQ(X(), 0.5f);
    animator->Play("Over", 1);
    Frames();
    EXPECT_EQ(X(), 7);
}

TEST_F(Animators, FadesDontJumpEvenWhenCutShort) {
    animator->CrossFade("Hold", 1);
    animator->Update(0.5f);
    EXPECT_EQ(X(), 5.25f);
    animator->CrossFade("Flash", 0.5f);
    animator->Update(0);
    EXPECT_EQ(X(), 5.25f);
    animator->Update(0.5f);
    EXPECT_EQ(X(), 0) << "what the new clip doesn't move goes back";
    EXPECT_EQ(bell->shine, 4);
}

TEST_F(Animators, ATriggerWaitsForItsStateAndIsTakenOnce) {
    animator->SetTrigger("shine");
    Frames();
    animator->Play("Hold");
    EXPECT_EQ(animator->Current().name, "Hold");
    Frames();
    EXPECT_EQ(animator->Current().name, "Flash");
    Frames(60);
    EXPECT_EQ(animator->Current().name, "Hold");

    animator->object->SetActive(false);
    animator->object->SetActive(true);
    EXPECT_EQ(animator->Current().name, "Walk");
}

TEST_F(Animators, WhatIsMissingOrGoneCostsOneLineAtMost) {
    animator->Play("Astray");
    Frames(3);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("\"Leg\"")));
    animator->Play("Walk");
    bell->object->Destroy();
    Frames(100);
}

} // namespace
