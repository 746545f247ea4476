/*
 * Turns a user's stored kart record into upgrade entries for the upgradable stats. Create first
 * sets each stat's level scalar, then adds the modifiers of the parts to the same entries, all
 * through GetUpgrade. A list that fails to parse is logged and treated as empty.
 */
#include "kart/data/KartUpgradeDef.h"

#include "backend/player/User.h"
#include "engine/assets/Assets.h"
#include "engine/base/Log.h"
#include "engine/describe/Description.h"
#include "kart/data/PartDef.h"

#include <algorithm>

namespace {

/// Other devices write kart records, and one that is broken must not keep the race from starting.
template<class T>
std::vector<T> ReadList(const User& user, std::string_view member) {
    const Json& list = user.UserData["KART"][member];
    try {
        return list.IsNull() ? std::vector<T>{} : Read<std::vector<T>>(list);
    } catch (const JsonError& error) {
        Log::Warning(fmt::format("Ignoring {} in the kart record of user {}: {}", member, user.Id, error.what()));
        return {};
    }
}

void AddModifiers(KartUpgradeDef& upgrades, const BackendPart& part) {
    const Ref<PartDef> definition = part.partDef();
    if (!definition)
        return;
    // Gains add up instead of multiplying: factors of 1.05 and 1.1 take partModifier from 1 to
    // 1.15, not to 1.155.
    for (const PartStatModifier& modifier : definition->StatModifiers)
        if (modifier.UpgradeType != KartUpgradeType::GRAVITY)
            upgrades.GetUpgrade(modifier.UpgradeType).partModifier += modifier.GetValue(part.GetLevelScalar()) - 1;
}

} // namespace

Ref<KartUpgradeDef> KartUpgradeDef::Create(std::string_view kartID, const User& user) {
    std::vector<float> scalars = ReadList<float>(user, "UPGRADESCALARS");
    // A list with fewer than four scalars is dropped whole and not padded, so three valid numbers
    // still give four zeros. Numbers past the fourth are ignored.
    if (std::ssize(scalars) < upgradableStatCount)
        scalars.assign(upgradableStatCount, 0);

    const Ref<KartUpgradeDef> created = Assets::Make<KartUpgradeDef>(std::string(kartID));
    // The index is cast to the enum, so the upgradable stats must stay its first four, in the
    // order of the stored list.
    for (int stat = 0; stat < upgradableStatCount; ++stat)
        created->GetUpgrade(static_cast<KartUpgradeType>(stat)).t = scalars[stat];
    for (const std::optional<BackendPart>& part : ReadList<std::optional<BackendPart>>(user, "PARTS"))
        if (part)
            AddModifiers(*created, *part);
    return created;
}

KartUpgradeDef::KartUpgrade& KartUpgradeDef::GetUpgrade(KartUpgradeType type) {
    // Growing a deque at its end keeps references to its elements valid, which a vector wouldn't.
    const auto found = std::ranges::find(upgrades, type, &KartUpgrade::type);
    return found != upgrades.end() ? *found : upgrades.emplace_back(KartUpgrade{.type = type});
}
