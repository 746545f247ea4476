#include "progression/leagues/ProfileAreaReward.h"

#include "engine/describe/Description.h"
#include "engine/interface/Image.h"
#include "progression/leagues/LeagueViewController.h"
#include "ui/menu/MenuStateController.h"

void ProfileAreaReward::Describe(Description<ProfileAreaReward>& d) {
    d.Field("images", &ProfileAreaReward::images);
    d.Method("GoToReward", &ProfileAreaReward::GoToReward);
}

void ProfileAreaReward::GoToReward() {
    MenuStateController::OpenMenu(LeagueViewController::menuState);
    if (LeagueViewController::Instance)
        LeagueViewController::Instance->AlignToRank(RewardRank);
}
