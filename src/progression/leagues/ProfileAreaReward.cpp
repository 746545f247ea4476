#include "progression/leagues/ProfileAreaReward.h"

#include "engine/describe/Description.h"
#include "engine/interface/Image.h"
#include "progression/leagues/LeagueViewController.h"
#include "ui/menu/MenuStateController.h"

void ProfileAreaReward::Describe(Description<ProfileAreaReward>& d) {
    d.Field("images", &ProfileAreaReward::images);
    d.Method("GoToReward", &ProfileAreaReward::GoToReward);
}

void ProfileAreaReward::Show(int rank, const Ref<Sprite>& picture) {
    RewardRank = rank;
    for (const Ref<Image>& image : images)
        image->SetSprite(picture);
}

void ProfileAreaReward::GoToReward() {
    // The road may have to wait for another change of the menu to end.
    MenuStateController::OnMenuStateChanged.Add(this, &ProfileAreaReward::OnMenuStateChanged);
    MenuStateController::OpenMenu(LeagueViewController::menuState);
}

void ProfileAreaReward::OnMenuStateChanged(const std::string& menuState) {
    MenuStateController::OnMenuStateChanged.Remove(this, &ProfileAreaReward::OnMenuStateChanged);
    if (menuState == LeagueViewController::menuState)
        LeagueViewController::Instance->AlignToRank(RewardRank);
}
