/*
 * Checks ghosts, recorded drives that can be watched or raced against, from their stored form to
 * their looks on the track. Ghost text comes from a straight-line helper, from shipped files or
 * from a race recorded on the spot. StartWith parses it into the static
 * GameManager::timeTrialData, loads and starts a race, and returns the GhostPlayer found there.
 * Tests then step the game with Frames and RunUntil, and Opacities tells whether and how strongly
 * the ghost is drawn.
 */
#include "engine/assets/Assets.h"
#include "engine/assets/TextAsset.h"
#include "engine/documents/Codes.h"
#include "engine/documents/Settings.h"
#include "engine/physics/Physics.h"
#include "engine/render/Material.h"
#include "engine/render/MeshRenderer.h"
#include "kart/physics/DriftController.h"
#include "net/game/GameHelper.h"
#include "net/game/InterpolateData.h"
#include "presentation/sound/EngineSound.h"
#include "progression/career/CareerDefs.h"
#include "race/ai/AIDef.h"
#include "race/ai/Autopilot.h"
#include "race/ai/KartAIController.h"
#include "race/core/GameManager.h"
#include "race/core/LevelManager.h"
#include "race/ghosts/CareerGhostRecorderHelper.h"
#include "race/ghosts/GhostPlayer.h"
#include "race/ghosts/GhostRecorder.h"
#include "race/ui/UIController.h"
#include "support/GameTest.h"
#include "support/TestRace.h"

namespace {

using testing::ElementsAre;

GhostData Parse(std::string_view text) {
    return GhostDataProcessor::ParseJSON(Json::ParseOrThrow(text));
}

class Ghosts : public GameTest {
protected:
    // The ghost must be in timeTrialData before Load, since nothing else hands it to the race. The
    // first GhostPlayer in the scene is returned, so this suits races with one ghost.
    static Ref<GhostPlayer> StartWith(std::string_view ghost, GameType type, const std::string& track = "Test_Loop") {
        GameManager::timeTrialData = GhostDataProcessor::GetGhost(ghost);
        TestRace::Load({.type = type, .trackID = track});
        TestRace::Start();
        return Scenes::FindFirst<GhostPlayer>();
    }

    /// Those of its renderers that are glass and switched on.
    static std::vector<float> Opacities(const GhostPlayer& ghost) {
        std::vector<float> opacities;
        for (const Ref<MeshRenderer>& renderer : ghost.object->AllInChildren<MeshRenderer>())
            if (renderer->IsActiveAndEnabled() && renderer->shared[0]->GetShader()->FullName().contains("Ghost"))
                opacities.push_back(renderer->shared[0]->Get<Color>("_Color").a);
        return opacities;
    }
};

TEST_F(Ghosts, AreStoredAsFourteenBytesASample) {
    GhostData ghost{"Moon_Base", 61.5f,      {31, 30.5f},   0.25f, 3, Json::Object({{"A", 1}}),
                    {},          {10, 0, 0}, {100, 50, 20}, {}};
    // With a zone around 10, 0, 0 that reaches 100, 50 and 20 from there, the first sample lies on
    // its edge in x and y: 10 + 100 is 110 and 0 - 50 is -50. The second lies far outside and has
    // no number in z, which writing has to cope with.
    ghost.data = {
        {{110, -50, 10}, Quat::FromEuler(0, 180, 0), true, false, true, false, true, 7, 14, 1},
        {{-500, 999, NAN}, Quat{}, false, true, false, true, false, 8, 15, -0.7f},
    };
    const Json json = GhostDataProcessor::GetJSON(ghost);
    EXPECT_THAT(json.Text(), testing::StartsWith(R"({"Metadata":{"TrackName":"Moon_Base","Time":61.5,"LapTimes":[31)"));
    EXPECT_THAT(*Codes::Gunzip(*Codes::FromBase64(json["Data"].AsText())),
                ElementsAre(0xFF, 0x7F, 0, 0x80, 0xFF, 0x3F, 0, 0x80, 0, 0, 0, 0x80, 0x85, 0xFF, //
                            0, 0x80, 0xFF, 0x7F, 0, 0, 0, 0x80, 0, 0x80, 0, 0x80, 0x4A, 0));

    const GhostData read = Parse(json.Text());
    // SampleTime is the time step times the frame interval: 0.25 times 3 gives 0.75.
    EXPECT_EQ(std::tuple(read.trackName, read.lapTimes, read.SampleTime(), read.kartJson, read.characterJson),
              std::tuple(ghost.trackName, ghost.lapTimes, 0.75f, ghost.kartJson, Json()));
    EXPECT_LT(Distance(read.data[0].position, ghost.data[0].position), 0.001f);
    // 7 and 14 come back as they were. The second sample's 8 and 15 do not fit and come back as 0
    // and -1, and its input of -0.7 as 0.
    EXPECT_EQ(std::tuple(read.data[0].boostStage, read.data[0].sparkStage, read.data[0].input), std::tuple(7, 14, 1.f));
    EXPECT_EQ(std::tuple(read.data[1].boostStage, read.data[1].sparkStage, read.data[1].input), std::tuple(0, -1, 0.f));
}

TEST_F(Ghosts, ThatCouldNotBePlayedAreRefused) {
    const std::string sound = TestRace::StraightGhost();
    const auto zipped = [](std::size_t size) { return Codes::ToBase64(Codes::Gzip(Bytes(size))); };
    const auto withData = [&](const std::string& data) {
        Json ghost = Json::ParseOrThrow(sound);
        ghost.Set("Data", data);
        return ghost;
    };
    // 29 bytes are two samples of 14 and one byte over, which is dropped rather than refused.
    EXPECT_EQ(GhostDataProcessor::ParseJSON(withData(zipped(29))).data.size(), 2u);
    // In turn: no Base64 at all, a zip stream broken off after 12 bytes (16 characters of Base64),
    // one byte less than a sample, and data that is small when packed but unpacks to over 1.4
    // million samples.
    for (const std::string& data : {std::string("!"), zipped(500).substr(0, 16), zipped(13), zipped(20'000'000)})
        EXPECT_THROW(GhostDataProcessor::ParseJSON(withData(data)), JsonError) << data.size();

    // 1e38 still fits a float, while 1e300 is beyond it. Only the first member of a row is used,
    // so a row should have just one.
    for (const char* change : {R"({"TimeStep": 0})", R"({"TimeStep": 1e38})", R"({"FrameInterval": -3})",
                               R"({"LapTimes": []})", R"({"LapTimes": null})", R"({"DriveZone": {"Pos": [0, 0, 0]}})",
                               R"({"DriveZone": {"Pos": [0, 0, 1e300], "Scale": [1, 1, 1]}})"}) {
        Json ghost = Json::ParseOrThrow(sound);
        const JsonMember member = Json::ParseOrThrow(change).Members().front();
        ghost.Find("Metadata")->Set(member.name, member.value);
        EXPECT_THROW(GhostDataProcessor::ParseJSON(ghost), JsonError) << change;
    }
}

/// Anybody can post a ghost that reads well and makes no sense.
TEST_F(Ghosts, ThatAreAbsurdSpoilNeitherWatchingNorRacing) {
    // Unlike the rows of the test before, these must be accepted. They hold unknown names, wrong
    // types, a zone of no size that squeezes the drive into one point, and a lap time below zero.
    const char* changes[] = {
        R"({"KART": {"KART": "Nonesuch", "SKIN": 3, "TRAIL": "?", "PARTS": [7], "UPGRADESCALARS": [1e300, "x"]}})",
        R"({"CHARACTER": {"SKIN": [], "HAT": "Nonesuch", "HAIRCOLOR": 1}})",
        R"({"DriveZone": {"Pos": [99999, -99999, 0], "Scale": [99999, 99999, 99999]}})",
        R"({"DriveZone": {"Pos": [0, 0, 0], "Scale": [0, 0, 0]}})",
        R"({"LapTimes": [-5, 0, 0, 0, 99999]})",
    };
    for (const char* change : changes) {
        SCOPED_TRACE(change);
        Json ghost = Json::ParseOrThrow(TestRace::StraightGhost(2));
        const JsonMember member = Json::ParseOrThrow(change).Members().front();
        ghost.Find("Metadata")->Set(member.name, member.value);

        // Works by being alive, so it needs a name: a temporary would be gone before the race
        // loads.
        const Autopilot autopilot;
        StartWith(ghost.Text(), GameType::TIME_TRIAL);
        const Vec3 start = TestRace::OwnKart()->transform->Position();
        Frames(250);
        EXPECT_GT(Distance(TestRace::OwnKart()->transform->Position(), start), 20);

        StartWith(ghost.Text(), GameType::GHOST);
        EXPECT_TRUE(RunUntil([] { return LevelManager::Instance()->IsMainMenu(); }, 5));
    }
}

TEST_F(Ghosts, DriveAgainWhatWasRecorded) {
    CareerGhostRecorderHelper& developer = *CareerGhostRecorderHelper::Instance();
    Vec3 reached;
    {
        const Autopilot autopilot;
        TestRace::Load();
        developer.lapCount = 2;
        developer.StartRecording();
        // The race waits for the recording, so that 400 frames from the start here match 400
        // frames of playback further down.
        ASSERT_TRUE(RunUntil([&] { return developer.Recording; }));
        TestRace::Start();
        Frames(400);
        reached = TestRace::OwnKart()->transform->Position();
        TestRace::Finish();
        ASSERT_TRUE(RunUntil([&] { return !developer.Recording; }));
    }
    const GhostData recorded = Parse(developer.recordedGhost);
    // Exact equality: the total must survive the way through JSON text and back.
    EXPECT_EQ(recorded.totalTime, TestRace::OwnKart()->GetPlayerResult().totalTime);
    EXPECT_NEAR(recorded.data.size() * recorded.SampleTime(), recorded.totalTime, 0.5f);

    std::vector<int> laps;
    GhostPlayer::OnFinishedLap.Add(this, [&](int lap) { laps.push_back(lap); });
    const Ref<GhostPlayer> ghost = StartWith(developer.recordedGhost, GameType::GHOST);
    Frames(400);
    EXPECT_LT(Distance(ghost->transform->Position(), reached), 1.f);
    EXPECT_TRUE(RunUntil([] { return LevelManager::Instance()->IsMainMenu(); }, recorded.totalTime));
    EXPECT_THAT(laps, ElementsAre(2));
}

TEST_F(Ghosts, FadeNearThePlayerAndDriveOnWhenTheRecordingEnds) {
    // Keeps the first 100 samples and leaves Metadata as it was, so the recording runs out before
    // the time it states.
    Json cut = Json::ParseOrThrow(Assets::Load<TextAsset>("Ghosts/City_Speedway/Hard.bytes")->Text());
    Bytes samples = *Codes::Gunzip(*Codes::FromBase64(cut["Data"].AsText()));
    samples.resize(100 * SerializableGhostDataSample::storedSize);
    cut.Set("Data", Codes::ToBase64(Codes::Gzip(samples)));

    const Ref<GhostPlayer> ghost = StartWith(cut.Text(), GameType::TIME_TRIAL, "City_Speedway");
    // Each alone would pass if nothing were drawn, so Contains proves that the ghost is there.
    EXPECT_THAT(Opacities(*ghost), testing::AllOf(testing::Contains(0.15f), testing::Each(0.15f)));
    Frames(350);
    const Vec3 end = ghost->GetGhostData().data.back().position;
    // Getting more than 100 away from the last sample shows that the ghost has gone on by itself.
    EXPECT_TRUE(RunUntil([&] { return Distance(ghost->transform->Position(), end) > 100; }));
    EXPECT_THAT(Opacities(*ghost), testing::Each(0.5f));
    EXPECT_NEAR(ghost->transform->Position().y, end.y, 15);
}

TEST_F(Ghosts, ThatAreBeatenStandStillAtTheEndOfTheRace) {
    const Ref<GhostPlayer> ghost = StartWith(Assets::Load<TextAsset>("Ghosts/City_Speedway/Hard.bytes")->Text(),
                                             GameType::TIME_TRIAL, "City_Speedway");
    // The race has to end in mid-drift, or the last check would hold without anything having
    // stopped the drift.
    ASSERT_TRUE(RunUntil([&] { return ghost->Get<DriftController>()->IsDrifting(); }, 30));
    RaceController::OnRaceEnd.Raise();
    const Vec3 place = ghost->transform->Position();
    Frames(3);
    const InterpolateData& drawn = *ghost->Get<InterpolateData>();
    // The kart is drawn between these two positions, so one left behind would still make it glide.
    // The sum is small only if both distances are.
    EXPECT_LT(Distance(drawn.interpolatePositionFrom, place) + Distance(drawn.interpolatePositionTo, place), 0.001f);
    EXPECT_FALSE(ghost->Get<DriftController>()->IsDrifting());
}

TEST_F(Ghosts, OfTheCareerShowThemselvesOnlyToWhoLeadsByFar) {
    WriteContent("Pace.bytes", TestRace::StraightGhost(90));
    const Autopilot autopilot;
    const Ref<CareerLevelDef> level = TestRace::ChooseCareerLevel();
    level->ghosts = {Assets::Load<TextAsset>("Pace.bytes")};
    level->lapCount = 3;
    level->opponents = {Assets::Load<AIDef>("RivalSkills/Ace")};
    TestRace::Load({.type = GameType::CAREER, .trackID = "Test_Loop"});
    TestRace::Start();
    const Ref<GhostPlayer> ghost = Scenes::FindFirst<GhostPlayer>();
    Frames(100);
    EXPECT_THAT(Opacities(*ghost), testing::IsEmpty());
    EXPECT_FALSE(ghost->object->InChildren<EngineSound>());

    // With the rivals switched off the player's lead grows, which is what brings the ghost out.
    // The player's own kart is in the list too, hence the test for bots.
    for (const Ref<LapCheck>& kart : TestRace::Karts())
        if (kart->GetPlayer()->IsBot)
            kart->Get<KartAIController>()->ActivateAI(false);
    ASSERT_TRUE(RunUntil([&] { return !Opacities(*ghost).empty(); }, 30));
    EXPECT_GT(GameManager::Instance()->GetDistanceBetweenFirstAndSecond(), 50);
    // When it first shows the ghost is almost clear, and 60 frames later it has reached 0.15, so
    // it fades in instead of popping up.
    EXPECT_THAT(Opacities(*ghost), testing::Each(testing::Lt(0.05f)));
    EXPECT_TRUE(ghost->object->InChildren<EngineSound>());
    Frames(60);
    EXPECT_THAT(Opacities(*ghost), testing::Each(testing::Ge(0.15f)));
}

TEST_F(Ghosts, OfTheFirstTryAreCoarseAndMadeEvenIfItIsLeft) {
    TestRace::Load();
    TestRace::OwnKart()->object->Add<GhostRecorder>()->SetFirstCareerTry();
    std::string text;
    GhostRecorder::OnFirstCareerGhostDone.Add(this, [&](const std::string& ghost) { text = ghost; });
    TestRace::Start();
    Frames(120);
    // The ghost must be handed over within this call, as no frame runs before text is parsed.
    UIController::Instance()->ExitButton();
    const Bytes samples = *Codes::Gunzip(*Codes::FromBase64(Json::ParseOrThrow(text)["Data"].AsText()));
    // 120 frames leave just 3 samples, 42 bytes.
    EXPECT_EQ(samples.size(), 3 * SerializableGhostDataSample::storedSize);
    EXPECT_EQ(Settings::Int("FIRST_TRY_GHOST"), 1);
}

// If this fails after work on a track: build/record_ghosts content TRACK
TEST_F(Ghosts, ThatComeWithATrackStillDriveOnItAndGetFaster) {
    for (const Ref<TrackDef>& track : LevelManager::Instance()->Levels) {
        TestRace::Load({.type = GameType::TIME_TRIAL, .trackID = track->trackID});
        float slower = INFINITY;
        for (const char* grade : {"Easy", "Medium", "Hard", "Hidden"}) {
            SCOPED_TRACE(track->trackID + " " + grade);
            const std::string path = fmt::format("Ghosts/{}/{}.bytes", track->trackID, grade);
            const GhostData ghost = Parse(Assets::Load<TextAsset>(path)->Text());
            EXPECT_EQ(ghost.trackName, track->trackID);
            EXPECT_EQ(std::ssize(ghost.lapTimes), RaceController::Instance()->LapCount);
            // exchange gives back the time of the grade before and stores this one. After an Easy
            // time of 100, Medium must be under 99; Easy itself is held against infinity and
            // passes.
            EXPECT_LT(ghost.totalTime, std::exchange(slower, ghost.totalTime) - 1);
            EXPECT_LT(Distance(ghost.data.front().position, TestRace::OwnKart()->transform->Position()), 0.5f);

            const auto isOnGround = [](const GhostDataSample& sample) {
                const Vec3 up = sample.rotation * Vec3::up;
                // The ray starts one unit above the sample, along its own up so that banked road
                // works, and ends 0.4 below it. Ground 0.7 above the sample is hit, but the
                // distance check drops it.
                const std::optional<Hit> hit = Physics::Ray(sample.position + up, -up, 1.4f, Layer::Named("ground"));
                return hit && Distance(hit->point, sample.position) < 0.4f;
            };
            EXPECT_GT(std::ranges::count_if(ghost.data, isOnGround), 0.8 * ghost.data.size());
        }
    }
}

} // namespace
