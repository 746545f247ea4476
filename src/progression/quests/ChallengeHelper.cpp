#include "progression/quests/ChallengeHelper.h"

#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Image.h"
#include "engine/interface/controls/Control.h"
#include "engine/interface/text/Text.h"
#include "progression/pass/ZestPassManager.h"
#include "progression/quests/QuestUtility.h"

#include <algorithm>

void ChallengeHelper::Describe(Description<ChallengeHelper>& d) {
    d.Field("headerText", &ChallengeHelper::headerText, Mark::Required);
    d.Field("descriptionText", &ChallengeHelper::descriptionText, Mark::Required);
    d.Field("progressText", &ChallengeHelper::progressText, Mark::Required);
    d.Field("zestPassTokenRewardAmountText", &ChallengeHelper::zestPassTokenRewardAmountText, Mark::Required);
    d.Field("progressFillImage", &ChallengeHelper::progressFillImage, Mark::Required);
    d.Field("claimContainer", &ChallengeHelper::claimContainer, Mark::Required);
    d.Field("button", &ChallengeHelper::button, Mark::Required);
    d.Method("Claim", &ChallengeHelper::Claim);
}

void ChallengeHelper::Initialize(const QuestData::QuestSlot& slot, int index) {
    slotIndex = index;
    const Ref<QuestDef> quest = slot.QuestDef();
    std::optional<std::string> description;
    if (quest)
        Guarded("GetLocalizedParams", [&] { description = QuestUtility::Describe(slot); });
    object->SetActive(description.has_value());
    if (!description)
        return;
    headerText->SetText(Texts::Of(quest->header));
    descriptionText->SetText(*description);
    progressText->SetText(fmt::format("{}/{}", std::min(slot.Progress, slot.TargetProgress), slot.TargetProgress));
    zestPassTokenRewardAmountText->SetText(std::to_string(quest->RewardTokenAmount()));
    progressFillImage->SetFill(InverseLerp(0, slot.TargetProgress, slot.Progress));
    claimContainer->SetActive(slot.IsComplete() && !slot.Claimed);
    button->SetInteractable(!slot.ZestPassExclusive || ZestPassManager::IsZestPassActive());
}
