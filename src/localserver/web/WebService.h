#pragma once

#include "localserver/web/RouteTable.h"

struct Authorization;

/// Answers the backend's requests, apart from how they travel: finds the route, checks the signature, and runs the
/// handler once, however often the request comes.
class WebService {
public:
    /// Draws the signing salt if there is none yet. Throws when it can't.
    WebService(ServerWorld& world, RouteTable routes);

    WebReply Answer(const WebRequest& request);
    const std::string& ServerId() const { return world.id; }

private:
    std::string AnswerSigned(Call& call, const RouteTable::Match& match);
    Authorization CheckSignature(const WebRequest& request) const;

    ServerWorld& world;
    const RouteTable routes;
    const std::string salt;
};
