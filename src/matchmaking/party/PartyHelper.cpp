#include "matchmaking/party/PartyHelper.h"

#include "backend/data/Shared.h"
#include "engine/time/Time.h"

const Party* PartyHelper::GetCurrentParty() {
    const DateTime now = Time::UtcNow();
    for (const Party& party : Shared::sharedData().PartySettings.Parties)
        if (party.StartDate < now && now < party.EndDate)
            return &party;
    return nullptr;
}
