#pragma once

#include "engine/base/Ref.h"

#include <string>

class QuestDef;
struct Party;

/// Parties are race series with rules of their own, each of which runs for some days. The parties that it gives hold
/// until the game data is replaced.
class PartyHelper {
public:
    /// Null while none is running.
    static const Party* GetCurrentParty();
    /// What the last look at the running party has found, also once that party is over.
    static const Party* CachedParty();
    /// Within two days; null if there is none.
    static const Party* GetAnyPartyStartingSoon();
    /// "5h 12m" or "1d 3h": until the running party ends, or else until the next begins. Empty without either.
    static std::string GetPartyTimeLeftText();

    /// How a party's quest is shown; empty for any other quest.
    static Ref<QuestDef> GetPartyQuestDef(std::string_view questID);
    static int GetCurrentPartyChallengeIndex();
    /// How many chests of the running party the player has claimed.
    static int GetClaimedChallengeCount();
    /// A finished challenge's chest waits.
    static bool CanClaimReward();
};
