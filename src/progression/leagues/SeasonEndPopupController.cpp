#include "progression/leagues/SeasonEndPopupController.h"

#include "backend/player/User.h"
#include "core/Phrases.h"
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

    std::vector<std::string> league{Texts::Of("SEASON_END_DESC_RANK")};
    if (seasons.HasLostTrophies())
        league.push_back(Texts::Of("SEASON_END_DESC_RANK_ADJUST"));
    league.push_back(Texts::Of("SEASON_END_DESC_GOALS"));
    const std::string words = fmt::format("{}\n\n{}\n\n{}", Texts::Of("SEASON_DESC_3"), Phrases::Paragraph(league),
                                          Texts::Of("SEASON_END_DESC_CLAIM_REWARDS"));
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
