/*
 * Decides once, at the start, whether the group is active, by comparing the room's queue with the
 * id of the current party; without a party the room isn't asked and the group goes.
 */
#include "weapons/pickups/ExtraItemBoxesHelper.h"

#include "backend/data/SharedSocial.h"
#include "engine/scene/SceneObject.h"
#include "matchmaking/party/PartyHelper.h"
#include "net/game/GameHelper.h"
#include "net/room/Room.h"

void ExtraItemBoxesHelper::OnStart() {
    const Party* party = PartyHelper::GetCurrentParty();
    const bool isPartyRace = party && GameHelper::Instance()->GetRoom()->RoomData["queue"] == Json(party->Id);
    object->SetActive(isPartyRace && party->MatchmakingSettings.ExtraItemBoxes);
}
