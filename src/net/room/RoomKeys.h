#pragma once

/// The keys by which games and the server find what they share about a room and its members.
namespace RoomKeys {
// Of the room.
inline constexpr const char* gameId = "gameid";
inline constexpr const char* password = "password";
inline constexpr const char* maxPlayers = "max_players";
inline constexpr const char* lapCount = "lap_count";
inline constexpr const char* selectedLevel = "selected_level";
inline constexpr const char* isRandomLevel = "is_random_level";
inline constexpr const char* mirroredMode = "mirrored_mode";
inline constexpr const char* isRandomMirrored = "is_random_mirrored";
inline constexpr const char* forcedKart = "forced_kart";
inline constexpr const char* spawnOrder = "spawnOrder";

// Of a member: who is ready for the lobby's race, who stands on its grid, and the seconds that it took.
inline constexpr const char* isReadyInLobby = "customReady";
inline constexpr const char* isReady = "isReady";
inline constexpr const char* totalTime = "TotalTime";
} // namespace RoomKeys
