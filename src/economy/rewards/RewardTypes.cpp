#include "economy/rewards/DailyLoginRewardManager.h"
#include "economy/rewards/DailyLoginRewardPopupController.h"
#include "economy/rewards/LoginRewardHelper.h"
#include "engine/describe/Types.h"

void AddRewardTypes(Types& types) {
    types.Add<DailyLoginRewardManager>();
    types.Add<DailyLoginRewardPopupController>();
    types.Add<DailyRewardCardController>();
    types.Add<LoginRewardPopupHelper>();
}
