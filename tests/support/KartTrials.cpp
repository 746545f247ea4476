/*
 * Drives karts through whole races or short exercises and boils each down to one figure. For laps,
 * Enter readies the player's kart, then Lap or RacingLap loads a new race for each seed and takes
 * the median or the mean. For single strengths, Measure puts a new kart on a shared plain, brings
 * it up to speed and calls one measuring method through its member pointer. Keys and the plain's
 * surface outlast a measurement, so they are reset before the next one.
 */
#include "support/KartTrials.h"

#include "backend/player/User.h"
#include "engine/assets/Assets.h"
#include "engine/base/Random.h"
#include "engine/input/InputFeed.h"
#include "engine/math/Math.h"
#include "engine/scene/Scenes.h"
#include "engine/time/Time.h"
#include "kart/data/KartManager.h"
#include "kart/data/KartStatsDef.h"
#include "kart/physics/SurfaceData.h"
#include "net/game/GameHelper.h"
#include "net/room/Player.h"
#include "race/ai/Autopilot.h"
#include "race/core/LevelManager.h"
#include "race/ui/StartBoostController.h"
#include "support/EngineTest.h"
#include "support/TestRace.h"
#include "support/ThumbDriver.h"
#include "weapons/core/WeaponController.h"

#include <algorithm>

namespace {

// Counts on a frame being one fixed step, and rounds to the nearest whole number of them.
void RunFor(float seconds) {
    TestEngine::Frames(RoundToInt(seconds / Time::FixedStep()));
}

/// `eachFrame` is what the hands do beside steering.
void DriveAsAPerson(int seed, const Function<void()>& eachFrame = [] {}) {
    Input::ReleaseAll();
    // Nothing else is left to chance, and a hundredth of a second more makes another drive.
    const float reactionSeconds = 0.1f + Time::FixedStep() * static_cast<float>(seed % 10);
    // The last digit of the seed sets the reaction time, the rest delays the driver: seed 23
    // reacts three steps later than 0.1 s and lets two frames pass first.
    TestEngine::Frames(seed / 10);
    ThumbDriver driver(TestRace::OwnKart()->object, reactionSeconds);
    // The condition does the driving itself: each check steers, then lets the other hand act, then
    // looks whether the race is over.
    const auto driveOn = [&] {
        driver.Drive();
        eachFrame();
        return TestRace::State() == RaceState::FINISHED;
    };
    if (!TestEngine::RunUntil(driveOn, 300))
        throw std::runtime_error("the driver has lost its way");
    // The race can end with a key down, which would otherwise still be held in whatever comes
    // next.
    Input::ReleaseAll();
}

void StartWithTheBestBoost() {
    RaceController::Instance()->startHelper.TrySkipIntro();
    const auto holdNeedle = [] {
        const Ref<StartBoostController> start = Scenes::FindFirst<StartBoostController>();
        // Gas is on below the middle of the two marks and off above it, so the needle hovers
        // there: with marks at 0.6 and 0.8, the key is down below 0.7. Until the controller exists
        // the key stays up.
        Input::FeedKey(Key::Space, start && start->gasValue < (start->largeBoostStart + start->dangerPoint) / 2);
        return RaceController::Instance()->HasStarted();
    };
    if (!TestEngine::RunUntil(holdNeedle, 15))
        throw std::runtime_error("the race has not started");
}

/// Seconds a lap of the drive that has just ended.
float MeanLap() {
    return TestRace::OwnKart()->GetPlayerResult().totalTime / static_cast<float>(RaceController::Instance()->LapCount);
}

float Drive(const std::string& track, int seed, LapTrials::Driver driver) {
    // Seeded before the race loads, so that random choices made while loading repeat with the seed
    // too.
    Random::rules = Random(seed);
    TestRace::Load({.type = GameType::TIME_TRIAL, .trackID = track});
    TestRace::Start();
    if (driver == LapTrials::Driver::Computer)
        TestRace::Finish();
    else
        DriveAsAPerson(seed);
    return MeanLap();
}

float Race(const std::string& track, int seed, int rivals) {
    Random::rules = Random(seed);
    TestRace::Load({.trackID = track, .laps = 2, .bots = rivals});
    StartWithTheBestBoost();
    const WeaponController& weapons = *TestRace::OwnKart()->Get<WeaponController>();
    float secondsArmed = 0;
    DriveAsAPerson(seed, [&] {
        // Counts how long a weapon has been at hand, and starts over when there is none. After
        // more than a second Space goes down for one frame; the count is then cleared, so the next
        // frame lets go of the key. A weapon that is still there is fired again a second later.
        secondsArmed = weapons.HasWeapon() ? secondsArmed + Time::FixedStep() : 0;
        Input::FeedKey(Key::Space, secondsArmed > 1);
        if (secondsArmed > 1)
            secondsArmed = 0;
    });
    return MeanLap();
}

} // namespace

BackendPart LapTrials::Upgraded(std::string_view name, int upgrades) {
    BackendPart part{.Name = std::string(name)};
    // Uses are added one at a time until the level is reached, so nothing here needs to know how
    // many uses a level takes. Asking for more than the highest level stops at the highest.
    while (part.GetCurrentLevel() < std::min(upgrades, part.GetMaxLevel()))
        ++part.UsedCount;
    return part;
}

void LapTrials::Enter(const std::string& kartID, int level, const std::vector<BackendPart>& parts) {
    User& me = *User::Me();
    // The kart must be among the player's cars, as the entry found is changed at once.
    const auto car = std::ranges::find(me.Cars, kartID, &BackendCar::Name);
    car->IsUnlocked = true;
    car->Level = level;
    // Replaces all parts that the player had, so none are left from an earlier call.
    me.Parts = parts;
    me.SelectPartsForKart(kartID, parts);
    KartManager::Instance()->SelectKart(kartID);
}

std::vector<std::string> LapTrials::Tracks() {
    std::vector<std::string> tracks;
    for (const Ref<TrackDef>& track : LevelManager::Instance()->Levels)
        tracks.push_back(track->trackID);
    return tracks;
}

float LapTrials::Lap(const std::string& track, int drives, Driver driver) {
    // Lives through all the drives and ends with this call. A person's drives are made without it.
    std::optional<Autopilot> autopilot;
    if (driver == Driver::Computer)
        autopilot.emplace(Autopilot::usualDriver, Autopilot::Upgrades::OfPlayer);
    std::vector<float> laps;
    for (int seed = 1; seed <= drives; ++seed)
        laps.push_back(Drive(track, seed, driver));
    std::ranges::sort(laps);
    // With the median one botched drive hardly matters: 30, 31 and 50 give 31, and 30, 31, 33 and
    // 50 give (31 + 33) / 2 = 32. There must be at least one drive.
    const std::size_t half = laps.size() / 2;
    return laps.size() % 2 ? laps[half] : (laps[half - 1] + laps[half]) / 2;
}

float LapTrials::RacingLap(const std::string& track, int races, int rivals) {
    float sum = 0;
    for (int seed = 1; seed <= races; ++seed)
        sum += Race(track, seed, rivals);
    return sum / static_cast<float>(races);
}

std::span<const StrengthTrials::Strength> StrengthTrials::All() {
    using T = StrengthTrials;
    // Static, so that the span returned stays valid.
    static constexpr Strength all[] = {
        {"start", &T::MetresFromTheStart},
        {"top speed", &T::TopSpeed},
        {"bends", &T::DegreesRoundABend},
        {"drifts", &T::DegreesOfADrift},
        {"drift boost", &T::MetresWonByADriftBoost},
        {"jumps", &T::MetresOfAJump},
        {"grass", &T::SpeedOnGrass},
        {"sand", &T::SpeedOnSand},
        {"ice", &T::DegreesRoundABendOnIce},
    };
    return all;
}

StrengthTrials::StrengthTrials() : plain(AddGround({}, {5000, 5000})) {}

float StrengthTrials::Measure(const Strength& strength, const Ref<KartStatsDef>& stats) {
    // Several measurements end with Right still held, and some with another surface on the plain.
    Input::ReleaseAll();
    Cover("Asphalt");
    kart = AddOwnKart();
    kart.settings->KartStatsDef = stats;
    TestEngine::Frames();
    // Every measurement starts from this run-up on asphalt; one that needs another speed launches
    // the kart again.
    kart.Launch(stats->DefaultValues.MaxSpeed);
    RunFor(1);
    const float figure = (this->*strength.measure)();
    kart.object->DestroyNow();
    GameHelper::Instance()->GetPlayer()->PlayerItems.clear();
    return figure;
}

float StrengthTrials::MetresFromTheStart() {
    kart.Launch(0);
    return MetresIn(1.5f);
}

float StrengthTrials::TopSpeed() {
    RunFor(3);
    return kart.Speed();
}

float StrengthTrials::DegreesRoundABend() {
    Input::FeedKey(Key::Right, true);
    RunFor(0.5f);
    // Measured against the world's forward axis, so the kart must have set out along it.
    return Angle(kart.physics->velocity, Vec3::forward);
}

float StrengthTrials::DegreesOfADrift() {
    Input::FeedKey(Key::Right, true);
    float degrees = 0;
    // Adds up the turn of each frame instead of comparing the first course with the last, so that
    // three quarters of a circle count as 270 degrees and not as 90.
    for (int step = 0; step < 100; ++step) {
        const Vec3 course = kart.physics->velocity;
        TestEngine::Frames();
        degrees += Angle(course, kart.physics->velocity);
    }
    return degrees;
}

float StrengthTrials::MetresWonByADriftBoost() {
    const float before = kart.Speed();
    Input::FeedKey(Key::Right, true);
    constexpr int violetSparks = 1;
    TestEngine::RunUntil([&] { return kart.boosts->CurrentSparkStage() == violetSparks; });
    Input::FeedKey(Key::Right, false);
    kart.drift->ManualEndDrift();
    // Back to the speed before the drift, so that what the bend cost doesn't count. The result is
    // the way beyond what that speed alone would give: 80 m in two seconds after 37 m/s are 80 -
    // 74 = 6.
    kart.Launch(before);
    constexpr float seconds = 2;
    return MetresIn(seconds) - seconds * before;
}

float StrengthTrials::MetresOfAJump() {
    kart.physics->velocity.y = 15;
    const float begin = kart.Position().z;
    // Right after the push the kart may still count as grounded, which would end the jump before
    // it began.
    TestEngine::Frames(5);
    TestEngine::RunUntil([&] { return kart.physics->IsGrounded(); });
    return kart.Position().z - begin;
}

float StrengthTrials::SpeedOnGrass() {
    return SpeedOn("Grass");
}

float StrengthTrials::SpeedOnSand() {
    return SpeedOn("Sand");
}

float StrengthTrials::DegreesRoundABendOnIce() {
    // The ice comes only after the run-up, so the kart enters the bend with the speed it gained on
    // asphalt.
    Cover("Ice");
    return DegreesRoundABend();
}

float StrengthTrials::MetresIn(float seconds) const {
    const Vec3 begin = kart.Position();
    RunFor(seconds);
    // The straight line between both places, not the length of the path driven.
    return Distance(kart.Position(), begin);
}

float StrengthTrials::SpeedOn(std::string_view surface) {
    Cover(surface);
    RunFor(3);
    return kart.Speed();
}

void StrengthTrials::Cover(std::string_view surface) {
    plain->Get<SurfaceData>()->surfaceDef = Assets::Load<SurfaceDef>("Surfaces/" + std::string(surface));
}
