#pragma once

#include "core/SingletonBehaviour.h"
#include "net/servers/ProbedServer.h"

#include <list>

class HttpRequest;

/// Keeps the list of game servers, asking the backend again now and then between races, and measures each new one.
class ServerHelper : public SingletonBehaviour<ServerHelper> {
public:
    static void Describe(Description<ServerHelper>& d);

    void OnAwake() override;
    void OnStart() override { Request(); }
    void OnFrame() override;

    /// Does nothing while a request is under way.
    void Request();
    /// The nearest of those that have answered; null if none has.
    const ProbedServer* BestServer() const;
    /// In the order in which they came.
    const std::list<ProbedServer>& Servers() const { return servers; }

    float UpdateInterval = 60;
    /// Until the first server has answered.
    float UpdateIntervalOffline = 10;

private:
    void OnReply(const HttpRequest& request);
    /// Gives the number of those that are new.
    int TakeOver(std::vector<GameServer> listed);

    std::list<ProbedServer> servers;
    float timer = 0;
    bool isInRace = false;
    bool isRequesting = false;
    bool firstServerFound = false;
};
