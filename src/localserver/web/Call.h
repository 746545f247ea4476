#pragma once

#include "localserver/store/TextRules.h"
#include "localserver/store/Transaction.h"
#include "localserver/web/WebMessages.h"

/// One request, as its handler sees it: who asks, what was sent, and the world to change.
class Call : public Transaction {
public:
    Call(ServerWorld& world, const WebRequest& request) : Transaction(world), request(request) {}

    /// The player who signed the request. Refuses where nobody did.
    Account& Me();
    /// Makes that player the caller. Refuses one who is banned.
    void SetCaller(int id, std::string guid, std::string token);

    /// Refuses a body that is no JSON.
    Json Body() const { return ParsePeersJson(request.body); }
    /// A value of the query, decoded; empty when it is missing.
    std::string Query(std::string_view name) const;

    /// The caller's record as it is now, which the client takes over, and any further members.
    Json UserReply(std::initializer_list<JsonMember> further = {});

    const WebRequest& request;

private:
    Account* caller = nullptr;
};
