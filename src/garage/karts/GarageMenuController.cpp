#include "garage/karts/GarageMenuController.h"

#include "backend/client/Backend.h"
#include "backend/player/User.h"
#include "core/Extensions.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Image.h"
#include "engine/interface/controls/Toggle.h"
#include "engine/interface/text/Text.h"
#include "garage/GarageCard.h"
#include "garage/karts/KartSelector.h"
#include "garage/karts/KartSkinMenuController.h"
#include "garage/scene/GarageController.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "kart/data/KartStatsDef.h"
#include "presentation/cosmetics/KartCustomizationDef.h"
#include "ui/marks/NewItemNotificationController.h"
#include "ui/tooltips/ToolTipManager.h"

void KartPanelController::StatBar::Describe(Description<StatBar>& d) {
    d.Field("stat", &StatBar::stat);
    d.Field("bar", &StatBar::bar);
}

void KartPanelController::Describe(Description<KartPanelController>& d) {
    d.Field("kartName", &KartPanelController::kartName, Mark::Required);
    d.Field("description", &KartPanelController::description, Mark::Required);
    d.Field("statBars", &KartPanelController::statBars);
}

void KartPanelController::SetKart(const KartDef& kart) const {
    kartName->SetText(kart.GetLocalizedName());
    description->SetText(kart.GetLocalizedDescription());
    for (const auto& [stat, bar] : statBars) {
        const float upgraded = User::Me()->GetUpgradeTWithParts(kart.kartID, stat);
        bar->SetFill(KartManager::Instance()->GetStatVisualT(stat, kart.kartStats->GetStat(stat, upgraded)));
    }
}

void GarageMenuController::Describe(Description<GarageMenuController>& d) {
    d.Field("kartItemTemplate", &GarageMenuController::kartItemTemplate, Mark::Required);
    d.Field("kartList", &GarageMenuController::kartList, Mark::Required);
    d.Field("kartSelectRoot", &GarageMenuController::kartSelectRoot, Mark::Required);
    d.Field("kartPanel", &GarageMenuController::kartPanel, Mark::Required);
    d.Field("skinMenu", &GarageMenuController::skinMenu, Mark::Required);
    d.Field("kartsTab", &GarageMenuController::kartsTab, Mark::Required);
    d.Field("paintJobsTab", &GarageMenuController::paintJobsTab, Mark::Required);
    d.Field("trailsTab", &GarageMenuController::trailsTab, Mark::Required);
    d.Field("decalsTab", &GarageMenuController::decalsTab, Mark::Required);
    d.Field("kartsMark", &GarageMenuController::kartsMark, Mark::Required);
    d.Field("paintJobsMark", &GarageMenuController::paintJobsMark, Mark::Required);
    d.Field("trailsMark", &GarageMenuController::trailsMark, Mark::Required);
    d.Field("decalsMark", &GarageMenuController::decalsMark, Mark::Required);
    d.Method("OnTabChanged", &GarageMenuController::OnTabChanged);
}

void GarageMenuController::OnStart() {
    if (Backend::HasLoggedIn() && !User::Me()->HasUserDataChanged)
        Backend::Instance()->RefreshUser();
}

void GarageMenuController::OnEnable() {
    NewItemNotificationController::OnMarksChanged.Add(this, &GarageMenuController::RefreshMarks);
    KartManager& karts = *KartManager::Instance();
    if (!kartToBeSelected.empty() && karts.GetKartDef(kartToBeSelected)->IsUnLocked())
        karts.SelectKart(std::exchange(kartToBeSelected, {}));
    GarageController::Instance()->kartSelector->ShowSelectedKart();
    kartsTab->SetOn(true);
    InitKarts();
}

void GarageMenuController::OnDisable() {
    NewItemNotificationController::OnMarksChanged.Remove(this, &GarageMenuController::RefreshMarks);
    skinMenu->object->SetActive(false);
}

void GarageMenuController::InitKarts() {
    Extensions::DestroyChildren(*kartSelectRoot);
    buttons.clear();
    for (const Ref<KartDef>& kart : KartManager::Instance()->karts) {
        const Ref<GarageCard> card = buttons.emplace_back(CreateFrom(kartItemTemplate, kartSelectRoot));
        card->object->name = kart->kartID;
        card->Set({.picture = kart->kartIcon, .name = kart->GetLocalizedName(), .isLocked = !kart->IsUnLocked()},
                  [this, kart] { OnKartClicked(*kart); });
    }
    UpdateSelected(*KartManager::Instance()->GetSelectedKart());
}

void GarageMenuController::OnKartClicked(const KartDef& kart) {
    KartSelector& selector = *GarageController::Instance()->kartSelector;
    if (selector.GetCurrentKart().kartID != kart.kartID)
        selector.SetCurrentKart(kart.kartID);
    if (kart.IsUnLocked())
        selector.SelectCurrent();
    else
        ToolTipManager::Instance()->OpenToolTip(Texts::Of("TOOLTIP_KART_LOCKED"));
    NewItemNotificationController::Instance()->KartSeen(kart.kartID);
    UpdateSelected(kart);
}

void GarageMenuController::UpdateSelected(const KartDef& kart) {
    kartPanel->SetKart(kart);
    for (const Ref<GarageCard>& card : buttons)
        card->SetSelected(card == GetKartItem(kart.kartID));
    RefreshMarks();
    OnSelectedKartChanged.Raise(kart.kartID);
}

void GarageMenuController::RefreshMarks() {
    const NewItemNotificationController& marks = *NewItemNotificationController::Instance();
    for (const Ref<GarageCard>& card : buttons)
        card->SetNewState(marks.IsNewKart(card->object->name) || marks.AnyNewPaintJobsForKart(card->object->name));

    const KartDef& kart = GarageController::Instance()->kartSelector->GetCurrentKart();
    const auto anyNew = [&](const auto& cosmetics) {
        return std::ranges::any_of(cosmetics,
                                   [&](const auto& each) { return marks.IsNewPaintJob(kart.kartID, each->skinID); });
    };
    kartsMark->SetActive(marks.AnyNewKarts());
    paintJobsMark->SetActive(anyNew(kart.kartSkins));
    trailsMark->SetActive(anyNew(KartDef::KartTrails()));
    decalsMark->SetActive(anyNew(KartDef::KartDecals()));
}

Ref<GarageCard> GarageMenuController::GetKartItem(std::string_view kartID) const {
    const auto card =
        std::ranges::find(buttons, kartID, [](const Ref<GarageCard>& each) { return each->object->name; });
    return card == buttons.end() ? nullptr : *card;
}

void GarageMenuController::OnTabChanged(bool isOn) {
    using enum KartSkinMenuController::Tab;
    if (!isOn)
        return;
    kartList->SetActive(kartsTab->IsOn());
    skinMenu->object->SetActive(!kartsTab->IsOn());
    kartPanel->object->SetActive(!decalsTab->IsOn());
    if (!kartsTab->IsOn())
        skinMenu->LoadContent(paintJobsTab->IsOn() ? PAINT_JOBS : trailsTab->IsOn() ? TRAILS : DECALS);
}
