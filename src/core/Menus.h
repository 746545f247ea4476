#pragma once

/// The ids of the menu's screens that several areas open or ask about. The content has a template for each.
namespace Menus {
inline constexpr const char* home = "MULTIPLAYER";
inline constexpr const char* garage = "GARAGE";
inline constexpr const char* character = "CHARACTER_MENU";
inline constexpr const char* kartUnlocked = "KART_UNLOCKED";
inline constexpr const char* matchmaking = "MATCHMAKING";
inline constexpr const char* careerLevels = "CAREER_LEVELS";
inline constexpr const char* timeTrial = "TIME_TRIAL";
inline constexpr const char* customRace = "CUSTOM_RACE";
inline constexpr const char* customRaceLobby = "CUSTOM_RACE_LOBBY";
inline constexpr const char* clan = "CLAN_MENU";

// These have no screen of their own: they start a race, or lead on to what fits.
inline constexpr const char* startCareerRace = "START_CAREER_RACE";
inline constexpr const char* garageForward = "GARAGE_FORWARD";
inline constexpr const char* clanOpen = "CLAN_OPEN";
} // namespace Menus
