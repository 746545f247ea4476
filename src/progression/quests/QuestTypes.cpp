#include "engine/describe/Types.h"
#include "progression/quests/QuestItemHelper.h"
#include "progression/quests/QuestManager.h"

void AddQuestTypes(Types& types) {
    types.Add<QuestDef>();
    types.Add<QuestItemHelper>();
}
