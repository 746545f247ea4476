#pragma once

#include "engine/documents/Json.h"

#include <string>

template<class T>
class Description;

/// What the host of a custom race has chosen, as it stands in the room's data.
struct CustomRaceSettings {
    enum Mirroring { plain, mirrored, atRandom };
    static constexpr int fewestPlayers = 2, mostPlayers = 8, mostLaps = 6;

    static void Describe(Description<CustomRaceSettings>& d);
    /// Another device has written it: a member that is missing or no such value has its default.
    static CustomRaceSettings In(const Json& roomData);

    /// With the drop table of its item mode.
    Json ToRoomData() const;

    bool isCustomRace = true;
    std::string roomName;
    int maxPlayers = 6;
    int lapCount = 3;
    std::string password;
    bool isRandomLevel = false;
    std::string selectedLevel;
    int itemMode = 0;
    bool botsEnabled = true;
    /// The master replaces `atRandom` by what it has drawn.
    int mirroredMode = plain;
    bool isRandomMirrored = false;
};
