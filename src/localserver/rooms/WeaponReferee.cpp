#include "localserver/rooms/WeaponReferee.h"

#include "engine/documents/Codes.h"
#include "net/room/RemoteCall.h"
#include "net/transport/MultiplayerHelper.h"
#include "weapons/core/BaseSpawnable.h"
#include "weapons/core/WeaponCalls.h"
#include "weapons/drops/WeaponIds.h"

#include <algorithm>

namespace {

template<size_t Count>
bool IsAmong(const std::string_view (&weapons)[Count], std::string_view weapon) {
    return std::ranges::find(weapons, weapon) != std::end(weapons);
}

/// They do something for their user only.
constexpr std::string_view harmless[] = {WeaponIds::coin, WeaponIds::boost, WeaponIds::tripleBoost,
                                         WeaponIds::explosiveBoost};
/// Their hits are told. A rocket's are seen everywhere, and a mine's only the game tells that drives the kart.
constexpr std::string_view blasts[] = {WeaponIds::bomb, WeaponIds::tnt,        WeaponIds::horn,
                                       WeaponIds::emp,  WeaponIds::overcharge, WeaponIds::bigRocket};
/// Their blast may also be told by a game whose kart has set them off.
constexpr std::string_view setOffByOthers[] = {WeaponIds::tnt, WeaponIds::bigRocket};

MemberId OwnerOf(int64_t itemId) {
    return static_cast<MemberId>(itemId >> 32);
}

} // namespace

// A peer may name karts that there aren't, which must not fill the memory.
bool WeaponReferee::Item::Hits(MemberId member) {
    constexpr size_t mostKarts = 64;
    return hit.size() < mostKarts && hit.insert(member).second;
}

int WeaponReferee::UsesOf(std::string_view weapon) {
    constexpr std::string_view triple[] = {WeaponIds::tripleBoost, WeaponIds::tripleRocket, WeaponIds::tripleMine};
    return IsAmong(triple, weapon) ? 3 : 1;
}

void WeaponReferee::OnRaceStart() {
    nextBoxes.clear();
    given.clear();
    items.clear();
}

bool WeaponReferee::HasReachedBox(MemberId member, double now) {
    // On average, by the fastest karts on the fullest tracks. Requests that were held up come several at once.
    constexpr double secondsBetweenBoxes = 3.5, mostAtOnce = 3;
    double& next = nextBoxes[member];
    if (next > now + (mostAtOnce - 1) * secondsBetweenBoxes)
        return false;
    next = std::max(next, now) + secondsBetweenBoxes;
    return true;
}

void WeaponReferee::Give(MemberId member, std::string weapon) {
    const int uses = UsesOf(weapon);
    given[{member, std::move(weapon)}] += uses;
}

bool WeaponReferee::Judge(RemoteCall& call, const Drives& drives) {
    if (call.function == WeaponCalls::remoteSpawn)
        return JudgeUse(call, drives);
    if (call.function == WeaponCalls::damage)
        return JudgeHits(call, drives);
    if (call.function == WeaponCalls::clearItems)
        return JudgeClearing(drives);
    if (call.function == WeaponCalls::itemDestroyed)
        return JudgeEnd(call, drives);
    return call.function != WeaponCalls::setTarget || JudgeTarget(call, drives);
}

bool WeaponReferee::JudgeUse(const RemoteCall& call, const Drives& drives) {
    MemberId owner = 0;
    int64_t itemId = 0;
    std::string weapon, packet;
    if (!WeaponCalls::Fits(call.parameters, owner, itemId, weapon, packet) || !drives(owner))
        return false;
    // The others go by the packet alone.
    const Bytes state = Codes::FromBase64(packet).value_or(Bytes{});
    int position = 0;
    if (!MultiplayerHelper::Holds(state, position, 2 * sizeof(uint16_t)))
        return false;
    itemId = BaseSpawnable::GetItemId(owner, MultiplayerHelper::BufferReadShort(state, position));
    const size_t index = MultiplayerHelper::BufferReadShort(state, position);
    weapon = WeaponIds::all[std::min(index, WeaponIds::all.size() - 1)];
    return IsAmong(harmless, weapon) || (Spend(owner, weapon) && items.try_emplace(itemId, weapon).second);
}

bool WeaponReferee::Spend(MemberId owner, const std::string& weapon) {
    if (const auto uses = given.find({owner, weapon}); uses != given.end() && uses->second > 0) {
        --uses->second;
        return true;
    }
    // Somebody else's blast may have cleared a bomb away before it went off. Its owner may then throw it again.
    return weapon == WeaponIds::bomb && std::erase_if(items, [&](const auto& entry) {
                                            return OwnerOf(entry.first) == owner && entry.second.weapon == weapon;
                                        }) > 0;
}

bool WeaponReferee::JudgeHits(RemoteCall& call, const Drives& drives) {
    MemberId shooter = 0;
    std::vector<MemberId> told;
    int64_t itemId = 0;
    Vec3 place;
    std::string weapon;
    if (!WeaponCalls::Fits(call.parameters, shooter, told, itemId, place.x, place.y, place.z, weapon))
        return false;
    const auto item = items.find(itemId);
    const bool isKnown = item != items.end() && item->second.weapon == weapon;
    const bool isOwners = isKnown && drives(OwnerOf(itemId));
    const bool isOwnHit = std::ranges::any_of(told, drives);
    const bool mayHitOthers =
        isKnown && IsAmong(blasts, weapon) && (isOwners || (isOwnHit && IsAmong(setOffByOthers, weapon)));

    // Nobody is hurt by what a game tells of its own karts: they hit hazards, too, which have no item.
    PackedList hit;
    for (const MemberId member : told)
        if (drives(member) || (mayHitOthers && item->second.Hits(member)))
            hit.emplace_back(member);
    if (isOwners && weapon == WeaponIds::bomb)
        items.erase(item);
    if (hit.empty())
        return isOwners && told.empty();
    call.parameters[1] = std::move(hit);
    return true;
}

/// The call doesn't tell which blast it was.
bool WeaponReferee::JudgeClearing(const Drives& drives) {
    const auto blast = std::ranges::find_if(items, [&](const auto& entry) {
        const auto& [id, item] = entry;
        return !item.hasCleared && IsAmong(blasts, item.weapon) && drives(OwnerOf(id));
    });
    if (blast == items.end())
        return false;
    blast->second.hasCleared = true;
    return true;
}

bool WeaponReferee::JudgeEnd(const RemoteCall& call, const Drives& drives) const {
    int64_t itemId = 0;
    return WeaponCalls::Fits(call.parameters, itemId) && drives(OwnerOf(itemId));
}

bool WeaponReferee::JudgeTarget(const RemoteCall& call, const Drives& drives) const {
    int64_t itemId = 0;
    MemberId target = 0;
    double hitTime = 0;
    return WeaponCalls::Fits(call.parameters, itemId, target, hitTime) && drives(OwnerOf(itemId));
}
