#pragma once

#include "backend/player/User.h"

/// A friend's invitation to a custom race, as the backend lists it.
struct FriendRaceInvite {
    int Id = 0;
    User InviterUser;
    /// A JSON object that others have written, with the room's "Name".
    std::string RoomData;
    DateTime ExpirationTime;

    /// The room's name.
    std::string GetName() const;
    static void Describe(Description<FriendRaceInvite>& d);
};
