#include "engine/assets/Assets.h"
#include "engine/audio/Audio.h"
#include "engine/audio/AudioSource.h"
#include "engine/render/Camera.h"
#include "engine/time/Time.h"
#include "support/EngineTest.h"
#include "support/Hearing.h"

namespace {

constexpr float silence = 0.001f;

struct Listening : EngineTest {
    Listening() {
        Audio::Listen();
        source->clip = Assets::Load<Sound>("Sounds/EngineHigh.ogg");
    }

    /// The mixer fades what changes; that is let pass first.
    static Loudness Settled() {
        Frames(3);
        return ListenFor(10);
    }

    Ref<AudioSource> source = Make<AudioSource>();
};

} // namespace

TEST_F(Listening, APlacedSoundComesFromItsSideAndFadesToSilence) {
    const Ref<Camera> camera = Make<Camera>();
    source->loop = true;
    source->blend = 1;
    source->minDistance = 10;
    source->maxDistance = 50;
    source->Play();
    const auto heardAt = [&](float x) {
        source->transform->SetPosition({x, 0, 0});
        return Settled();
    };
    const Loudness near = heardAt(10);
    EXPECT_GT(near.right, near.left * 3);
    EXPECT_NEAR(heardAt(-30).left / near.right, 0.5, 0.08);
    EXPECT_LT(heardAt(50).Both(), silence);

    camera->SetProjection(camera->Projection() * Matrix::Scaling({-1, 1, 1}));
    const Loudness mirrored = heardAt(10);
    EXPECT_GT(mirrored.left, mirrored.right * 3);
}

TEST_F(Listening, AClosedWindowIsSilentAtOnceThoughTheGameGoesOn) {
    source->loop = true;
    source->Play();
    EXPECT_GT(Settled().Both(), 0.1);
    Program::Leave([frame = Time::Frame()] { return Time::Frame() > frame + 3; }, 10);
    EXPECT_TRUE(source->IsPlaying());
    EXPECT_LT(Settled().Both(), silence);
    Audio::Listen();
    EXPECT_LT(Settled().Both(), silence);
}

TEST_F(Listening, ALoopGoesOnAfterAPauseAndAfterBeingSwitchedOff) {
    source->loop = true;
    source->Play();
    Frames(110);
    source->Pause();
    EXPECT_LT(Settled().Both(), silence);
    source->Play();
    EXPECT_NEAR(source->Time(), 0.2, 0.001);
    EXPECT_GT(Settled().Both(), 0.1);
    source->SetEnabled(false);
    EXPECT_LT(Settled().Both(), silence);
    source->SetEnabled(true);
    EXPECT_GT(Settled().Both(), 0.1);
}

TEST_F(Listening, WhatSoundsGoesOnWithAnotherDevice) {
    source->loop = true;
    source->Play();
    EXPECT_GT(Settled().Both(), 0.1);
    Audio::Listen();
    EXPECT_GT(Settled().Both(), 0.1);
    source->Stop();
    EXPECT_LT(Settled().Both(), silence);
}

TEST_F(Listening, TooManySoundsAtOnceAreTurnedDownInsteadOfCutOff) {
    for (int i = 0; i < 12; ++i)
        source->PlayOnce(source->clip);
    EXPECT_LE(ListenFor(50).peak, 1.0001);
}

TEST_F(Listening, OneShotsMixAndEndInRealTime) {
    Time::scale = 0;
    source->PlayOnce(source->clip, 0.25f);
    const float one = Settled().Both();
    source->PlayOnce(source->clip, 1);
    EXPECT_GT(Settled().Both(), one * 3);
    Frames(90);
    EXPECT_LT(Settled().Both(), silence);
}
