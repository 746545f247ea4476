#include "garage/panels/KartPanelController.h"

#include "backend/client/Backend.h"
#include "backend/player/User.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "engine/math/Scalars.h"
#include "engine/scene/SceneObject.h"
#include "garage/panels/KartUnlockProgress.h"
#include "garage/panels/StatsViewController.h"
#include "garage/parts/UpgradeMenuController.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"

void KartInfoController::Describe(Description<KartInfoController>& d) {
    d.Field("kartName", &KartInfoController::kartName, Mark::Required);
    d.Field("kartLevel", &KartInfoController::kartLevel, Mark::Required);
    d.Field("xpText", &KartInfoController::xpText, Mark::Required);
    d.Field("levelRoot", &KartInfoController::levelRoot, Mark::Required);
    d.Field("xpRoot", &KartInfoController::xpRoot, Mark::Required);
    d.Field("progressBar", &KartInfoController::progressBar, Mark::Required);
}

std::string KartInfoController::LevelText(int level) {
    return fmt::format("{} {}", Texts::Of("GARAGE_GARAGE_KARTLEVEL"), level);
}

void KartInfoController::UpdateKartInfo(const std::string& kartID) const {
    const KartDef& kart = *KartManager::Instance()->GetKartDef(kartID);
    const std::shared_ptr<User> me = User::Me();
    const BackendCar* car = kart.IsUnLocked() ? me->GetBackendCar(kartID) : nullptr;
    kartName->SetText(kart.GetLocalizedName());
    levelRoot->SetActive(car != nullptr);
    xpRoot->SetActive(car && car->RequiredXP > 0 && !car->IsMaxLevel());
    if (!car)
        return;
    kartLevel->SetText(LevelText(car->Level));
    xpText->SetText(fmt::format("{}/{}", car->CurrentXP(), car->RequiredXP));
    progressBar->SetFill(InverseLerp(0.0f, static_cast<float>(car->RequiredXP), static_cast<float>(car->CurrentXP())));
}

void KartPanelController::Describe(Description<KartPanelController>& d) {
    d.Field("info", &KartPanelController::info, Mark::Required);
    d.Field("stats", &KartPanelController::stats, Mark::Required);
    d.Field("trophyRoot", &KartPanelController::trophyRoot, Mark::Required);
    d.Field("trophyRewardText", &KartPanelController::trophyRewardText, Mark::Required);
    d.Field("currentTrophiesText", &KartPanelController::currentTrophiesText, Mark::Required);
    d.Field("trophyProgressBar", &KartPanelController::trophyProgressBar, Mark::Required);
    d.Field("blueprintRoot", &KartPanelController::blueprintRoot, Mark::Required);
    d.Field("bluePrintText", &KartPanelController::bluePrintText, Mark::Required);
    d.Field("bluePrintProgress", &KartPanelController::bluePrintProgress, Mark::Required);
}

// Every upgrade and every level comes with a new record.
void KartPanelController::OnEnable() {
    Backend::OnBackendUpdate.Add(this, &KartPanelController::Refresh);
    UpgradeMenuController::OnPartEquipped.Add(this, &KartPanelController::Refresh);
    Refresh();
}

void KartPanelController::OnDisable() {
    Backend::OnBackendUpdate.Remove(this, &KartPanelController::Refresh);
    UpgradeMenuController::OnPartEquipped.Remove(this, &KartPanelController::Refresh);
}

void KartPanelController::SetKart(const std::string& kartID) {
    currentKartID = kartID;
    Refresh();
}

void KartPanelController::Refresh() {
    if (currentKartID.empty())
        return;
    const bool isOpen = KartManager::Instance()->GetKartDef(currentKartID)->IsUnLocked();
    const KartUnlockProgress progress = KartUnlockProgress::Of(currentKartID);
    stats->object->SetActive(isOpen);
    trophyRoot->SetActive(!isOpen && progress.isOnRoad);
    blueprintRoot->SetActive(!isOpen && !progress.isOnRoad);
    if (isOpen)
        stats->UpdateData(currentKartID);
    else if (progress.isOnRoad)
        ShowTrophies(progress);
    else
        ShowBlueprints(progress);
    info->UpdateKartInfo(currentKartID);
}

void KartPanelController::ShowTrophies(const KartUnlockProgress& progress) const {
    const std::string name = KartManager::Instance()->GetKartDef(currentKartID)->GetLocalizedName();
    const char* key = !progress.HasGoal()                ? "TOOLTIP_KART_LOCKED"
                      : progress.owned < progress.needed ? "TOOLTIP_REACH_TO_UNLOCK"
                                                         : "GARAGE_KART_WAITS_ON_ROAD";
    trophyRewardText->SetText(Texts::Format(Texts::Of(key), progress.needed, name));
    currentTrophiesText->SetText(progress.HasGoal() ? progress.Fraction() : "");
    trophyProgressBar->SetFill(progress.Share());
}

void KartPanelController::ShowBlueprints(const KartUnlockProgress& progress) const {
    bluePrintText->SetText(progress.Fraction());
    bluePrintProgress->SetFill(progress.Share());
}
