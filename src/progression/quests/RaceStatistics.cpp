/*
 * Keeps count of what the local player does in one race and turns the counts into progress for a
 * quest. Listen ties the handlers to events of weapons, damage, laps, emotes and karts, which
 * raise plain counters while the race runs. Reset must come at the start, as it fetches the kart
 * that many answers are read from, and ReadResults at the end, as it brings places and lap times.
 * AmountFor then picks a function by the quest's typeID, or else adds up the props that were hit.
 */
#include "progression/quests/RaceStatistics.h"

#include "backend/player/User.h"
#include "engine/math/Scalars.h"
#include "engine/time/Time.h"
#include "kart/physics/KartBatteryController.h"
#include "kart/physics/KartBoostController.h"
#include "kart/physics/KartCollisionManager.h"
#include "kart/physics/KartPhysicsController.h"
#include "net/game/GameHelper.h"
#include "net/room/Player.h"
#include "presentation/emotes/VanityActionManager.h"
#include "progression/quests/QuestUtility.h"
#include "race/core/LapCheck.h"
#include "race/core/LevelManager.h"
#include "weapons/core/DamageController.h"
#include "weapons/core/WeaponController.h"
#include "weapons/core/WeaponManager.h"
#include "weapons/drops/WeaponIds.h"
#include "weapons/pickups/EventCollectableController.h"

#include <algorithm>
#include <numeric>

namespace {

/// An emote within this time after a hit is about that hit.
constexpr double secondsOfGloating = 10;

// Dereferences the kart, so there must be one; AmountFor sees to that before it enters the table.
const KartBoostController& Boosts(const RaceStatistics& race) {
    return *race.kart->Get<KartBoostController>();
}

int PurpleBoosts(const RaceStatistics& race) {
    return static_cast<int>(std::ranges::count(Boosts(race).GetDriftBoosts(), BoostType::DRIFT_RED,
                                               &KartBoostController::BoostDef::boostType));
}

bool IsWorn(const QuestDef& quest) {
    const std::string look = User::Me()->UserData.Text();
    // The quotes make an id match as a whole string: hat isn't found in "hat_red". One match is
    // enough, and a quest that lists no cosmetics counts as not worn.
    return std::ranges::any_of(quest.requiredCharacterCosmetic,
                               [&](const std::string& id) { return look.contains('"' + id + '"'); });
}

int PropHits(const RaceStatistics& race, const QuestDef& quest) {
    int hits = 0;
    // A kind that wasn't hit has no entry and adds nothing. With 3 hits of one listed kind and 2
    // of another the sum is 5; an empty list gives 0.
    for (const DynamicPropType kind : quest.targetDynamicProps)
        if (const auto found = race.dynamicPropHits.find(kind); found != race.dynamicPropHits.end())
            hits += found->second;
    return hits;
}

using Race = const RaceStatistics&;
using Quest = const QuestDef&;

// The lambdas capture nothing, so they fit plain function pointers, and they use the kart
// unchecked, because AmountFor has checked it. Yes-or-no conditions become 1 or 0 through int{}.
// For BEAT_X, third place among 8 gives 8 - 3 = 5; a player missing from the results is placed
// last and gets 0.
const std::map<std::string_view, int (*)(Race, Quest)> amounts{
    {"FINISH_X_RACES", [](Race, Quest) { return 1; }},
    {"FINISH_3_CAREER_RACES", [](Race, Quest) { return 1; }},
    {"X_LAPS", [](Race race, Quest) { return race.LapsRaced(); }},
    {"X_RACES_WITH_3_LAPS", [](Race race, Quest) { return int{race.LapsRaced() > 3}; }},
    {"DRIVE_X_METERS", [](Race race, Quest) { return race.kart->Get<KartPhysicsController>()->GetDistanceDriven(); }},
    {"DRIFT_X_METERS", [](Race race, Quest) { return race.kart->Get<KartPhysicsController>()->GetDistanceDrifted(); }},

    {"BEAT_X", [](Race race, Quest) { return race.fieldSize - race.Placement(); }},
    {"EARN_X_TROPHIES", [](Race race, Quest) { return race.EarnedTrophies(); }},
    {"X_WINS", [](Race race, Quest) { return int{race.HasWon()}; }},
    {"X_WINS_WITHOUT_ITEMS", [](Race race, Quest) { return int{race.HasWon() && race.itemsUsed == 0}; }},
    {"X_WINS_WHILE_WEARING", [](Race race, Quest quest) { return int{race.HasWon() && IsWorn(quest)}; }},
    {"WIN_X_CAREER_DUEL", [](Race race, Quest) { return int{race.HasWon() && race.fieldSize == 2}; }},
    {"X_PODIUM", [](Race race, Quest) { return int{race.IsOnPodium()}; }},
    {"X_PODIUMS_WITHOUT_ITEMS", [](Race race, Quest) { return int{race.IsOnPodium() && race.itemsUsed == 0}; }},
    {"X_FASTEST_LAPS", [](Race race, Quest) { return int{race.HasFastestLap()}; }},
    {"X_TIME_TRIAL_IMPROVEMENT", [](Race race, Quest) { return int{race.HasImprovedTime()}; }},
    {"FINAL_LAP_CATCHUP", [](Race race, Quest) { return int{race.finalLapCatchup}; }},

    {"X_DRIFT_BOOSTS", [](Race race, Quest) { return static_cast<int>(Boosts(race).GetDriftBoosts().size()); }},
    {"X_PURPLE_BOOSTS", [](Race race, Quest) { return PurpleBoosts(race); }},
    {"X_JUMP_BOOSTS", [](Race race, Quest) { return Boosts(race).GetLandingBoostsCount(); }},
    {"X_BOOST_PADS", [](Race race, Quest) { return race.boostpads; }},
    {"X_PERFECT_START_BOOSTS",
     [](Race race, Quest) { return int{Boosts(race).GetStartBoostType() == BoostType::START_3}; }},

    {"COLLECT_X_LIGHTNINGS",
     [](Race race, Quest) { return race.kart->Get<KartBatteryController>()->GetCollectedCoinAmount(); }},
    {"COLLECT_X_EVENT_COLLECTABLES",
     [](Race race, Quest) {
         return race.kart->Get<KartEventCollectableController>()->GetCollectedCollectableAmount();
     }},
    {"X_BUMPS", [](Race race, Quest) { return race.bumps; }},

    {"X_ITEMS_USED", [](Race race, Quest) { return race.itemsUsed; }},
    {"X_MINE_USE", [](Race race, Quest) { return race.mineUses; }},
    {"X_ROCKET_USE", [](Race race, Quest) { return race.rocketUses; }},
    {"HIT_X_PLAYERS", [](Race race, Quest) { return race.playersHitTotal; }},
    {"X_EMP", [](Race race, Quest) { return race.empHits; }},
    {"X_GRENADE", [](Race race, Quest) { return race.grenadeHits; }},
    {"X_TESLA", [](Race race, Quest) { return race.teslaHits; }},
    {"X_TESLA_MULTI", [](Race race, Quest) { return race.teslaMultiHits; }},
    {"X_TESLA_ROCKETS", [](Race race, Quest) { return race.teslaRocketBlocks; }},
    {"X_MINE", [](Race race, Quest) { return race.mineHits; }},
    {"X_OVERCHARGE", [](Race race, Quest) { return race.overchargeHits; }},
    {"X_OVERCHARGE_OVERTAKE", [](Race race, Quest) { return race.overchargeOvertakes; }},
    {"X_ROCKET", [](Race race, Quest) { return race.rocketHits; }},
    {"X_TNT", [](Race race, Quest) { return race.tntHits; }},
    {"X_TNT_MULTI", [](Race race, Quest) { return race.tntMultiHits; }},
    {"X_PLAYER_HIT_WHILE_WEARING", [](Race race, Quest quest) { return IsWorn(quest) ? race.playersHitTotal : 0; }},
    {"X_PLAYER_HIT_BOMB_WHILE_WEARING", [](Race race, Quest quest) { return IsWorn(quest) ? race.grenadeHits : 0; }},
    {"X_HITS_RECEIVED", [](Race race, Quest) { return race.hitsTaken; }},
    {"X_HITS_RECEIVED_FIRST", [](Race race, Quest) { return race.hitsTakenWhenFirst; }},

    {"X_EMOTE_USES", [](Race race, Quest) { return race.emotes; }},
    {"X_EMOTE_USES_SELF_HIT", [](Race race, Quest) { return race.selfHitEmotes; }},
    {"X_EMOTE_USES_OPPONENT_HIT", [](Race race, Quest) { return race.opponentHitEmotes; }},
};

bool IsOwnPlayer(std::uint32_t id) {
    return id == GameHelper::Instance()->GetPlayer()->ID;
}

} // namespace

void RaceStatistics::Listen() {
    DamageController::OnTakeDamage.Add(this, &RaceStatistics::OnTakeDamage);
    WeaponController::OnWeaponUsed.Add(this, &RaceStatistics::OnWeaponUsed);
    WeaponManager::OnMultiHit.Add(this, &RaceStatistics::OnMultiHit);
    WeaponManager::OnItemCleared.Add(this, &RaceStatistics::OnItemCleared);
    VanityActionManager::OnVanityActionSent.Add(this, &RaceStatistics::OnEmote);
    LapCheck::OnOwnPositionChanged.Add(this, &RaceStatistics::OnOwnPositionChanged);
    LapCheck::OnOwnPlayerFinished.Add(this, &RaceStatistics::OnOwnPlayerFinished);
    DynamicProp::OnHit.Add(this, [this](DynamicPropType kind) { ++dynamicPropHits[kind]; });
    KartBoostController::OnPlayerPadBoost.Add(this, [this] { ++boostpads; });
    KartCollisionManager::OnCurrentPlayerCollision.Add(this, [this] { ++bumps; });
}

void RaceStatistics::Reset() {
    *this = {};
    // Must follow the assignment above, which empties kart along with the counters.
    kart = GameHelper::Instance()->GetPlayer()->Kart();
}

void RaceStatistics::ReadResults(const std::vector<RaceResult>& results) {
    // Set even when the player is missing below, as Placement then falls back on it.
    fieldSize = static_cast<int>(results.size());
    float fastest = infinity;
    for (const RaceResult& result : results) {
        if (result.Player->IsMe)
            own = result;
        for (const float lap : result.LapTimes)
            if (lap > 0 && lap < fastest) {
                fastest = lap;
                // Overwritten with each new fastest lap, so the last one decides. If a rival has
                // 31.2, the player 30.8 and a later rival 30.8 too, it stays true, since an equal
                // time doesn't replace the first.
                hasFastestLap = result.Player->IsMe;
            }
    }
    if (!own)
        Log::Error("Player placement not found");
}

int RaceStatistics::AmountFor(const QuestDef& quest) const {
    // Before the first Reset there is no kart, and several functions in the table would
    // dereference null.
    if (!kart)
        return 0;
    const auto amount = amounts.find(quest.typeID);
    return amount == amounts.end() ? PropHits(*this, quest) : amount->second(*this, quest);
}

int RaceStatistics::EarnedTrophies() const {
    return own ? std::max(own->DeltaSkillRating, 0) : 0;
}

bool RaceStatistics::HasImprovedTime() const {
    if (!own || own->LapTimes.empty())
        return false;
    // The float 0.0f sets the type of the sum; an int 0 would cut off the fraction after each lap.
    const float time = std::accumulate(own->LapTimes.begin(), own->LapTimes.end(), 0.0f);
    const BackendHighscore* best = User::Me()->GetHighscore(LevelManager::Instance()->SelectedLevelId());
    // Less is better. Without a stored score, or with one of 0 or less, any time above 0 is an
    // improvement. Laps of 31.5, 30.5 and 30 make 92, which beats 93 but not 92.
    return time > 0 && (!best || best->Score <= 0 || time < best->Score);
}

void RaceStatistics::OnTakeDamage(std::uint32_t shooterID, std::uint32_t targetID, const std::string& weaponID) {
    // A start that is blown and one's own mine come as hits by oneself.
    if (IsOwnPlayer(shooterID) && targetID != shooterID)
        CountHit(weaponID);
    // Apart from the check above, so a hit by oneself counts as taken though not as dealt.
    if (IsOwnPlayer(targetID)) {
        ++hitsTaken;
        // Positions on the track count from 0, unlike Placement, where the winner has 1. The
        // condition adds 1 or 0, and without a kart nothing is added.
        hitsTakenWhenFirst += kart && kart->Get<LapCheck>()->GetCurrentPosition() == 0;
    }
}

void RaceStatistics::CountHit(const std::string& weaponID) {
    ++playersHitTotal;
    lastHit = Time::RealNow();
    empHits += weaponID == WeaponIds::emp;
    // Ids are compared whole here, so a single and a triple weapon that share a counter need both
    // ids named.
    grenadeHits += weaponID == WeaponIds::bomb || weaponID == "BOMBX3";
    teslaHits += weaponID == WeaponIds::horn;
    mineHits += weaponID == WeaponIds::mine || weaponID == WeaponIds::tripleMine;
    overchargeHits += weaponID == WeaponIds::overcharge;
    rocketHits += weaponID == WeaponIds::rocket || weaponID == WeaponIds::tripleRocket;
    tntHits += weaponID == WeaponIds::tnt;
}

void RaceStatistics::OnWeaponUsed(const std::string& weaponID, bool isPlayer) {
    if (!isPlayer)
        return;
    ++itemsUsed;
    // Looks for the id within the weapon's id, so variants that contain it count as well.
    if (weaponID.contains(WeaponIds::mine))
        ++mineUses;
    else if (weaponID.contains(WeaponIds::rocket))
        ++rocketUses;
}

// The count is ignored: one event adds at most 1 to a counter, whatever its number.
void RaceStatistics::OnMultiHit(const std::string& weaponID, int, bool isPlayer) {
    tntMultiHits += isPlayer && weaponID == WeaponIds::tnt;
    teslaMultiHits += isPlayer && weaponID == WeaponIds::horn;
}

void RaceStatistics::OnItemCleared(const std::string& weaponID, const std::vector<std::string>& cleared) {
    // At most 1 per call: a horn that clears two rockets at once adds 1, not 2.
    teslaRocketBlocks += weaponID == WeaponIds::horn && std::ranges::count(cleared, WeaponIds::rocket) > 0;
}

void RaceStatistics::OnEmote(const Ref<VanityAction>& action, std::uint32_t) {
    if (action->ActionType != VanityType::EMOTE || !kart)
        return;
    ++emotes;
    selfHitEmotes += kart->Get<DamageController>()->DamageTimer < secondsOfGloating;
    // lastHit starts at minus infinity, so before the first hit the difference is infinite and
    // nothing is added. After a hit at 100 an emote at 109 counts, one at 110 doesn't.
    opponentHitEmotes += Time::RealNow() - lastHit < secondsOfGloating;
}

void RaceStatistics::OnOwnPositionChanged(int, int gained) {
    // Adds 1 however many places are gained at once. Losing places, or having no kart, adds
    // nothing.
    overchargeOvertakes += gained > 0 && kart && kart->Get<KartBoostController>()->GetBoost("chili");
}

void RaceStatistics::OnOwnPlayerFinished(const Ref<LapCheck>& lapCheck) {
    // Positions count from 0, so sixth place is 5: a lap begun at 5 counts, one begun at 4, which
    // is fifth place, doesn't.
    constexpr int sixth = 5;
    finalLapCatchup = lapCheck->PositionOnLapStart() >= sixth;
}
