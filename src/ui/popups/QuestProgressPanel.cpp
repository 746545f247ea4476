#include "ui/popups/QuestProgressPanel.h"

#include "backend/player/User.h"
#include "core/actions/ActionHandler.h"
#include "engine/describe/Description.h"
#include "engine/interface/RectTransform.h"
#include "engine/scene/SceneObject.h"
#include "progression/pass/ZestPassManager.h"
#include "progression/quests/QuestItemHelper.h"
#include "progression/quests/QuestManager.h"
#include "race/goals/RaceGoalManager.h"

#include <algorithm>

namespace {

using QuestSlot = QuestData::QuestSlot;

constexpr float rowHeight = 110, margin = 20;
constexpr float slideDelay = 1, slideTime = 0.16f;
constexpr float hiddenX = -500;

bool HasProgressed(const QuestSlot& slot, QuestProgressPanel::Progress progress) {
    return std::ranges::any_of(progress, [&](const QuestData::QuestProgress& entry) {
        return entry.QuestId == slot.QuestId && (!slot.Params || entry.Params == slot.Params);
    });
}

int AmountGained(const QuestSlot& slot, QuestProgressPanel::Progress progress) {
    const auto entry = std::ranges::find(progress, slot.QuestId, &QuestData::QuestProgress::QuestId);
    return entry == progress.end() ? 0 : entry->Amount;
}

/// Without those that earlier races have finished, which the record may not know yet.
QuestData OpenQuests(QuestProgressPanel::Progress progress) {
    QuestData quests = User::Me()->QuestData;
    for (std::vector<QuestSlot>& list : quests.Quests)
        std::erase_if(list, [&](const QuestSlot& slot) {
            return QuestManager::Instance()->GetProgress(slot) - AmountGained(slot, progress) >= slot.TargetProgress;
        });
    return quests;
}

} // namespace

void QuestProgressPanel::Describe(Description<QuestProgressPanel>& d) {
    d.Field("questProgressRoot", &QuestProgressPanel::questProgressRoot, Mark::Required);
    d.Field("questProgressBG", &QuestProgressPanel::questProgressBG, Mark::Required);
    d.Field("questProgressTemplate", &QuestProgressPanel::questProgressTemplate);
}

std::vector<QuestSlot> QuestProgressPanel::SelectQuests(const QuestData& quests, Progress progress, bool hasPass) {
    const auto reached = [&](const QuestSlot& slot) { return slot.Progress + AmountGained(slot, progress); };
    std::vector<QuestSlot> selected, open;
    for (const std::vector<QuestSlot>& list : quests.Quests) {
        const bool isDaily = &list == &quests.Quests.front();
        for (const QuestSlot& slot : list) {
            if (slot.ZestPassExclusive && !hasPass)
                continue;
            const bool hasProgressed = HasProgressed(slot, progress);
            const bool isCompleted = AmountGained(slot, progress) > 0 && reached(slot) >= slot.TargetProgress;
            if (isDaily ? hasProgressed : isCompleted)
                selected.push_back(slot);
            else if (!hasProgressed && reached(slot) < slot.TargetProgress)
                open.push_back(slot);
        }
    }
    std::ranges::stable_sort(open, std::greater{}, [&](const QuestSlot& slot) {
        return static_cast<float>(reached(slot)) / static_cast<float>(slot.TargetProgress);
    });
    selected.insert(selected.end(), open.begin(), open.end());
    selected.resize(std::min<std::size_t>(selected.size(), mostRows));
    return selected;
}

/// The verdict on a career race stands below them, and a phone has less room.
int QuestProgressPanel::RowsInView() const {
    constexpr float verdictHeight = 258;
    const float height = Get<RectTransform>()->ParentRect()->Size().y;
    const float room = height - margin - (RaceGoalManager::Instance()->CheckForCareerRace() ? verdictHeight : 0);
    return std::clamp(static_cast<int>(room / rowHeight), 1, mostRows);
}

void QuestProgressPanel::Show(Progress progress) {
    Hide();
    std::vector<QuestSlot> slots = SelectQuests(OpenQuests(progress), progress, ZestPassManager::IsZestPassActive());
    if (slots.empty())
        return;
    slots.resize(std::min<std::size_t>(slots.size(), RowsInView()));
    object->SetActive(true);
    Get<RectTransform>()->SetSize(Axis::Vertical, static_cast<float>(slots.size()) * rowHeight + margin);
    for (int index = 0; index < std::ssize(slots); ++index)
        AddRow(slots[index], index);
    Get<Tessaly::ActionHandler>()
        ->Delay(slideDelay)
        ->MoveTo(questProgressBG->object, {hiddenX, 0, 0}, Vec3::zero, slideTime, Tessaly::EasingType::SINE_OUT);
}

void QuestProgressPanel::AddRow(const QuestSlot& slot, int index) {
    const auto place = static_cast<float>(index);
    const Ref<QuestItemHelper> row = CreateFrom(questProgressTemplate, questProgressRoot->object);
    row->SetData(slot, true, (place + 1) * 2 * slideTime + 0.15f);
    const float y = -rowHeight * place;
    Get<Tessaly::ActionHandler>()
        ->Delay(slideDelay + place * slideTime)
        ->MoveTo(row->object, {hiddenX, y, 0}, {0, y, 0}, slideTime, Tessaly::EasingType::SINE_OUT);
}

void QuestProgressPanel::Hide() {
    Get<Tessaly::ActionHandler>()->ClearActions();
    for (const Ref<SceneObject>& row : questProgressRoot->object->Children())
        row->Destroy();
    object->SetActive(false);
}

void QuestProgressPanel::OnFocus(bool hasFocus) {
    if (!hasFocus)
        object->SetActive(false);
}
