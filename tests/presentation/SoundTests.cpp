#include "core/widgets/FlyIn.h"
#include "engine/audio/Audio.h"
#include "engine/audio/AudioSource.h"
#include "engine/interface/controls/Toggle.h"
#include "engine/render/Camera.h"
#include "presentation/sound/AmbientSound.h"
#include "presentation/sound/EngineSound.h"
#include "presentation/sound/MusicManager.h"
#include "presentation/sound/SoundManager.h"
#include "race/ai/Autopilot.h"
#include "race/ui/UIController.h"
#include "support/Finger.h"
#include "support/GameTest.h"
#include "support/Hearing.h"
#include "support/TestRace.h"

namespace {

struct GameSound : GameTest {
    Ref<MusicManager> music = MusicManager::Instance();
};

} // namespace

TEST_F(GameSound, TheEngineRevsUpAndARaceIsLoudWithoutClipping) {
    Audio::Listen();
    const Autopilot autopilot;
    TestRace::Load(TestRace::Short(5));
    Frames(50);
    const Ref<EngineSound> engine = TestRace::OwnKart()->InChildren<EngineSound>();
    EXPECT_NEAR(engine->currentRPM, 3000, 200);
    TestRace::Start();
    const Loudness race = ListenFor(250);
    EXPECT_GT(engine->currentRPM, 6000);
    EXPECT_GT(race.Both(), 0.1);
    EXPECT_LE(race.peak, 1);

    music->loop->Stop();
    music->intro->Stop();
    EXPECT_GT(ListenFor(50).Both(), race.Both() / 4) << "the karts are drowned by the music";
    SoundManager::Instance()->SetSoundVolume(0);
    Frames(100);
    EXPECT_LT(ListenFor(10).Both(), 0.001);
}

TEST_F(GameSound, AWholeRaceRisesAndFallsAndNeverPassesFullScale) {
    Audio::Listen();
    const Autopilot autopilot;
    TestRace::Load({.trackID = "City_Speedway", .laps = 2, .bots = 5});
    TestRace::Start();
    std::vector<float> levels;
    float peak = 0;
    while (TestRace::State() != RaceState::FINISHED) {
        const Loudness fiveSeconds = ListenFor(250);
        levels.push_back(20 * std::log10(fiveSeconds.Both()));
        peak = std::max(peak, fiveSeconds.peak);
    }
    const auto [quietest, loudest] = std::ranges::minmax(levels);
    EXPECT_GT(loudest - quietest, 4.5) << "decibels";
    EXPECT_LT(peak, 1);
}

TEST_F(GameSound, TheMusicStepsBackBehindALonelyKartAndComesForwardWhenItIsOvertaken) {
    const Autopilot autopilot;
    TestRace::Load({.trackID = "Test_Loop", .laps = 3, .bots = 0});
    TestRace::Start();
    const auto share = [&] { return (music->intro->volume + music->loop->volume) / music->GetVolume(); };
    EXPECT_TRUE(RunUntil([&] { return share() < 0.3f; }, 20));
    LapCheck::OnOwnPositionChanged.Raise(2, -1);
    Frames(75);
    EXPECT_GT(share(), 0.6f);
    EXPECT_TRUE(RunUntil([&] { return share() < 0.3f; }, 20));

    UIController::OnExitButton.Raise();
    EXPECT_TRUE(RunUntil([&] { return share() == 1; }, 20)) << "the menu keeps the music of a lonely kart";
    Frames(50);
    EXPECT_EQ(share(), 1);
}

TEST_F(GameSound, ATrackWithoutMusicBorrowsAPieceThatHurriesInTheFinalLap) {
    const Autopilot autopilot;
    TestRace::Load({.trackID = "Test_Loop", .laps = 2, .bots = 0});
    EXPECT_EQ(music->currentMusic->name, "City_Speedway");
    EXPECT_TRUE(music->intro->IsPlaying() && !music->loop->IsPlaying());
    TestRace::Start();
    ASSERT_TRUE(RunUntil([&] { return !music->intro->IsPlaying() && music->loop->IsPlaying(); }));
    EXPECT_LT(music->loop->pitch, 1);
    ASSERT_TRUE(RunUntil([] { return TestRace::OwnKart()->GetCompletedLaps() == 1; }, 90));
    EXPECT_GT(music->loop->pitch, 1);
}

TEST_F(GameSound, TheGrandstandsAreHeardFromThePlayersKart) {
    const Autopilot autopilot;
    TestRace::Load({.trackID = "City_Speedway", .bots = 0});
    TestRace::Start();
    EXPECT_TRUE(music->ambient->IsPlaying());
    EXPECT_TRUE(RunUntil([&] { return !music->ambient->IsPlaying(); }, 8));
}

TEST_F(GameSound, AnAreaAcrossTheLineFadesInAndOutAndThenStaysSilent) {
    music->LoadTrack("mainmenu");
    const Ref<AmbientSoundController> ears = Make<AmbientSoundController>();
    ears->areas = {{0.9f, 0.1f, music->loop->clip, 0.8f, 0.2f, 0.5f}};
    const auto volumesAt = [&](float percent) {
        ears->HandleAmbientSoundAreas(percent);
        Frames(30);
        return std::pair(music->loop->volume, music->ambient->IsPlaying() ? music->ambient->volume : 0);
    };
    const auto are = [](float loop, float ambient) {
        return testing::Pair(testing::FloatEq(loop), testing::FloatEq(ambient));
    };
    EXPECT_THAT(volumesAt(0.9f), are(0.6f, 0));
    EXPECT_THAT(volumesAt(0.95f), are(0.2f, 0.8f));
    EXPECT_THAT(volumesAt(0.05f), are(0.2f, 0.8f));
    EXPECT_THAT(volumesAt(0.5f), are(0.6f, 0));

    music->SetMusicVolume(0.1f);
    music->OnVolumeChanged();
    EXPECT_THAT(volumesAt(0.5f), are(0.1f, 0));
    EXPECT_THAT(volumesAt(0.95f), are(0.1f, 0.8f));

    volumesAt(0.5f);
    SoundManager::masterVolume = 0;
    EXPECT_THAT(volumesAt(0.95f), are(0, 0));
    SoundManager::masterVolume = 1;

    volumesAt(0.5f);
    SoundManager::Instance()->SetSoundVolume(0);
    EXPECT_THAT(volumesAt(0.95f), are(0.1f, 0));
}

TEST_F(GameSound, ADozenThingsThatLandAreHeardAsOneSoftRun) {
    Audio::Listen();
    const auto peakOf = [](int landings) {
        float peak = 0;
        for (int i = 0; i < landings; ++i) {
            FlyIn::landed.Raise();
            peak = std::max(peak, ListenFor(2).peak);
        }
        ListenFor(100);
        return peak;
    };
    const float one = peakOf(1);
    EXPECT_GT(one, 0.03);
    EXPECT_LT(peakOf(12), 2 * one);
}

TEST_F(GameSound, SwitchesTabsAndSlidersAreHeardWhenThePlayerMovesThem) {
    Audio::Listen();
    const Ref<SceneObject> screen = CreateFromJson(R"({"rect": {}, "components": [{"type": "Canvas"}], "children": [
        {"name": "Switch", "use": "Ui/Toggle", "rect": {"anchoredPosition": [0, 100]}},
        {"name": "Slider", "use": "Ui/Slider", "rect": {"anchoredPosition": [0, -100]}},
        {"name": "Tabs", "components": [{"type": "ToggleGroup"}], "rect": {}, "children": [
            {"name": "First", "use": "Ui/Tab", "on": true, "rect": {"anchoredPosition": [-100, 0]}},
            {"name": "Second", "use": "Ui/Tab", "rect": {"anchoredPosition": [100, 0]}}]}]})");
    Frames();
    const auto heardAfterTap = [&](const char* control) {
        Audio::TakeHeard();
        Finger().Tap(screen->Find(control));
        const float peak = std::ranges::max(Audio::TakeHeard());
        Frames(20);
        return peak > 0.05f;
    };
    EXPECT_TRUE(heardAfterTap("Switch"));
    EXPECT_TRUE(heardAfterTap("Slider"));
    EXPECT_TRUE(heardAfterTap("Second"));
    EXPECT_FALSE(heardAfterTap("Second")) << "it is open already";
    screen->Find("Switch")->Get<Toggle>()->SetOn(false);
    EXPECT_LT(ListenFor(5).peak, 0.001) << "nobody has touched it";
}

TEST_F(GameSound, OneThatIsPlacedIsHeardFromItsSide) {
    Audio::Listen();
    TestRace::Load(TestRace::Short(0));
    SoundManager::Instance()->SetSoundVolume(1);
    music->loop->Stop();
    music->intro->Stop();
    TestRace::OwnKart()->object->SetActive(false);
    const Ref<Transform> ears = Camera::Main()->transform;
    for (const float side : {-1.0f, 1.0f}) {
        SoundManager::PlaySound3D("CHEER", ears->Position() + ears->Right() * side * 4);
        const Loudness heard = ListenFor(10);
        EXPECT_GT((heard.right - heard.left) * side, 0);
    }
}

TEST_F(GameSound, AnUnknownIdIsAnError) {
    SoundManager::PlaySound2D("MOO");
    EXPECT_THAT(TakeErrors(), testing::ElementsAre("cannot play sound MOO"));
}
