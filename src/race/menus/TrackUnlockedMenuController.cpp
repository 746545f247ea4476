#include "race/menus/TrackUnlockedMenuController.h"

#include "backend/player/User.h"
#include "core/widgets/FillImage.h"
#include "engine/describe/Description.h"
#include "engine/interface/text/LocalizedText.h"
#include "engine/render/Sprite.h"
#include "presentation/sound/SoundManager.h"
#include "progression/leagues/LeagueManager.h"
#include "race/core/LevelManager.h"

void TrackUnlockedMenuController::Describe(Description<TrackUnlockedMenuController>& d) {
    d.Field("trackName", &TrackUnlockedMenuController::trackName, Mark::Required);
    d.Field("trackIcon", &TrackUnlockedMenuController::trackIcon, Mark::Required);
    d.Field("mirroredIcon", &TrackUnlockedMenuController::mirroredIcon);
}

void TrackUnlockedMenuController::OnEnable() {
    SoundManager::PlaySound2D("CHEST_RARE_ITEM");
    const std::string level = LeagueManager::GetLastUnlockedLevel(User::Me()->SkillRating).LevelName;
    if (const Ref<TrackDef> track = LevelManager::Instance()->GetLevel(level)) {
        trackIcon->SetSprite(track->trackImage);
        trackName->SetKey(track->friendlyName);
    } else if (level == LeagueManager::mirroredLevel) {
        trackIcon->SetSprite(mirroredIcon);
        trackName->SetKey("TITLE_LEVEL_FLIPPED_TRACKS");
    } else {
        Log::Error("Could not find track def for " + level);
    }
}
