#include "matchmaking/party/PartyChallengeHelper.h"

#include "economy/chests/ChestManager.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "engine/scene/SceneObject.h"

void PartyChallengeHelper::Describe(Description<PartyChallengeHelper>& d) {
    d.Field("number", &PartyChallengeHelper::number, Mark::Required);
    d.Field("rewardImage", &PartyChallengeHelper::rewardImage, Mark::Required);
    d.Field("checkmark", &PartyChallengeHelper::checkmark, Mark::Required);
    d.Field("lockedImg", &PartyChallengeHelper::lockedImg, Mark::Required);
    d.Field("currentImg", &PartyChallengeHelper::currentImg, Mark::Required);
    d.Field("selection", &PartyChallengeHelper::selection, Mark::Required);
    d.Method("OnPress", &PartyChallengeHelper::OnPress);
}

void PartyChallengeHelper::Initialize(int challengeIndex, PartyChallengeStatus status, const std::string& chest) {
    index = challengeIndex;
    number->SetText(std::to_string(index + 1));
    rewardImage->SetSprite(ChestManager::Instance()->GetChestAltSprite(chest));
    checkmark->SetActive(status == PartyChallengeStatus::COMPLETED);
    lockedImg->SetActive(status == PartyChallengeStatus::LOCKED);
    currentImg->SetActive(status == PartyChallengeStatus::CURRENT);
}

void PartyChallengeHelper::SetSelected(bool selected) {
    selection->SetActive(selected);
}

void PartyRuleHelper::Describe(Description<PartyRuleHelper>& d) {
    d.Field("nameText", &PartyRuleHelper::nameText, Mark::Required);
    d.Field("valueText", &PartyRuleHelper::valueText, Mark::Required);
}

void PartyRuleHelper::Show(std::string_view nameKey, const std::string& ruling) {
    nameText->SetText(Texts::Of(nameKey));
    valueText->SetText(ruling);
}
