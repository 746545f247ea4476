#include "progression/leagues/SeasonEndPopupController.h"

#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "economy/chests/ChestManager.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "progression/leagues/LeagueManager.h"
#include "progression/leagues/SeasonManager.h"
#include "ui/popups/PopupController.h"
#include "ui/popups/PopupManager.h"

void SeasonEndPopupController::Describe(Description<SeasonEndPopupController>& d) {
    d.Field("subHeaderText", &SeasonEndPopupController::subHeaderText, Mark::Required);
    d.Field("rankRewardText", &SeasonEndPopupController::rankRewardText, Mark::Required);
    d.Field("rankImage", &SeasonEndPopupController::rankImage, Mark::Required);
    d.Field("chestImage", &SeasonEndPopupController::chestImage, Mark::Required);
    d.Method("ClaimRewardChest", &SeasonEndPopupController::ClaimRewardChest);
}

void SeasonEndPopupController::OnEnable() {
    const SeasonManager& seasons = *SeasonManager::Instance();
    LeagueManager& leagues = *LeagueManager::Instance();
    const int trophies = seasons.LastResetTrophies();
    const bool hasLostTrophies = trophies > Shared::sharedData().Rank.SeasonResetRank;

    std::string words = Texts::Of("SEASON_DESC_3") + "\n\n" + Texts::Of("SEASON_END_DESC_RANK") + " ";
    if (hasLostTrophies)
        words += Texts::Of("SEASON_END_DESC_RANK_ADJUST") + " ";
    words += Texts::Of("SEASON_END_DESC_GOALS") + "\n\n" + Texts::Of("SEASON_END_DESC_CLAIM_REWARDS");
    Get<PopupController>()
        ->SetHeader(Texts::Format(Texts::Of("SEASON_END_OF"), seasons.LastResetSeason() - 1))
        .SetContentText(words);

    subHeaderText->SetText(Texts::Format(Texts::Of("SEASON_START_OF"), seasons.LastResetSeason()));
    rankRewardText->SetText(Texts::Format(Texts::Of("SEASON_END_DESC_REWARDS"), leagues.GetLeagueName(trophies)));
    rankImage->SetSprite(leagues.GetLeagueIcon(trophies));
    if (const std::string& chest = User::Me()->PendingSeasonChest; !chest.empty())
        chestImage->SetSprite(ChestManager::Instance()->GetChestSprite(chest));
}

void SeasonEndPopupController::ClaimRewardChest() {
    PopupManager::Instance()->ClosePopup();
    SeasonManager::Instance()->ClaimSeasonChest();
}
