#include "engine/describe/Types.h"
#include "social/friends/FriendContainerHelper.h"
#include "social/friends/FriendManager.h"
#include "social/friends/FriendsPopupController.h"

void AddFriendTypes(Types& types) {
    types.Add<FriendContainerHelper>();
    types.Add<FriendManager>();
    types.Add<FriendRequestsUIIndicatorHelper>();
    types.Add<FriendsPopupController>();
}
