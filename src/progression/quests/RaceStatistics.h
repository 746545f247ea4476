#pragma once

#include "engine/base/Ref.h"
#include "engine/math/Scalars.h"
#include "kart/track/objects/DynamicProp.h"
#include "race/results/RaceResult.h"

#include <cstdint>
#include <map>
#include <string>

class LapCheck;
class QuestDef;
class VanityAction;

/// What the player has done in a race, by which quests judge it. `QuestManager` owns it.
///
/// To add a kind of quest, give its `typeID` a line in the table of RaceStatistics.cpp.
class RaceStatistics : public Linked {
public:
    /// Counts from now on.
    void Listen();
    /// At the start of a race: forgets the last one.
    void Reset();
    /// At its end. Without it `AmountFor` knows no places and laps.
    void ReadResults(const std::vector<RaceResult>& results);

    /// How far the race has brought this quest.
    int AmountFor(const QuestDef& quest) const;

    /// The last for a player who isn't in the results.
    int Placement() const { return own ? own->Placement : fieldSize; }
    int EarnedTrophies() const;
    /// One of the first three to finish, in a race against others.
    bool IsOnPodium() const { return own && own->HasFinished() && own->Placement <= 3 && fieldSize >= 2; }
    bool HasWon() const { return IsOnPodium() && Placement() == 1; }
    int LapsRaced() const { return own ? static_cast<int>(own->LapTimes.size()) : 0; }
    bool HasFastestLap() const { return hasFastestLap; }
    bool HasImprovedTime() const;

    /// Everybody whom the player has hit with a weapon, but for the player.
    int playersHitTotal = 0;
    int hitsTaken = 0, hitsTakenWhenFirst = 0;
    int empHits = 0, grenadeHits = 0, teslaHits = 0, mineHits = 0, overchargeHits = 0, rocketHits = 0, tntHits = 0;
    int teslaMultiHits = 0, tntMultiHits = 0, teslaRocketBlocks = 0;
    int itemsUsed = 0, mineUses = 0, rocketUses = 0;
    int bumps = 0, boostpads = 0, overchargeOvertakes = 0;
    int emotes = 0, selfHitEmotes = 0, opponentHitEmotes = 0;
    std::map<DynamicPropType, int> dynamicPropHits;
    /// The last lap began in sixth place or behind it.
    bool finalLapCatchup = false;
    /// In the results of the race.
    int fieldSize = 0;

    /// The player's.
    Ref<SceneObject> kart;

private:
    void OnTakeDamage(std::uint32_t shooterID, std::uint32_t targetID, const std::string& weaponID);
    void CountHit(const std::string& weaponID);
    void OnWeaponUsed(const std::string& weaponID, bool isPlayer);
    void OnMultiHit(const std::string& weaponID, int count, bool isPlayer);
    void OnItemCleared(const std::string& weaponID, const std::vector<std::string>& cleared);
    void OnEmote(const Ref<VanityAction>& action, std::uint32_t playerID);
    void OnOwnPositionChanged(int position, int gained);
    void OnOwnPlayerFinished(const Ref<LapCheck>& lapCheck);

    std::optional<RaceResult> own;
    bool hasFastestLap = false;
    /// On the real clock.
    double lastHit = -infinity;
};
