#include "ui/menu/QuickRaceMenu.h"

#include "backend/player/PlayerDataHelper.h"
#include "backend/player/User.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "garage/KartShowcase.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "kart/data/KartStatsDef.h"
#include "race/core/LevelManager.h"
#include "race/core/RaceRequest.h"
#include "ui/menu/MenuLink.h"
#include "ui/menu/MenuStateController.h"

#include <algorithm>

namespace {

int Wrapped(std::ptrdiff_t index, std::ptrdiff_t count) {
    return static_cast<int>((index % count + count) % count);
}

} // namespace

void QuickRaceMenu::StatBar::Describe(Description<StatBar>& d) {
    d.Field("stat", &StatBar::stat);
    d.Field("bar", &StatBar::bar);
}

void QuickRaceMenu::Describe(Description<QuickRaceMenu>& d) {
    d.Field("kartName", &QuickRaceMenu::kartName);
    d.Field("kartDescription", &QuickRaceMenu::kartDescription);
    d.Field("statBars", &QuickRaceMenu::statBars);
    d.Field("trackName", &QuickRaceMenu::trackName);
    d.Field("trackImage", &QuickRaceMenu::trackImage);
    d.Field("laps", &QuickRaceMenu::laps);
    d.Field("rivals", &QuickRaceMenu::rivals);
    d.Method("StepKart", &QuickRaceMenu::StepKart);
    d.Method("StepTrack", &QuickRaceMenu::StepTrack);
    d.Method("StepLaps", &QuickRaceMenu::StepLaps);
    d.Method("StepRivals", &QuickRaceMenu::StepRivals);
    d.Method("Race", &QuickRaceMenu::Race);
    d.Method("Quit", &QuickRaceMenu::Quit);
}

void QuickRaceMenu::OnStart() {
    settings = SinglePlayerMenuController::settings.value_or(SinglePlayerSettings{});
    KartManager::Instance()->RefreshStats();
    ShowKart();
    ShowRace();
}

void QuickRaceMenu::StepKart(int steps) {
    KartManager& karts = *KartManager::Instance();
    int index = karts.SelectedKartIndex();
    for (std::size_t tried = 0; tried < karts.karts.size(); ++tried) {
        index = Wrapped(index + steps, std::ssize(karts.karts));
        if (karts.GetKart(index)->IsUnLocked())
            break;
    }
    karts.SelectKart(index);
    // At once, since closing the window is no save point.
    PlayerDataHelper::Instance()->OnGarageClose();
    ShowKart();
}

void QuickRaceMenu::StepTrack(int steps) {
    LevelManager& levels = *LevelManager::Instance();
    const std::ptrdiff_t index = std::ranges::find(levels.Levels, levels.SelectedLevel()) - levels.Levels.begin();
    levels.SelectLevel(*levels.Levels[Wrapped(index + steps, std::ssize(levels.Levels))]);
    ShowRace();
}

void QuickRaceMenu::StepLaps(int steps) {
    settings.lapCount = 1 + Wrapped(settings.lapCount - 1 + steps, RaceRequest::mostLaps);
    ShowRace();
}

void QuickRaceMenu::StepRivals(int steps) {
    settings.botCount = 1 + Wrapped(settings.botCount - 1 + steps, RaceRequest::mostBots);
    ShowRace();
}

void QuickRaceMenu::Race() {
    MenuLink::OnMenuStartRace.Raise();
    StartRace({.laps = settings.lapCount, .bots = settings.botCount});
}

void QuickRaceMenu::Quit() {
    MenuStateController::Instance()->BackInHierarchy();
}

void QuickRaceMenu::ShowKart() {
    KartManager& karts = *KartManager::Instance();
    const KartDef& kart = *karts.GetSelectedKart();
    kartName->SetText(kart.GetLocalizedName());
    kartDescription->SetText(kart.GetLocalizedDescription());
    for (const StatBar& each : statBars) {
        const float upgraded = User::Me()->GetUpgradeTWithParts(kart.kartID, each.stat);
        each.bar->SetFill(karts.GetStatVisualT(each.stat, kart.kartStats->GetStat(each.stat, upgraded)));
    }
    Scenes::FindFirst<KartShowcase>()->ShowSelectedKart();
}

void QuickRaceMenu::ShowRace() {
    LevelManager& levels = *LevelManager::Instance();
    // What was chosen in an earlier version may be gone.
    if (!levels.SelectedLevel())
        levels.SelectLevel(*levels.Levels.at(0));
    const TrackDef& track = *levels.SelectedLevel();
    trackName->SetText(Texts::Of(track.friendlyName));
    trackImage->SetSprite(track.trackImage);
    laps->SetText(std::to_string(settings.lapCount));
    rivals->SetText(std::to_string(settings.botCount));
}
