#pragma once

#include "localserver/PlayerStore.h"

#include <mutex>

class ServerClock;
struct Authorization;

/// The backend's answers, apart from how they travel: game data, logins, and signed changes to a player's record.
class WebService {
public:
    struct Request {
        std::string method;
        /// With its query, exactly as it was sent and signed.
        std::string path;
        std::string authorization;
        std::string body;
    };

    struct Reply {
        int status = 200;
        std::string body;
    };

    /// Serves the game's built-in documents, and draws the signing salt if there is none yet. Throws when it can't.
    WebService(const std::filesystem::path& dataFolder, const ServerClock& clock);

    /// From any thread. Requests are answered one after the other, each as a whole or not at all.
    Reply Answer(const Request& request);

private:
    std::string Route(const Request& request);
    std::string Login(std::string_view body);
    std::string Profile(std::string_view id);
    std::string MaintenanceInfo() const;
    std::string AnswerSigned(const Request& request);
    Authorization CheckSignature(const Request& request) const;

    const ServerClock& clock;
    const std::string salt;
    const Json gameData;
    const User newPlayer;
    std::mutex mutex;
    PlayerStore players;
};
