#pragma once

#include "localserver/store/ServerWorld.h"

/// Another player of the server's, with a time on a track. Gives their id.
inline int AddRival(ServerWorld& world, const std::string& name, int trophies, float seconds,
                    const std::string& track = "City_Speedway", const std::string& country = "GLO") {
    Account rival = world.newPlayer;
    rival.Username = name;
    rival.SkillRating = trophies;
    rival.Country = country;
    const int id = world.players.Create(rival, name);
    world.scores.Offer({.player = id, .track = track, .kart = "KART_KART", .seconds = seconds}, "");
    return id;
}
