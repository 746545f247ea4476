#include "matchmaking/MatchmakingHelper.h"

#include "net/GameHelper.h"
#include "net/Room.h"

bool MatchmakingHelper::IsRankedGame() {
    GameHelper& game = *GameHelper::Instance();
    return game.IsMultiplayerRoom() && game.GetRoom()->RoomData["queue"] == Json("Ranked");
}
