#include "progression/leagues/LeagueUpMenuController.h"

#include "backend/player/User.h"
#include "engine/describe/Description.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "presentation/sound/SoundManager.h"
#include "progression/leagues/LeagueManager.h"

void LeagueUpMenuController::Describe(Description<LeagueUpMenuController>& d) {
    d.Field("leagueName", &LeagueUpMenuController::leagueName, Mark::Required);
    d.Field("medalText", &LeagueUpMenuController::medalText, Mark::Required);
    d.Field("leagueIcon", &LeagueUpMenuController::leagueIcon, Mark::Required);
    d.Field("backButton", &LeagueUpMenuController::backButton, Mark::Required);
    d.Field("levelUnlockedButton", &LeagueUpMenuController::levelUnlockedButton, Mark::Required);
}

void LeagueUpMenuController::OnEnable() {
    LeagueManager& leagues = *LeagueManager::Instance();
    const int rank = User::Me()->SkillRating;
    leagueIcon->SetSprite(leagues.GetLeagueIcon(rank));
    leagueName->SetText(leagues.GetLeagueName(rank));
    medalText->SetText(leagues.GetLeagueNumber(rank));

    const bool hasNewLevel = std::exchange(leagues.HasNewLevel, false);
    backButton->SetActive(!hasNewLevel);
    levelUnlockedButton->SetActive(hasNewLevel);
    SoundManager::PlaySound2D("CHEST_RARE_ITEM");
}
