#pragma once

#include "engine/scene/Component.h"
#include "progression/quests/QuestData.h"

class Control;
class Image;
class Text;

/// A quest as a row that tells what it asks for and pays, and claims its reward. What that is, the kinds of rows know.
class ChallengeHelper : public Component {
public:
    static void Describe(Description<ChallengeHelper>& d);

    /// `index` is the quest's place in the list of its kind. A quest that can't be told hides the row.
    virtual void Initialize(const QuestData::QuestSlot& slot, int index);
    /// Pressed.
    virtual void Claim() = 0;

protected:
    Ref<Text> headerText, descriptionText, progressText, zestPassTokenRewardAmountText;
    Ref<Image> progressFillImage;
    /// Shows while the reward waits.
    Ref<SceneObject> claimContainer;
    Ref<Control> button;

    int slotIndex = -1;
    bool claiming = false;
};
