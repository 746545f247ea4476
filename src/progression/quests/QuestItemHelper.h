#pragma once

#include "engine/scene/Component.h"
#include "progression/quests/QuestData.h"

class Image;
class Text;

/// The row of one quest: what it asks for, and how much of that is done. It neither claims nor counts up yet.
class QuestItemHelper : public Component {
public:
    static void Describe(Description<QuestItemHelper>& d);

    void SetData(const QuestData::QuestSlot& slot);

private:
    Ref<Text> header, progressValue;
    Ref<Image> progressBar;
};
