#pragma once

#include "engine/scene/Component.h"
#include "progression/quests/QuestData.h"

class Image;
class Text;

/// The row of one quest: what it asks for, and how much of that is done. It claims nothing.
class QuestItemHelper : public Component {
public:
    static void Describe(Description<QuestItemHelper>& d);

    /// With `animateProgress` it begins where the last race began, and after the delay counts up what that has brought,
    /// whether or not the backend knows of it. A quest that can't be told hides the row.
    void SetData(const QuestData::QuestSlot& slot, bool animateProgress = false, float animationDelay = 0);

private:
    Routine CountUp(int from, int to, int target, float delay);
    void ShowProgress(float progress, int target);

    Ref<Text> header, content, progressValue, gain;
    Ref<Image> progressBar, icon, eventIcon;
};
