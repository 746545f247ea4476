/*
 * Adds the quest definition, the managers and the interface components around quests to the given
 * Types in a single call, so that the caller of AddQuestTypes needs none of their headers.
 */
#include "engine/describe/Types.h"
#include "progression/quests/ChallengeMenuController.h"
#include "progression/quests/DailyChallengeHelper.h"
#include "progression/quests/DailyChestManager.h"
#include "progression/quests/QuestItemHelper.h"
#include "progression/quests/QuestManager.h"
#include "progression/quests/QuestMenuController.h"
#include "progression/quests/QuestUIIndicator.h"
#include "progression/quests/QuestUtility.h"

void AddQuestTypes(Types& types) {
    types.Add<QuestDef>();
    types.Add<QuestManager>();
    types.Add<QuestItemHelper>();
    types.Add<ChallengeMenuController>();
    types.Add<DailyChallengeHelper>();
    types.Add<DailyChestVisualHelper>();
    types.Add<DailyChestManager>();
    types.Add<QuestUIIndicator>();
    types.Add<QuestMenuController>();
}
