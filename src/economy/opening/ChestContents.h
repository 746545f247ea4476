#pragma once

#include "backend/player/BackendRecords.h"
#include "engine/base/Ref.h"

#include <span>
#include <vector>

class ChestItemVisualDef;
class Sprite;

/// Turns the rewards that the backend granted into what their cards show.
namespace ChestContents {

/// By the place of their kind in `order`, unlisted kinds first. Within a kind coins come first and rarer things later;
/// whatever is legendary comes last of all.
void Sort(std::vector<BackendReward>& rewards, std::span<const RewardType> order);

/// One look for each reward, but none for a part that is unknown or of which none was granted. Anything else that this
/// version of the game doesn't know shows `missingContent`.
std::vector<Ref<ChestItemVisualDef>> ParseChestContents(std::span<const BackendReward> rewards,
                                                        const Ref<Sprite>& missingContent);

} // namespace ChestContents
