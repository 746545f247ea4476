#pragma once

#include "core/widgets/RowPool.h"
#include "engine/scene/Component.h"

/// Lists the quests that the coming race can move on, while the player waits for it.
class QuestMenuController : public Component {
public:
    static void Describe(Description<QuestMenuController>& d);

    void OnEnable() override;
    void OnDisable() override;

    void CreateQuestItems();

private:
    RowPool questItems;
    /// Shows only above quests.
    Ref<SceneObject> header;
};
