/*
 * Writes a quest's title and sizes its bar.
 */
#include "progression/events/NotificationHelper.h"

#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/text/Text.h"
#include "progression/quests/QuestUtility.h"

void NotificationHelper::Describe(Description<NotificationHelper>& d) {
    d.Field("header", &NotificationHelper::header, Mark::Required);
    d.Field("progressBar", &NotificationHelper::progressBar, Mark::Required);
}

void NotificationHelper::SetData(const QuestDef& quest) {
    header->SetText(Texts::Of(quest.header));
}

// A share of 0.25 in a parent 400 wide gives a bar of 100. The share is not clamped, so above 1
// the bar outgrows its parent.
void NotificationHelper::SetFill(float amount) {
    progressBar->SetSize(Axis::Horizontal, progressBar->ParentRect()->Size().x * amount);
}
