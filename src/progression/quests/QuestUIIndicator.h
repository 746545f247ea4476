#pragma once

#include "engine/scene/Component.h"

class Text;

/// The badge on the way to the quests: it shows while a daily quest or chest can be claimed there.
class QuestUIIndicator : public Component {
public:
    static void Describe(Description<QuestUIIndicator>& d);
    static int GetClaimableCount();

    void OnEnable() override { Start(KeepFresh()); }

private:
    Routine KeepFresh();

    Ref<SceneObject> displayRoot;
    Ref<Text> questsText;
    bool showExclamationMarkInsteadOfNumber = true;
};
