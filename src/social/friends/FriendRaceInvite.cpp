#include "social/friends/FriendRaceInvite.h"

#include "engine/describe/Description.h"

void FriendRaceInvite::Describe(Description<FriendRaceInvite>& d) {
    d.Field("Id", &FriendRaceInvite::Id);
    d.Field("InviterUser", &FriendRaceInvite::InviterUser);
    d.Field("RoomData", &FriendRaceInvite::RoomData);
    d.Field("ExpirationTime", &FriendRaceInvite::ExpirationTime);
}

std::string FriendRaceInvite::GetName() const {
    const Json name = Json::Parse(RoomData).value_or(Json())["Name"];
    return name.IsText() ? name.AsText() : "";
}
