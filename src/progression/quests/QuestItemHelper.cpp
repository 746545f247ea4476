/*
 * Fills one row with a quest's texts, icons and progress, and can play back what the last race
 * added. SetData writes everything at once and, if there is a gain to show, starts CountUp, which
 * redraws number and bar each frame through ShowProgress. The numbers come from QuestManager, so
 * progress that still waits to be posted is included.
 */
#include "progression/quests/QuestItemHelper.h"

#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "engine/time/Time.h"
#include "progression/quests/QuestManager.h"
#include "progression/quests/QuestUtility.h"

#include <algorithm>

void QuestItemHelper::Describe(Description<QuestItemHelper>& d) {
    d.Field("header", &QuestItemHelper::header, Mark::Required);
    d.Field("content", &QuestItemHelper::content, Mark::Required);
    d.Field("progressValue", &QuestItemHelper::progressValue, Mark::Required);
    d.Field("gain", &QuestItemHelper::gain, Mark::Required);
    d.Field("progressBar", &QuestItemHelper::progressBar, Mark::Required);
    d.Field("icon", &QuestItemHelper::icon, Mark::Required);
    d.Field("eventIcon", &QuestItemHelper::eventIcon, Mark::Required);
}

void QuestItemHelper::SetData(const QuestData::QuestSlot& slot, bool animateProgress, float animationDelay) {
    const Ref<QuestDef> quest = slot.QuestDef();
    if (!quest)
        return;
    header->SetText(Texts::Of(quest->header));
    icon->SetSprite(QuestUtility::GetQuestIcon(slot));
    eventIcon->SetSprite(quest->eventIcon);
    eventIcon->object->SetActive(quest->eventType == QuestEventType::EVENT && quest->eventIcon);
    // Naming a parameter can throw, for instance for an unknown rarity. The row is then left
    // before any count is started.
    try {
        content->SetText(QuestUtility::Describe(slot));
    } catch (const std::exception& error) {
        Log::Error(fmt::format("Can't get param string {}", error.what()));
        object->SetActive(false);
        return;
    }

    const QuestManager& quests = *QuestManager::Instance();
    const int reached = std::min(quests.GetProgress(slot), slot.TargetProgress);
    // Capped by what is reached, so that the count can't begin below zero: 5 pending on an empty
    // quest with target 2 give reached 2 and gained 2, and the row starts at 0.
    const int gained = animateProgress ? std::min(quests.GetLatestGain(slot), reached) : 0;
    gain->object->SetActive(gained > 0);
    gain->SetText(fmt::format("+{}", gained));
    ShowProgress(static_cast<float>(reached - gained), slot.TargetProgress);
    if (gained > 0)
        Start(CountUp(reached - gained, reached, slot.TargetProgress, animationDelay));
}

/// In real time, since the game may stand still at the end of a race.
Routine QuestItemHelper::CountUp(int from, int to, int target, float delay) {
    constexpr double duration = 1.5;
    co_await RealSeconds(delay);
    const double begin = Time::RealNow();
    for (double share = 0; share < 1; co_await NextFrame()) {
        // The cap at 1 makes the last pass draw exactly `to`. From 4 to 7, 0.75 seconds give a
        // share of 0.5 and thus 5.5.
        share = std::min((Time::RealNow() - begin) / duration, 1.0);
        ShowProgress(static_cast<float>(std::lerp(from, to, share)), target);
    }
    if (to >= target)
        progressValue->SetText(Texts::Of("CAREER_RACE_SUCCESS"));
}

void QuestItemHelper::ShowProgress(float progress, int target) {
    progressValue->SetText(fmt::format("{} / {}", RoundToInt(progress), target));
    // A target of 0 would otherwise divide by zero.
    progressBar->SetFill(progress / static_cast<float>(std::max(target, 1)));
}
