#pragma once

#include "core/SingletonBehaviour.h"

/// Logs the player in as soon as the backend has sent its game data. While that hasn't worked the game goes on with its
/// stored copies, and each return to the main menu tries again.
class Startup : public SingletonBehaviour<Startup> {
public:
    void OnAwake() override;

private:
    /// Asks for the game data, and so for a login, unless the player is logged in or an answer is still to come.
    void Reconnect();
    void OnSharedUpdated();
    void OnUnauthorized(const std::string& code);
    void OnSceneChanged(const Scene& scene);
};
