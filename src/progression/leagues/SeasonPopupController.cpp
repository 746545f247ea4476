#include "progression/leagues/SeasonPopupController.h"

#include "backend/player/User.h"
#include "core/Phrases.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "progression/leagues/LeagueManager.h"
#include "progression/leagues/SeasonManager.h"
#include "ui/popups/PopupController.h"

void SeasonPopupController::Describe(Description<SeasonPopupController>& d) {
    d.Field("subHeaderText", &SeasonPopupController::subHeaderText, Mark::Required);
    d.Field("rankText", &SeasonPopupController::rankText, Mark::Required);
    d.Field("rankImage", &SeasonPopupController::rankImage, Mark::Required);
}

void SeasonPopupController::OnEnable() {
    LeagueManager& leagues = *LeagueManager::Instance();
    const int trophies = User::Me()->SkillRating;
    Get<PopupController>()
        ->SetHeader(SeasonManager::Instance()->GetLocalizedSeasonName())
        .SetContentText(Phrases::Paragraph({Texts::Of("SEASON_DESC_1"), Texts::Of("SEASON_DESC_2")}) + "\n\n" +
                        Texts::Of("SEASON_DESC_3"));
    rankText->SetText(Texts::Format(Texts::Of("SEASON_END_DESC_REWARDS"), leagues.GetLeagueName(trophies)));
    rankImage->SetSprite(leagues.GetLeagueIcon(trophies));
    Start(KeepTimeFresh());
}

Routine SeasonPopupController::KeepTimeFresh() {
    constexpr float secondsBetweenUpdates = 60;
    while (true) {
        subHeaderText->SetText(SeasonManager::Instance()->GetLocalizedTimeLeft({}, true));
        co_await RealSeconds(secondsBetweenUpdates);
    }
}
