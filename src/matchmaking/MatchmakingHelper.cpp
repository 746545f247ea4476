#include "matchmaking/MatchmakingHelper.h"

#include "net/game/GameHelper.h"
#include "net/room/Room.h"

bool MatchmakingHelper::IsRankedGame() {
    GameHelper& game = *GameHelper::Instance();
    return game.IsMultiplayerRoom() && game.GetRoom()->RoomData["queue"] == Json("Ranked");
}
