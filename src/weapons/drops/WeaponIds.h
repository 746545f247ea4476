#pragma once

#include <array>
#include <string_view>

/// The text ids by which tables, messages and events name weapons.
namespace WeaponIds {

inline constexpr std::string_view coin = "COIN";
inline constexpr std::string_view boost = "BOOST";
inline constexpr std::string_view tripleBoost = "BOOSTX3";
inline constexpr std::string_view explosiveBoost = "EXP_BOOST";
inline constexpr std::string_view overcharge = "OVERCHARGE";
inline constexpr std::string_view rocket = "ROCKET";
inline constexpr std::string_view tripleRocket = "ROCKETX3";
inline constexpr std::string_view bigRocket = "BIG_ROCKET";
inline constexpr std::string_view bomb = "BOMB";
inline constexpr std::string_view tnt = "TNT";
inline constexpr std::string_view mine = "MINE";
inline constexpr std::string_view tripleMine = "MINEX3";
inline constexpr std::string_view horn = "HORN";
inline constexpr std::string_view emp = "EMP";

/// In the order of the catalogue, whose indices travel in packets. The first is harmless, since it stands in for
/// every unknown id and every empty draw.
inline constexpr std::array all{coin,      boost, tripleBoost, explosiveBoost, overcharge, rocket, tripleRocket,
                                bigRocket, bomb,  tnt,         mine,           tripleMine, horn,   emp};

} // namespace WeaponIds
