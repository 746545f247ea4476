/*
 * Packs a weapon call for GameHelper to send, and logs calls whose arguments don't fit.
 */
#include "weapons/core/WeaponCalls.h"

#include "net/game/GameHelper.h"

void WeaponCalls::Send(const char* call, PackedList arguments) {
    GameHelper::Instance()->Send(RPCHelper::CreateRPC(call, std::move(arguments)));
}

void WeaponCalls::LogDropped(const char* call) {
    Log::Error(fmt::format("Dropping a call of {} with wrong arguments", call));
}
