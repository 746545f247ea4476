#pragma once

#include "core/SingletonBehaviour.h"

/// Remembers what the player has done since the program began.
class CurrentSessionManager : public SingletonBehaviour<CurrentSessionManager> {
public:
    void OnAwake() override;

    /// Of a league race that has ended.
    bool HasPlayedLeagueThisSession = false;
};
