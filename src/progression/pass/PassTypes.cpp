#include "engine/describe/Types.h"
#include "progression/pass/QuestDisplayController.h"
#include "progression/pass/TokenAnimationTarget.h"
#include "progression/pass/ZestChallengeHelper.h"
#include "progression/pass/ZestPassButton.h"
#include "progression/pass/ZestPassManager.h"
#include "progression/pass/ZestPassMenuController.h"
#include "progression/pass/ZestPassPopupController.h"
#include "progression/pass/ZestPassPopupHelper.h"
#include "progression/pass/ZestPassPurchaseMenuController.h"
#include "progression/pass/ZestPassReward.h"
#include "progression/pass/ZestPassRewardHelper.h"
#include "progression/pass/ZestPassSkipPopupController.h"
#include "progression/pass/ZestPassTokenAnimation.h"

void AddPassTypes(Types& types) {
    types.Add<FreeTokenCounter>();
    types.Add<QuestDisplayController>();
    types.Add<TokenAnimationTarget>();
    types.Add<ZestChallengeHelper>();
    types.Add<ZestPassBonusChestHelper>();
    types.Add<ZestPassButton>();
    types.Add<ZestPassEmotePlayer>();
    types.Add<ZestPassFreeReward>();
    types.Add<ZestPassManager>();
    types.Add<ZestPassMenuController>();
    types.Add<ZestPassPopupController>();
    types.Add<ZestPassPopupHelper>();
    types.Add<ZestPassPremiumReward>();
    types.Add<ZestPassPurchaseMenuController>();
    types.Add<ZestPassRewardHelper>();
    types.Add<ZestPassSkipPopupController>();
    types.Add<ZestPassTabGroup>();
    types.Add<ZestPassTokenAnimation>();
}
