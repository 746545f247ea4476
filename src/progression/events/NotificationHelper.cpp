#include "progression/events/NotificationHelper.h"

#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/text/Text.h"
#include "progression/quests/QuestManager.h"

void NotificationHelper::Describe(Description<NotificationHelper>& d) {
    d.Field("header", &NotificationHelper::header);
    d.Field("progressBar", &NotificationHelper::progressBar);
}

void NotificationHelper::SetData(const QuestDef& quest) {
    header->SetText(Texts::Of(quest.header));
}

void NotificationHelper::SetFill(float amount) {
    progressBar->SetSize(Axis::Horizontal, progressBar->ParentRect()->Size().x * amount);
}
