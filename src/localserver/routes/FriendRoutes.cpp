#include "localserver/friends/Friends.h"
#include "localserver/friends/RaceInvites.h"
#include "localserver/rooms/GameRooms.h"
#include "localserver/rooms/SharedDocument.h"
#include "localserver/routes/Routes.h"

namespace {

template<Friends::List list>
Json ListFriends(Call& call) {
    return Friends::Of(call, call.Me().Id, list);
}

Json AskFriend(Call& call, int player) {
    Friends::Ask(call, call.Me().Id, player);
    return Json::Object();
}

Json ConfirmFriend(Call& call, int player) {
    Friends::Confirm(call, call.Me().Id, player);
    return Json::Object();
}

Json DeclineFriend(Call& call, int player) {
    Friends::Decline(call, call.Me().Id, player);
    return Json::Object();
}

Json FriendLink(Call& call) {
    return Json::Object({{"Link", Friends::CodeOf(call, call.Me().Id)}});
}

Json AddFriendByLink(Call& call, const std::string& code) {
    const int added = Friends::AddByCode(call, call.Me().Id, code);
    return Json::Object({{"Friends", Friends::Of(call, call.Me().Id, Friends::List::Friends)},
                         {"AddedFriend", Friends::Card(call, added)["Username"]}});
}

Json ListRaceInvites(Call& call) {
    return RaceInvites::OpenOnes(call, call.Me().Id);
}

/// For a player who wants no invitations any more.
Json ClearInvites(Call& call) {
    const int player = call.Me().Id;
    call.database.Run("DELETE FROM raceInvites WHERE player = ?", {player});
    call.database.Run("DELETE FROM clanInvites WHERE player = ?", {player});
    call.database.Run("DELETE FROM friendRequests WHERE receiver = ?", {player});
    return Json::Object();
}

} // namespace

void AddFriendRoutes(RouteTable& routes, const GameRooms& rooms) {
    routes.Get("/user/friends", ListFriends<Friends::List::Friends>);
    routes.Get("/user/friends/requests/incoming", ListFriends<Friends::List::Incoming>);
    routes.Get("/user/friends/requests/pending", ListFriends<Friends::List::Pending>);
    routes.Get("/user/friend/add/{player}", AskFriend);
    routes.Get("/user/friend/confirm/{player}", ConfirmFriend);
    routes.Get("/user/friend/decline/{player}", DeclineFriend);
    routes.Get("/user/friend/getlink", FriendLink);
    routes.Get("/user/friend/add/deeplink/{code}", AddFriendByLink);
    routes.Get("/user/friends/invites", ListRaceInvites);
    routes.Get("/user/friends/invites/clear", ClearInvites);
    routes.Post("/user/friend/invite/{player}", [&rooms](Call& call, int player) {
        Json room = SharedDocument::Checked(call.Body());
        Require(rooms.IsIn(room["Name"].AsText(), call.Me().Id), "You aren't in that room");
        RaceInvites::Send(call, call.Me().Id, player, std::move(room));
        return Json::Object();
    });
}
