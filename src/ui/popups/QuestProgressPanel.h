#pragma once

#include "engine/scene/Component.h"
#include "progression/quests/QuestData.h"

#include <span>

class QuestItemHelper;
class RectTransform;

/// The few quests that slide in from the left after a race or a claim, to show how far the player has come.
class QuestProgressPanel : public Component {
public:
    using Progress = std::span<const QuestData::QuestProgress>;

    static constexpr int mostRows = 4;

    static void Describe(Description<QuestProgressPanel>& d);
    /// First the daily quests that went on, then others that were just completed, then those nearest to their end.
    static std::vector<QuestData::QuestSlot> SelectQuests(const QuestData& quests, Progress progress, bool hasPass);

    void Show(Progress progress);
    void Hide();

    void OnFocus(bool hasFocus) override;

private:
    int RowsInView() const;
    void AddRow(const QuestData::QuestSlot& slot, int index);

    Ref<RectTransform> questProgressRoot, questProgressBG;
    Ref<QuestItemHelper> questProgressTemplate;
};
