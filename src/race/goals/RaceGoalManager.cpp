/*
 * Judges career races and keeps the medals of each level as bits: 1 for the race goal, 2 and 4 for
 * the extra goals. A race start clears the last verdict and takes hold of the player's kart, whose
 * components do much of the counting. CareerRaceEnd freezes the counts, judges them, and passes
 * the bits to the server and to careerCache. A successful login merges the server's record into
 * that cache and sends back the differences. Medal totals are summed from the cache whenever they
 * are asked for.
 */
#include "race/goals/RaceGoalManager.h"

#include "backend/client/Backend.h"
#include "backend/player/User.h"
#include "engine/documents/Settings.h"
#include "kart/physics/KartBatteryController.h"
#include "kart/physics/KartBoostController.h"
#include "kart/physics/KartPhysicsController.h"
#include "matchmaking/MatchmakingHelper.h"
#include "net/game/GameHelper.h"
#include "progression/career/CareerDefs.h"
#include "progression/career/FtueCupController.h"
#include "progression/quests/QuestManager.h"
#include "race/core/GameManager.h"
#include "race/core/LevelManager.h"
#include "race/core/RaceController.h"
#include "race/ghosts/GhostPlayer.h"
#include "race/results/ResultsController.h"
#include "race/ui/UIController.h"
#include "ui/tutorial/MenuTutorialController.h"

#include <algorithm>

namespace {

// Stored values are found by these strings, so a changed key would no longer find what was saved
// under the old one.
constexpr std::string_view firstRaceFinishedKey = "FIRST_CAREER_RACE_FINISHED";
constexpr std::string_view levelProgressKey = "CareerLevelProgress";

const std::vector<Ref<CareerCupDef>>& Cups() {
    return LevelManager::Instance()->CareerCups;
}

// The callback gets the cup's index, because medals are stored by index. Empty and secret cups are
// skipped but keep their place in the numbering.
int SumOverListedCups(auto countOfCup) {
    int sum = 0;
    for (int cup = 0; cup < std::ssize(Cups()); ++cup)
        if (Cups()[cup] && !Cups()[cup]->secret)
            sum += countOfCup(cup);
    return sum;
}

/// Cup and track of the current level; nothing unless it is in the selected cup, and that in the career.
std::optional<std::pair<int, int>> FindCurrentLevel() {
    // An empty selectedCup would match an empty entry of the list, so the entry that is found must
    // be tested as well.
    const auto cup = std::ranges::find(Cups(), LevelManager::selectedCup);
    if (cup == Cups().end() || !*cup)
        return {};
    const std::vector<Ref<CareerLevelDef>>& levels = (*cup)->careerLevelDefs;
    const auto level = std::ranges::find(levels, GameManager::careerLevel);
    if (level == levels.end())
        return {};
    // Iterator distances become indices: the first level of the second cup gives (1, 0).
    return std::pair(static_cast<int>(cup - Cups().begin()), static_cast<int>(level - levels.begin()));
}

// The pointer leads into SortedResults and holds only until that list changes. It is null when the
// player has no result there.
const RaceResult* OwnResult() {
    const std::vector<RaceResult>& results = ResultsController::SortedResults;
    const auto own = std::ranges::find_if(results, [](const RaceResult& result) { return result.Player->IsMe; });
    return own == results.end() ? nullptr : &*own;
}

// Laps of zero or less don't count. The comparison is strict, so on equal laps the driver who
// comes earlier in the results keeps the title. Without a single valid lap nobody has it, and the
// answer is false.
bool HasFastestLap() {
    std::optional<float> best;
    bool isOwn = false;
    for (const RaceResult& result : ResultsController::SortedResults) {
        for (const float lap : result.LapTimes) {
            if (lap > 0 && (!best || lap < *best)) {
                best = lap;
                isOwn = result.Player->IsMe;
            }
        }
    }
    return isOwn;
}

// Cup and track are those of the level just passed, not of the one that follows. This only sets
// the value; CareerRaceEnd saves the settings afterwards.
void NoteFirstPass(int cup, int track) {
    const Json progress = Json::Object({{"NEXTCAREERLEVEL", true}, {"NEXTLEVELCUP", cup}, {"NEXTLEVELTRACK", track}});
    Settings::Set(levelProgressKey, progress.Text());
    if (cup == 0 && track == 0)
        MenuTutorialController::startCareerTutorial = true;
}

} // namespace

void RaceGoalManager::OnAwake() {
    RaceController::OnRaceStart.Add(this, &RaceGoalManager::OnRaceStart);
    UIController::OnExitButton.Add(this, [this] { isMultiplayerCareer = false; });
    GameHelper::OnDisconnected.Add(this, [this](DisconnectReason) { isMultiplayerCareer = false; });
    MatchmakingHelper::OnDisconnected.Add(this, [this](DisconnectReason) { OnMatchmakingDisconnected(); });
    MatchmakingHelper::OnMatchFound.Add(this,
                                        [this](const MatchmakingResult&) { ignoreNextMatchmakingDisconnect = true; });
    Backend::OnLogin.Add(this, &RaceGoalManager::OnLogin);
    // A cache kept beyond the switch would be merged with the new account's record and sent up as
    // its medals.
    Backend::OnAccountSwitched.Add(this, [this] { careerCache.Forget(); });
}

bool RaceGoalManager::CheckForCareerRace() const {
    return GameManager::careerLevel && (IsCareerLevel(GameManager::gameType) || isMultiplayerCareer);
}

bool RaceGoalManager::HasFinishedFirstRace() {
    return Settings::Int(firstRaceFinishedKey) > 0;
}

// The event comes last, so that its listeners already find the new kart and a cleared verdict.
// Without the clearing, GetGoalProgress would go on answering with the frozen counts of the
// previous race.
void RaceGoalManager::OnRaceStart() {
    playerKart = GameHelper::Instance()->GetPlayer()->Kart();
    lastRaceBits = 0;
    judgedProgress.clear();
    if (CheckForCareerRace())
        OnCareerRaceStart.Raise(LevelManager::Instance()->GetCurrentCareerLevelID());
}

void RaceGoalManager::OnMatchmakingDisconnected() {
    // The exchange uses the flag up: one disconnect after a found match is forgiven, and the next
    // one ends the online career race.
    if (!std::exchange(ignoreNextMatchmakingDisconnect, false))
        isMultiplayerCareer = false;
}

bool RaceGoalManager::IsRaceGoalMet() const {
    return GameManager::careerLevel && CheckGoalSuccess(GameManager::careerLevel->raceGoal);
}

bool RaceGoalManager::IsRaceExtraGoal1Met() const {
    return GameManager::careerLevel && CheckGoalSuccess(GameManager::careerLevel->extraGoal1);
}

bool RaceGoalManager::CheckGoalSuccess(const Ref<CareerGoalDef>& goal) const {
    if (!goal)
        return false;
    switch (goal->goalType) {
    case CareerGoalType::PLACEMENT:
        // A better place also passes: a required value of 3 accepts places 1, 2 and 3.
        return ResultsController::GetLatestPlayerPlacement() <= goal->requiredValue;
    case CareerGoalType::FASTESTLAP:
        return HasFastestLap();
    case CareerGoalType::GHOST:
        return HasBeatenGhost();
    case CareerGoalType::FINISH:
        return true;
    default:
        // Without a kart the progress is empty. An empty optional compares as less than any
        // number, so the goal then counts as missed.
        return GetGoalProgress(*goal) >= goal->requiredValue;
    }
}

bool RaceGoalManager::HasBeatenGhost() const {
    const RaceResult* own = OwnResult();
    // Without a ghost the comparison with an empty optional is false, so nothing is beaten. An
    // equal time doesn't beat it either.
    return own && own->HasFinished() && own->TotalTime < GetGhostTime();
}

std::optional<float> RaceGoalManager::GetGhostTime() const {
    return ghost ? std::optional(ghost->GetGhostData().totalTime) : std::nullopt;
}

std::optional<int> RaceGoalManager::GetGoalProgress(const CareerGoalDef& goal) const {
    if (!playerKart)
        return {};
    // Once a race is judged, its frozen count wins over the live one. The key is the goal's type,
    // which is enough because the count depends on the type and not on the required value.
    if (const auto judged = judgedProgress.find(goal.goalType); judged != judgedProgress.end())
        return judged->second;
    const KartBoostController& boosts = *playerKart->Get<KartBoostController>();
    switch (goal.goalType) {
    case CareerGoalType::BOLTS:
        return playerKart->Get<KartBatteryController>()->GetCollectedCoinAmount();
    case CareerGoalType::DRIFT:
        return playerKart->Get<KartPhysicsController>()->GetDistanceDrifted();
    case CareerGoalType::DRIFTBOOST:
        return static_cast<int>(boosts.GetDriftBoosts().size());
    case CareerGoalType::JUMPBOOST:
        return boosts.GetLandingBoostsCount();
    case CareerGoalType::HITENEMY:
        return QuestManager::Instance()->raceStatistics.playersHitTotal;
    case CareerGoalType::PURPLEBOOST:
        // Only drift boosts of type DRIFT_RED count here: two of them among five drift boosts give
        // 2, while a DRIFTBOOST goal would get 5.
        return static_cast<int>(std::ranges::count(boosts.GetDriftBoosts(), BoostType::DRIFT_RED,
                                                   &KartBoostController::BoostDef::boostType));
    default:
        return {};
    }
}

// The order of steps matters: freeze the counts, judge by them, store the medals, save, and only
// then tell the listeners, who can already read the new verdict and medals.
void RaceGoalManager::CareerRaceEnd() {
    if (!CheckForCareerRace())
        return;
    const Ref<FtueCupController>& firstCup = FtueCupController::Instance();
    const bool isFirstCupRace = firstCup->IsFtueCupRace();
    // Written for a lost race too, since the key stands for having finished one, not for having
    // passed.
    Settings::Set(firstRaceFinishedKey, 1);
    // CheckForCareerRace reads this flag, so it may be cleared only after the check above. From
    // here on an online race no longer counts as a career race.
    isMultiplayerCareer = false;

    // This must come before JudgeRace, which reads the counts through GetGoalProgress. If two
    // goals share a type, the first entry stays and serves both.
    for (const Ref<CareerGoalDef>& goal : GameManager::careerLevel->Goals())
        if (goal)
            judgedProgress.emplace(goal->goalType, GetGoalProgress(*goal));
    lastRaceBits = JudgeRace(*GameManager::careerLevel);
    // JudgeRace gives 0 whenever the race goal is missed, so any bit at all means that it was met.
    const bool raceGoalSuccess = lastRaceBits != 0;
    if (const std::optional<LevelPlace> place = FindCurrentLevel(); !place)
        Log::Error("The career level is not in the selected cup: its medals are not stored");
    else if (raceGoalSuccess)
        SetCareerBits(place->first, place->second, lastRaceBits);
    Settings::Save();

    // A failed race of the first cup raises no event; any other career race does, won or lost.
    if (raceGoalSuccess || !isFirstCupRace)
        OnCareerRaceEnd.Raise(LevelManager::Instance()->GetCurrentCareerLevelID());
    if (raceGoalSuccess && isFirstCupRace)
        firstCup->OnFtueRacePassed();
}

/// Extra goals count only together with the race goal.
int RaceGoalManager::JudgeRace(const CareerLevelDef& level) const {
    if (!CheckGoalSuccess(level.raceGoal))
        return 0;
    // The race goal with the second extra goal gives 1 | 4 = 5. GoalStatesOf unpacks the same
    // bits, so the two must change together.
    return 1 | (CheckGoalSuccess(level.extraGoal1) ? 2 : 0) | (CheckGoalSuccess(level.extraGoal2) ? 4 : 0);
}

void RaceGoalManager::SetCareerBits(int cup, int track, int bits) {
    // Ask before the merge below: once the new bits are in the cache, a first pass can't be told
    // from a repeated one.
    if (!GetGoalStates(cup, track)[0])
        NoteFirstPass(cup, track);
    Backend::Instance()->SaveCareerProgress(cup, track, static_cast<std::uint8_t>(bits));
    careerCache.Merge({{cup, track, bits}});
}

void RaceGoalManager::OnLogin(bool success) {
    // The list of uploaded levels starts empty, so each login tries again what an earlier one
    // failed to bring across.
    if (success)
        SyncCareerData({});
}

/// Sends what the server has missed, one level at a time. No level goes twice, whatever the server makes of it.
void RaceGoalManager::SyncCareerData(std::vector<LevelPlace> uploaded) {
    const std::vector<CareerReward>& onServer = User::Me()->Career;
    careerCache.Merge(onServer);
    // Looks for the first cached level whose bits differ from the server's and that this chain
    // hasn't sent yet.
    const auto missed = std::ranges::find_if(careerCache.Records(), [&](const CareerReward& level) {
        return level.RewardBits != CareerCache::BitsIn(onServer, level.CupId, level.TrackId) &&
               std::ranges::count(uploaded, LevelPlace(level.CupId, level.TrackId)) == 0;
    });
    if (missed == careerCache.Records().end())
        return;
    // The list grows by one with each request, which bounds the chain at one upload for each
    // cached level, even if the server's record never changes.
    uploaded.emplace_back(missed->CupId, missed->TrackId);
    Backend::Instance()->SaveCareerProgress(missed->CupId, missed->TrackId,
                                            static_cast<std::uint8_t>(missed->RewardBits),
                                            [self = Ref(this), uploaded](HttpRequest& request) {
                                                // The next level goes out only after a successful
                                                // reply; a failure ends the chain until the next
                                                // login.
                                                if (self && request.IsSuccess())
                                                    self->SyncCareerData(uploaded);
                                            });
}

int RaceGoalManager::GetTotalMedalsCollected() const {
    return SumOverListedCups([this](int cup) { return GetCupCollectedMedals(cup); });
}

int RaceGoalManager::GetPrimaryGoalsCompleted() const {
    return SumOverListedCups([this](int cup) {
        int primary = 0;
        GetCupCollectedMedals(cup, &primary);
        return primary;
    });
}

// A cup with two levels whose bits are 5 and 1 gives 3 medals, 2 of them primary. An index out of
// range throws, and the cup at that index must not be empty.
int RaceGoalManager::GetCupCollectedMedals(int cupIndex, int* primaryMedals) const {
    int medals = 0, primary = 0;
    for (int track = 0; track < Cups().at(cupIndex)->LevelCount(); ++track) {
        const GoalStates states = GetGoalStates(cupIndex, track);
        medals += CountMedals(states);
        primary += states[0];
    }
    if (primaryMedals)
        *primaryMedals = primary;
    return medals;
}

// Answers for a secret cup too, unlike the career totals below.
int RaceGoalManager::GetTotalCupMedals(int cupIndex) const {
    return CareerLevelDef::goalCount * Cups().at(cupIndex)->LevelCount();
}

// Covers the same cups as GetTotalMedalsCollected, so the two numbers can be set against each
// other.
int RaceGoalManager::GetTotalCareerMedals() const {
    return CareerLevelDef::goalCount * GetCareerLevelCount();
}

int RaceGoalManager::GetCareerLevelCount() const {
    return SumOverListedCups([](int cup) { return Cups()[cup]->LevelCount(); });
}
