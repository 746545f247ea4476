#include "economy/rewards/LoginRewardHelper.h"

#include "backend/FindBy.h"
#include "backend/data/Shared.h"
#include "engine/describe/Description.h"
#include "engine/documents/Settings.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "progression/leagues/LeagueManager.h"
#include "ui/popups/PopupManager.h"

namespace {

constexpr std::string_view rewardKey = "loginRewardId";

const SharedLoginReward* FindLook(std::string_view rewardId) {
    return FindBy(Shared::sharedData().LoginRewards, &SharedLoginReward::Id, rewardId);
}

} // namespace

std::string LoginRewardHelper::ReceivedLoginReward() {
    return Settings::Text(rewardKey);
}

void LoginRewardHelper::SetReceivedLoginReward(const std::string& rewardId) {
    if (rewardId.empty())
        return;
    Settings::Set(rewardKey, rewardId);
    Settings::Save();
}

void LoginRewardHelper::ShowReceivedLoginReward() {
    const std::string rewardId = ReceivedLoginReward();
    Settings::Set(rewardKey, std::string());
    Settings::Save();
    // An older game may not know it.
    if (FindLook(rewardId))
        PopupManager::Instance()
            ->OpenPopup("LoginRewardPopup")
            ->Get<LoginRewardPopupHelper>()
            ->ShowLoginReward(rewardId);
}

void LoginRewardPopupHelper::Describe(Description<LoginRewardPopupHelper>& d) {
    d.Field("rewardImage", &LoginRewardPopupHelper::rewardImage, Mark::Required);
    d.Field("headerField", &LoginRewardPopupHelper::headerField, Mark::Required);
    d.Field("subHeaderField", &LoginRewardPopupHelper::subHeaderField, Mark::Required);
}

void LoginRewardPopupHelper::ShowLoginReward(std::string_view rewardId) {
    const SharedLoginReward& look = *FindLook(rewardId);
    rewardImage->SetSprite(LeagueManager::Instance()->GetLeagueRewardSprite(look.Sprite));
    headerField->SetText(Texts::Of(look.HeaderLocalization));
    subHeaderField->SetText(Texts::Of(look.SubHeaderLocalization));
}
