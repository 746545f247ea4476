#pragma once

#include "engine/scene/Component.h"
#include "progression/quests/QuestData.h"

class Image;
class RectTransform;
class Text;

/// The row of one quest: what it asks for, and how much of that is done. It claims nothing.
class QuestItemHelper : public Component {
public:
    static void Describe(Description<QuestItemHelper>& d);

    /// With `animateProgress` it begins where the last race began, and after the delay counts up what that has brought,
    /// whether or not the backend knows of it. A quest that can't be told hides the row.
    void SetData(const QuestData::QuestSlot& slot, bool animateProgress = false, float animationDelay = 0);
    /// Moves the content out from under a screen's rounded edge.
    void ActivateSafeArea();

private:
    Routine CountUp(int from, int to, int target, float delay);
    void ShowProgress(float progress, int target);

    Ref<RectTransform> contentRoot;
    Ref<Text> header, content, progressValue, gain;
    Ref<Image> progressBar, icon, eventIcon;
};
