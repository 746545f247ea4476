/*
 * Brings a race to the moments that its displays are to be seen in, and lists them by name in
 * RaceSamples. The functions build on each other: Drive sets up a field at speed, ReachTheLine
 * moves it to the end of the lap, Finish ends the race, and the results follow from there. They
 * share the one running race and reuse it where its state allows, so the order of the list matters
 * for how often a race has to be loaded.
 */
#include "screens/RaceSamples.h"

#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Content.h"
#include "kart/physics/KartPhysicsController.h"
#include "kart/track/SplineSampler.h"
#include "net/game/GameHelper.h"
#include "net/room/Player.h"
#include "net/room/Room.h"
#include "presentation/emotes/VanityActionManager.h"
#include "progression/career/CareerDefs.h"
#include "race/camera/CameraFollowController.h"
#include "race/core/GameManager.h"
#include "race/core/LevelManager.h"
#include "race/results/ResultsController.h"
#include "race/ui/OnlineRaceDisplay.h"
#include "race/ui/UIController.h"
#include "support/Display.h"
#include "support/EngineTest.h"
#include "support/TestRace.h"
#include "weapons/core/DamageController.h"
#include "weapons/core/WeaponController.h"
#include "weapons/core/WeaponManager.h"
#include "weapons/drops/WeaponIds.h"
#include "weapons/objects/TargetLockController.h"

#include <filesystem>
#include <set>

namespace {

constexpr const char* track = "City_Speedway";
constexpr float racingSpeed = 24;
/// Where a long straight begins, in metres from the line, and the first checkpoint after it.
constexpr float straight = 600;
constexpr int checkpointAhead = 3;

void Seconds(double seconds) {
    // The condition never holds, so this runs for the whole time given.
    TestEngine::RunUntil([] { return false; }, seconds);
}

std::vector<std::shared_ptr<Player>> Drivers() {
    return GameHelper::Instance()->GetCurrentRoomPlayers();
}

UIController& Screen() {
    return *UIController::Instance();
}

/// With the longest names that drivers have.
void LoadFullGrid() {
    TestRace::Load({.trackID = track, .laps = 1, .bots = RaceRequest::mostBots});
    const char* names[] = {"The longest name on the grid", "Быстрый Ёжик", "闪电小熊猫", "Zoë Ünal"};
    std::size_t next = 0;
    // The four names go round: the fifth driver gets the first name again.
    for (const std::shared_ptr<Player>& driver : Drivers())
        driver->User->Username = names[next++ % std::size(names)];
}

void ShowIntro() {
    LoadFullGrid();
    Seconds(1.5);
}

void ShowCountdown() {
    // A race that is still before its start, such as the one ShowIntro leaves, is used as it is.
    if (!RaceController::Instance() || RaceController::Instance()->HasStarted())
        LoadFullGrid();
    RaceController::Instance()->startHelper.TrySkipIntro();
    Seconds(2);
}

void Put(LapCheck& kart, float metres, float aside) {
    // Evaluate takes a share of the whole track, and Repeat wraps it: on a track of 1000 metres,
    // 1030 metres become 1.03 and then 0.03. Places beyond the line are therefore valid.
    const MySplineResult place = kart.splineSampler->Evaluate(Repeat(metres / kart.splineLength, 1));
    kart.result = place;
    kart.transform->SetPose(place.GetPosition() + place.GetRight() * aside + Vec3::up * 0.2f, place.GetRotation());
    KartPhysicsController& physics = *kart.Get<KartPhysicsController>();
    // Comes after the new pose, so that the interpolation starts here and doesn't glide over from
    // the old place.
    physics.InitInterpolation();
    physics.velocity = place.GetDirection() * racingSpeed;
}

/// The whole field at speed on one stretch of road, the player's kart in the midst.
void Gather(float metres, int checkpoint) {
    // One distance for each kart, in the order of Karts, so the field may have no more than eight.
    // With metres at 600, kart 1 stands at 613 and 2.5 to the right, kart 6 at 594 and 2.5 to the
    // left; the player's own kart stays in the middle of the road.
    constexpr float ahead[] = {0, 13, 22, 31, 40, 49, -6, -15};
    int index = 0;
    for (const Ref<LapCheck>& kart : TestRace::Karts()) {
        kart->TargetCheckpoint = checkpoint;
        Put(*kart, metres + ahead[index], kart->IsMe() ? 0 : index % 2 ? 2.5f : -2.5f);
        ++index;
    }
    CameraFollowController::Instance()->SetStarting(true);
    CameraFollowController::Instance()->SetFollow();
}

/// Each moment begins alike, whatever the last one has left.
void Drive() {
    // Loads a new race only if there is none or the last one is past racing. A race that hasn't
    // started yet is started, and one that is running goes on.
    if (!RaceController::Instance() || TestRace::State() > RaceState::RACE)
        LoadFullGrid();
    if (TestRace::State() != RaceState::RACE) {
        TestRace::Start();
        Seconds(2);
    }
    WeaponManager::Instance()->ClearAllItems(false);
    for (const Ref<LapCheck>& kart : TestRace::Karts()) {
        kart->Get<WeaponController>()->ClearItem();
        kart->Get<DamageController>()->DamageTimer = 10;
    }
    // Other moments switch these pieces on, and ShowOnline hides the exit button, so both have to
    // be undone here.
    for (const char* piece : {"WrongWay", "TargetLock", "FinalLap", "Online"})
        Display::Piece(piece)->SetActive(false);
    for (const Ref<SceneObject>& button : {Screen().exitButton, Screen().resetButton})
        button->SetActive(true);
    Gather(straight, checkpointAhead);
    Seconds(0.5);
}

// The returned function keeps its own copies of the action and the time, so it can be called long
// after this one has returned. The time is how long the action's effects have before the moment is
// looked at.
std::function<void()> Driving(std::function<void()> happens, double seconds) {
    return [=] {
        Drive();
        happens();
        Seconds(seconds);
    };
}

void Hit(std::size_t shooter, std::size_t target, std::string_view weapon) {
    // The shooter counts in Drivers and the target in Karts. Both use at(), which throws if the
    // grid is too small.
    TestRace::Karts().at(target)->Get<DamageController>()->ReceiveDamageThisClient(Drivers().at(shooter)->ID,
                                                                                   std::string(weapon));
}

void ShowEmotes() {
    const Ref<VanityAction> emote = VanityActionManager::Instance()->GetEmoteDef(0);
    for (const std::shared_ptr<Player>& driver : Drivers())
        VanityActionManager::OnVanityActionReceived.Raise(emote, driver->ID);
}

void ShowOnline() {
    OnlineRaceDisplay& online = *Screen().onlineRoot->Get<OnlineRaceDisplay>();
    Screen().exitButton->SetActive(false);
    Screen().onlineRoot->SetActive(true);
    online.ShowTimeLeft(9.9f);
    // This race doesn't end, and it would notice.
    online.SetEnabled(false);
}

/// Those are seen from behind.
bool IsDropped(std::string_view weapon) {
    return weapon == WeaponIds::tnt || weapon == WeaponIds::mine || weapon == WeaponIds::tripleMine;
}

void UseWeapon(std::string_view weapon) {
    Drive();
    // After Drive, kart 1 is 13 metres ahead of kart 0, so what it drops lies on the road between
    // them.
    WeaponController& slot = *TestRace::Karts().at(IsDropped(weapon) ? 1 : 0)->Get<WeaponController>();
    slot.ReceiveItem(weapon);
    slot.TryUseWeapon();
    Seconds(0.3);
}

void ShowEffect(const std::string& name) {
    // Kept between calls, so that the effect shown before is removed and two are never seen
    // together.
    static Ref<SceneObject> last;
    if (last)
        last->Destroy();
    Drive();
    // The effect is a child of the player's kart and moves along with it.
    last = SceneObject::Create(Assets::Load<SceneObject>("Effects/" + name), TestRace::OwnKart()->object);
    last->transform->SetLocalPosition({-2.5f, 0.5f, 4});
    Seconds(0.1);
}

/// Three that any race moves on, and one that it doesn't.
void GiveQuests() {
    std::vector<QuestData::QuestSlot>& daily = User::Me()->QuestData.Quests.at(0);
    // The old quests go first, so the list holds exactly these four however often this runs.
    daily.clear();
    const std::tuple<const char*, int, int> quests[] = {{"FINISH_X_RACES", 2, 3},
                                                        {"DRIVE_X_METERS", 8000, 10'000},
                                                        {"X_PODIUMS_WITHOUT_ITEMS", 1, 2},
                                                        {"X_LAPS", 2, 9}};
    for (const auto& [id, progress, target] : quests) {
        daily.emplace_back().QuestId = id;
        daily.back().Progress = progress;
        daily.back().TargetProgress = target;
    }
}

/// The player leads, and is about to win.
void ReachTheLine() {
    Drive();
    GiveQuests();
    const float length = TestRace::OwnKart()->splineLength;
    // The foremost of the field stands 70 - 49 = 21 metres before the line and the player 15,
    // which is a lead of 6. At 24 metres a second, the 0.2 seconds below take about 5 metres, so
    // the line is still ahead.
    Gather(length - 70, 0);
    Put(*TestRace::OwnKart(), length - 15, 0);
    Seconds(0.2);
}

void Finish() {
    // If the player has already finished, that race is kept. This lets ShowQuests and
    // ShowUsualResults go on from where FinishDisplay ended.
    if (!RaceController::Instance() || !TestRace::OwnKart()->GetPlayerResult().finished)
        ReachTheLine();
    TestRace::Finish();
    Seconds(2);
}

void FinishTimeTrial() {
    TestRace::Load({.type = GameType::TIME_TRIAL, .trackID = track});
    // One lap is enough, since ReachTheLine puts the kart at the end of it. Drive, which is called
    // there, keeps this race and doesn't load the full grid.
    RaceController::Instance()->LapCount = 1;
    TestRace::Start();
    ReachTheLine();
    Finish();
}

void ShowQuests() {
    Finish();
    Seconds(1.2);
}

/// The last two have not finished, and lost their connection.
void PublishResults() {
    // One time for each place, so there may be no more than eight drivers. The lap times below add
    // up to 121.5, the winner's total. The change in rating falls by 7 with each place, from 24
    // for the first to -25 for the eighth.
    const double times[] = {121.5, 122.25, 124, 128.75, 133.5, 140, 0, -1};
    Json results = Json::List();
    int place = 0;
    for (const std::shared_ptr<Player>& driver : Drivers()) {
        driver->ClientData.Set("LapTimes", Json::List({41.5, 40.25, 39.75}));
        results.Append(Json::ParseOrThrow(fmt::format(R"({{"ClientID": {}, "TotalTime": {}, "DeltaSkillRating": {}}})",
                                                      driver->ID, times[place], 24 - 7 * place)));
        ++place;
    }
    // The results have to be in the room's data before SetResults is called.
    GameHelper::Instance()->GetRoom()->RoomData.Set("Results", results);
    ResultsController::SetResults();
}

/// Without the flight round the podium.
void ShowResults() {
    TestRace::ShowResults();
    TestEngine::Frames(2);
    // Two frames after the results open, Enter skips the flight; the five seconds then let the
    // display come to rest.
    Display::Press(Key::Enter);
    Seconds(5);
}

void ShowUsualResults() {
    Finish();
    PublishResults();
    ShowResults();
}

void ShowRankedResults() {
    // Starts from a new grid and goes straight to the results without driving. Room, game type,
    // queue and pass are set before PublishResults, so that they are in place when the results are
    // made.
    LoadFullGrid();
    GameHelper& game = *GameHelper::Instance();
    game.netClient.Room = game.GetRoom();
    game.netClient.Me = game.GetPlayer();
    GameManager::SetGameType(GameType::MULTIPLAYER);
    game.GetRoom()->RoomData.Set("queue", "Ranked");
    Shared::sharedData().ZestPassData.ZestPassEnabled = true;
    Shared::sharedData().ZestPassData.TokensPerPlacement = {12, 9, 6};
    PublishResults();
    ShowResults();
}

/// One lap, with the goals that need most room.
void StartCareerLevel() {
    const Ref<CareerLevelDef> fireworks = Assets::Load<CareerCupDef>("Career/CityCup")->careerLevelDefs[6];
    // The level is changed before Load, so that the race starts with these values. The race goal
    // and the first extra goal of the other level change places.
    const Ref<CareerLevelDef> level = TestRace::ChooseCareerLevel();
    level->lapCount = 1;
    level->opponents = {fireworks->opponents.front()};
    level->raceGoal = fireworks->extraGoal1;
    level->extraGoal1 = fireworks->raceGoal;
    level->extraGoal2 = fireworks->extraGoal2;
    TestRace::Load({.type = GameType::CAREER, .trackID = track});
    TestRace::Start();
    Seconds(4);
}

void ShowMedals() {
    StartCareerLevel();
    Finish();
}

void ShowMedalsInResults() {
    ShowMedals();
    ShowResults();
}

void RunAgainstTheClock() {
    TestRace::ChooseCareerLevel()->startTime = 3;
    TestRace::Load({.type = GameType::CHALLENGE, .trackID = track});
    TestRace::Start();
    Seconds(1.2);
    // Of the 3 seconds, 1.2 have passed when 2 are added, and 0.5 more pass after that, which
    // leaves about 3.3.
    RaceController::Instance()->AddChallengeTime(2, GameType::CHALLENGE);
    Seconds(0.5);
}

void RunOutOfTime() {
    RunAgainstTheClock();
    // Ends the race directly, not by way of Finish, which would first bring the player's kart to
    // the line.
    TestRace::Finish();
    Seconds(2);
}

void BeatTheClock() {
    // Cup and level are chosen before Load. The index needs a cup with at least four levels.
    LevelManager::selectedCup = Assets::Load<CareerCupDef>("Career/AuroraCup");
    LevelManager::Instance()->CareerCups = {LevelManager::selectedCup};
    GameManager::careerLevel = LevelManager::selectedCup->careerLevelDefs[3];
    TestRace::Load({.type = GameType::CHALLENGE, .trackID = track});
    TestRace::Start();
    Finish();
}

std::vector<RaceSample> WeaponsAndEffects() {
    std::vector<RaceSample> samples;
    for (const std::string_view weapon : WeaponIds::all)
        samples.emplace_back(fmt::format("Weapon_{}", weapon), [=] { UseWeapon(weapon); });
    using namespace WeaponIds;
    for (const std::string_view weapon : {explosiveBoost, rocket, bigRocket, bomb, tnt, mine, horn, emp})
        samples.emplace_back(fmt::format("Weapon_{}_Hit", weapon), Driving([=] { Hit(1, 0, weapon); }, 0.2));
    // A directory is listed in no fixed order. The set sorts the names, and files that differ only
    // in their extension give one sample.
    std::set<std::string> effects;
    for (const auto& file : std::filesystem::directory_iterator(Content::FolderBesideProgram() + "/Effects"))
        effects.insert(file.path().stem());
    for (const std::string& effect : effects)
        samples.emplace_back("Effect_" + effect, [=] { ShowEffect(effect); });
    return samples;
}

std::vector<RaceSample> AllSamples() {
    // The order saves loading: the countdown goes on from the intro, the driving moments share a
    // race, and the finish, quests and usual results follow on the same one.
    std::vector<RaceSample> samples{
        {"IntroDisplay", ShowIntro},
        {"CountdownDisplay", ShowCountdown},
        {"PlaceDisplay", Drive},
        {"HitDisplay", Driving([] { Hit(3, 0, WeaponIds::rocket); }, 0.4)},
        {"FragDisplay", Driving([] { Hit(0, 1, WeaponIds::rocket); }, 0.4)},
        {"WrongWayDisplay", Driving([] { Screen().ActivateWrongWayElements(true); }, 0.1)},
        {"TargetLockDisplay", Driving([] { Screen().targetLockController->ShowTargetLock(); }, 0.1)},
        {"FinalLapDisplay", Driving([] { LapCheck::OnFinishedLap.Raise(TestRace::OwnKart()); }, 0.8)},
        {"WeaponDisplay", Driving([] { TestRace::OwnKart()->Get<WeaponController>()->ReceiveItem("BOOSTX3"); }, 0.3)},
        {"EmoteDisplay", Driving(ShowEmotes, 0.6)},
        {"EmoteChoice", Driving([] { Display::Press(Key::Tab); }, 0.1)},
        {"OnlineDisplay", Driving(ShowOnline, 0.1)},
        {"FinishLine", ReachTheLine},
        {"FinishDisplay", Finish},
        {"QuestDisplay", ShowQuests},
        {"ResultsDisplay", ShowUsualResults},
        {"ResultsDisplay_Ranked", ShowRankedResults},
        {"GoalsDisplay", StartCareerLevel},
        {"GoalsDisplay_Medals", ShowMedals},
        {"ResultsDisplay_Medals", ShowMedalsInResults},
        {"ChallengeDisplay", RunAgainstTheClock},
        {"ChallengeDisplay_Completed", BeatTheClock},
        {"ChallengeDisplay_OutOfTime", RunOutOfTime},
        {"TimeTrialDisplay", FinishTimeTrial},
    };
    // While the first race is on.
    const auto finish = std::ranges::find(samples, "FinishLine", &RaceSample::name);
    // Inserted before FinishLine, the weapons and effects also use the race that is still running;
    // after it, Drive would have to load another. The inserter moves on with each element and
    // keeps their order.
    std::ranges::copy(WeaponsAndEffects(), std::inserter(samples, finish));
    return samples;
}

} // namespace

const std::vector<RaceSample>& RaceSamples() {
    // Built at the first call and kept, so the reference stays valid and the effects folder is
    // read once.
    static const std::vector<RaceSample> samples = AllSamples();
    return samples;
}
