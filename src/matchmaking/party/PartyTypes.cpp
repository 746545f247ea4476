#include "engine/describe/Types.h"
#include "matchmaking/party/PartyButtonHelper.h"
#include "matchmaking/party/PartyChallengeHelper.h"
#include "matchmaking/party/PartyMenuController.h"

void AddPartyTypes(Types& types) {
    types.Add<PartyButtonHelper>();
    types.Add<PartyChallengeHelper>();
    types.Add<PartyMenuController>();
    types.Add<PartyRuleHelper>();
}
