#include "progression/quests/QuestItemHelper.h"

#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "progression/quests/QuestManager.h"

#include <algorithm>

void QuestItemHelper::Describe(Description<QuestItemHelper>& d) {
    d.Field("header", &QuestItemHelper::header, Mark::Required);
    d.Field("progressValue", &QuestItemHelper::progressValue, Mark::Required);
    d.Field("progressBar", &QuestItemHelper::progressBar, Mark::Required);
}

void QuestItemHelper::SetData(const QuestData::QuestSlot& slot) {
    const Ref<QuestDef> quest = QuestManager::GetQuestDef(slot.QuestId);
    header->SetText(quest ? Texts::Format(Texts::Of(quest->header), slot.TargetProgress) : slot.QuestId);
    progressValue->SetText(fmt::format("{}/{}", std::min(slot.Progress, slot.TargetProgress), slot.TargetProgress));
    progressBar->SetFill(InverseLerp(0, slot.TargetProgress, slot.Progress));
}
