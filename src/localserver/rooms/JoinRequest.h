#pragma once

#include "localserver/store/Account.h"

class ServerWorld;

/// The first command on each of the three ports, from a player whom the server knows.
struct JoinRequest {
    std::string room;
    Account account;
    Json clientData;
    /// What the room should begin with, if this request makes it.
    Json roomData;

    /// Nothing when the GUID opens no account, its player is banned, or the client data shows another player. Throws a
    /// `JsonError` when the command is broken.
    static std::optional<JoinRequest> From(const Json& command, ServerWorld& world);
};
