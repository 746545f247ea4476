#pragma once

#include "engine/base/Function.h"
#include "localserver/rooms/ServerRoom.h"

#include <map>
#include <set>

struct RemoteCall;

/// Follows the weapons of a race from the draw to the hit. Each game decides by itself whom its weapons hit, so the
/// room asks here what the others may hear of: what a weapon can do that the server has given.
class WeaponReferee {
public:
    /// Whether the sender drives a member's kart.
    using Drives = Function<bool(MemberId)>;

    /// How often a weapon can be used before it is spent.
    static int UsesOf(std::string_view weapon);

    void OnRaceStart();
    /// False for one who can't have reached another box since the last weapons.
    bool HasReachedBox(MemberId member, double now);
    void Give(MemberId member, std::string weapon);

    /// Takes out of a call what can't have happened. False if nothing is left.
    bool Judge(RemoteCall& call, const Drives& drives);

private:
    /// What a use has put into the world.
    struct Item {
        /// Whether it hits this kart for the first time.
        bool Hits(MemberId member);

        std::string weapon;
        std::set<MemberId> hit;
        /// Its blast has taken away what lay around.
        bool hasCleared = false;
    };

    bool JudgeUse(const RemoteCall& call, const Drives& drives);
    bool Spend(MemberId owner, const std::string& weapon);
    bool JudgeHits(RemoteCall& call, const Drives& drives);
    bool JudgeClearing(const Drives& drives);
    bool JudgeEnd(const RemoteCall& call, const Drives& drives) const;
    bool JudgeTarget(const RemoteCall& call, const Drives& drives) const;

    std::map<MemberId, double> nextBoxes;
    /// Weapons that a member has been given, with the uses that are left.
    std::map<std::pair<MemberId, std::string>, int> given;
    std::map<int64_t, Item> items;
};
