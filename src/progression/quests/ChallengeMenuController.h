#pragma once

#include "core/widgets/RowPool.h"
#include "engine/scene/Component.h"
#include "progression/quests/QuestData.h"

/// Lists the player's quests by their kind, those first whose reward waits.
class ChallengeMenuController : public Component {
public:
    /// The rows of one kind. Their template has a `ChallengeHelper`.
    struct ChallengeUIData {
        RowPool rows;
        QuestData::QuestType Type = QuestData::QuestType::DAILY;
        /// Shows while there are none.
        Ref<SceneObject> emptyNotice;

        static void Describe(Description<ChallengeUIData>& d);
    };

    static void Describe(Description<ChallengeMenuController>& d);

    void OnEnable() override;
    void OnDisable() override;

    void InitializeChallengeAreas();

private:
    std::vector<ChallengeUIData> data;
};
