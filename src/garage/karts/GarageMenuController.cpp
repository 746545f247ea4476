/*
 * Runs the garage screen: it lists the karts as cards, puts the clicked one on the stage, and
 * switches between the list, the parts and the looks. A card carries its kart's id as its object's
 * name, and selection, marks and lookups find it by that. The kart on the stage, held by
 * `KartSelector`, is the shared state: a click changes it there first, and `UpdateSelected` then
 * brings panel, lock, cards and marks into line. While enabled, the screen also follows backend
 * updates and new-item marks, and on opening it may offer a last blueprint.
 */
#include "garage/karts/GarageMenuController.h"

#include "backend/client/Backend.h"
#include "backend/player/User.h"
#include "core/Extensions.h"
#include "core/Menus.h"
#include "engine/describe/Description.h"
#include "engine/documents/Settings.h"
#include "engine/documents/Texts.h"
#include "engine/interface/controls/ScrollView.h"
#include "engine/scene/SceneObject.h"
#include "garage/GarageCard.h"
#include "garage/karts/KartItemHelper.h"
#include "garage/karts/KartSelector.h"
#include "garage/karts/KartSkinMenuController.h"
#include "garage/panels/BlueprintOffer.h"
#include "garage/panels/KartPanelController.h"
#include "garage/panels/KartUnlockProgress.h"
#include "garage/parts/UpgradeMenuController.h"
#include "garage/scene/GarageController.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "presentation/cosmetics/KartCustomizationDef.h"
#include "ui/marks/NewItemNotificationController.h"
#include "ui/menu/MenuLink.h"
#include "ui/menu/MenuStateController.h"
#include "ui/popups/PopupManager.h"
#include "ui/tooltips/ToolTipManager.h"
#include "ui/tutorial/MenuTutorialController.h"

#include <algorithm>
#include <utility>

namespace {

/// As they lie on the trophy road, and then those that are collected.
std::vector<Ref<KartDef>> KartsInOrderOfWinning() {
    // A copy, because the manager's own order must stay as it is: kart indices refer to it.
    std::vector<Ref<KartDef>> karts = KartManager::Instance()->karts;
    // False sorts before true, so karts on the road come first, and within each group the smaller
    // need leads: (false, 100), (false, 400), (true, 3). Equal pairs keep the manager's order.
    std::ranges::stable_sort(karts, {}, [](const Ref<KartDef>& kart) {
        const KartUnlockProgress progress = KartUnlockProgress::Of(kart->kartID);
        return std::pair(!progress.isOnRoad, progress.needed);
    });
    return karts;
}

} // namespace

void GarageMenuController::Describe(Description<GarageMenuController>& d) {
    d.Field("kartItemTemplate", &GarageMenuController::kartItemTemplate, Mark::Required);
    d.Field("kartList", &GarageMenuController::kartList, Mark::Required);
    d.Field("kartSelectRoot", &GarageMenuController::kartSelectRoot, Mark::Required);
    d.Field("kartPanel", &GarageMenuController::kartPanel, Mark::Required);
    d.Field("skinMenu", &GarageMenuController::skinMenu, Mark::Required);
    d.Field("partsMenu", &GarageMenuController::partsMenu, Mark::Required);
    d.Field("tabs", &GarageMenuController::tabs, Mark::Required);
    d.Field("Views", &GarageMenuController::Views);
    d.Field("onward", &GarageMenuController::onward, Mark::Required);
    d.Field("lockIcon", &GarageMenuController::lockIcon, Mark::Required);
    d.Field("kartsMark", &GarageMenuController::kartsMark, Mark::Required);
    d.Field("paintJobsMark", &GarageMenuController::paintJobsMark, Mark::Required);
    d.Field("trailsMark", &GarageMenuController::trailsMark, Mark::Required);
    d.Field("decalsMark", &GarageMenuController::decalsMark, Mark::Required);
    d.Method("OnSelectButton", &GarageMenuController::OnSelectButton);
}

void GarageMenuController::OnCreate() {
    tabs->OnTabSelected.Add(this, &GarageMenuController::OnTabSelected);
}

void GarageMenuController::OnStart() {
    if (Backend::HasLoggedIn() && !User::Me()->HasUserDataChanged)
        Backend::Instance()->RefreshUser();
}

void GarageMenuController::OnEnable() {
    NewItemNotificationController::OnMarksChanged.Add(this, &GarageMenuController::RefreshMarks);
    Backend::OnBackendUpdate.Add(this, &GarageMenuController::OnBackendUpdate);
    KartManager& karts = *KartManager::Instance();
    // The wish is emptied as it is used, so that a later opening doesn't select the kart again.
    // While the kart is still locked, the wish stays for the next opening. This comes before
    // `ShowSelectedKart`, which puts the selected kart on the stage.
    if (!kartToBeSelected.empty() && karts.GetKartDef(kartToBeSelected)->IsUnLocked())
        karts.SelectKart(std::exchange(kartToBeSelected, {}));
    // Must precede `InitKarts`, which ends by asking the stage for its current kart.
    GarageController::Instance()->kartSelector->ShowSelectedKart();
    InitKarts();
    kartList->Get<ScrollView>()->SetPosition({0, 1});
    Start(OfferLastBlueprint());
}

void GarageMenuController::OnDisable() {
    NewItemNotificationController::OnMarksChanged.Remove(this, &GarageMenuController::RefreshMarks);
    Backend::OnBackendUpdate.Remove(this, &GarageMenuController::OnBackendUpdate);
    // Closes the looks along with the screen. The menu's own `OnDisable` ends the decal editing
    // and reports changed looks.
    skinMenu->object->SetActive(false);
    // The garage may already be gone when the scene ends.
    if (const Ref<GarageController>& garage = GarageController::Instance())
        garage->ShowTrail(false);
}

// Destroys the cards and empties `buttons` together, so that no later loop meets a card that is
// gone. The stage must already hold a kart.
void GarageMenuController::InitKarts() {
    Extensions::DestroyChildren(*kartSelectRoot);
    buttons.clear();
    for (const Ref<KartDef>& kart : KartsInOrderOfWinning()) {
        const Ref<GarageCard> card = buttons.emplace_back(CreateFrom(kartItemTemplate, kartSelectRoot));
        // The handler holds its own reference to the kart, which therefore outlives the loop and
        // the sorted copy of the list.
        card->Get<KartItemHelper>()->SetData(*kart, [this, kart] { OnKartClicked(*kart); });
    }
    UpdateSelected(GarageController::Instance()->kartSelector->GetCurrentKart());
}

void GarageMenuController::OnKartClicked(const KartDef& kart) {
    KartSelector& selector = *GarageController::Instance()->kartSelector;
    // `SetCurrentKart` builds the model anew, so a second click on the same card leaves the
    // standing one alone.
    if (selector.GetCurrentKart().kartID != kart.kartID)
        selector.SetCurrentKart(kart.kartID);
    // A locked kart can be looked at, but the one to race with stays as it was.
    if (kart.IsUnLocked())
        selector.SelectCurrent();
    // Before `UpdateSelected`, whose `RefreshMarks` should already count this kart as seen.
    NewItemNotificationController::Instance()->KartSeen(kart.kartID);
    UpdateSelected(kart);
}

void GarageMenuController::UpdateSelected(const KartDef& kart) {
    kartPanel->SetKart(kart.kartID);
    lockIcon->SetActive(!kart.IsUnLocked());
    // Goes through all cards, so that the one selected before loses its highlight.
    for (const Ref<GarageCard>& card : buttons)
        card->Get<KartItemHelper>()->SetSelected(card->object->name == kart.kartID);
    RefreshMarks();
    // Raised last, when panel, cards and marks already agree with the new kart.
    OnSelectedKartChanged.Raise(kart.kartID);
}

void GarageMenuController::OnSelectButton() {
    constexpr float tooltipTime = 1.5f;
    // Asks for the kart on the stage and not for the selected one, since the two differ while a
    // locked kart is shown.
    if (GarageController::Instance()->kartSelector->GetCurrentKart().IsUnLocked())
        onward->ActivateLink();
    else
        ToolTipManager::Instance()->OpenToolTip(Texts::Of("TOOLTIP_KART_LOCKED"), tooltipTime);
}

void GarageMenuController::RefreshMarks() {
    const NewItemNotificationController& marks = *NewItemNotificationController::Instance();
    // A card's mark covers its own kart, whichever is shown, while the tab marks below, apart from
    // that of the karts, speak of the kart on the stage.
    for (const Ref<GarageCard>& card : buttons)
        card->SetNewState(marks.IsNewKart(card->object->name) || marks.AnyNewPaintJobsForKart(card->object->name));

    const KartDef& kart = GarageController::Instance()->kartSelector->GetCurrentKart();
    // One test serves paints, trails and decals alike, as they all have a `skinID`. Trails and
    // decals are lists that the karts share, but whether one is new is asked for this kart.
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

void GarageMenuController::OnTabSelected(GarageTabGroup::Tab tab) {
    using enum GarageTabGroup::Tab;
    using enum KartSkinMenuController::Tab;
    // Whatever is neither the list nor the parts is a tab of looks, and these share one menu.
    const bool showsLooks = tab != Karts && tab != Parts;
    kartList->SetActive(tab == Karts);
    // The cards aren't rebuilt when a paint is equipped, so their pictures are read from the
    // stored choice when the list comes back.
    if (tab == Karts)
        for (const Ref<GarageCard>& card : buttons)
            card->Get<KartItemHelper>()->ShowPaint();
    partsMenu->SetActive(tab == Parts, true);
    // Switched on before `LoadContent`, so that the menu notes the choices the player starts with
    // before there is anything to pick. Going from one looks tab to another leaves it on, and the
    // noted choices stay.
    skinMenu->object->SetActive(showsLooks);
    GarageController::Instance()->ShowTrail(tab == Trails);
    for (const Ref<SceneObject>& view : Views)
        view->SetActive(tab != Decals && tab != Trails);
    if (showsLooks)
        skinMenu->LoadContent(tab == Paint ? PAINT_JOBS : tab == Trails ? TRAILS : DECALS);
}

void GarageMenuController::OnBackendUpdate() {
    const KartManager& karts = *KartManager::Instance();
    // Progress can change without a kart being won, and for that the standing cards are enough.
    for (const Ref<GarageCard>& card : buttons)
        card->Get<KartItemHelper>()->ShowGoal();
    // Order and locks are settled when the list is built, so it is built again once a card still
    // shows a lock that its kart has lost.
    if (std::ranges::any_of(buttons, [&](const Ref<GarageCard>& card) {
            return card->IsLocked() && karts.GetKartDef(card->object->name)->IsUnLocked();
        }))
        InitKarts();
}

// Once for each kart.
Routine GarageMenuController::OfferLastBlueprint() {
    // The checks come after the wait, because the player may have gone on to another menu in the
    // meantime.
    co_await Until([] { return !MenuStateController::Instance()->IsChanging(); });
    if (MenuStateController::Instance()->CurrentMenuState() != Menus::garage ||
        PopupManager::Instance()->IsPopupActive() || MenuTutorialController::Instance()->IsTutorial())
        co_return;
    for (const Ref<KartDef>& kart : KartManager::Instance()->karts) {
        // A kart with the id `abc` has the key `showUnlockPopup_abc`, where 0 stands for not yet
        // offered.
        const std::string key = "showUnlockPopup_" + kart->kartID;
        if (!KartUnlockProgress::Of(kart->kartID).IsLastBlueprintForSale() || Settings::Int(key) != 0)
            continue;
        // Stored before the popup opens, so that closing the game while it is up doesn't bring the
        // offer back.
        Settings::Set(key, 1);
        Settings::Save();
        ShowUnlockKartPopup(kart->kartID);
        // One offer for each opening: the keys of further karts stay at 0, and their turn comes
        // another time.
        break;
    }
}

void GarageMenuController::ShowUnlockKartPopup(const std::string& kartID) {
    // `OnEnable` picks this up, and selects the kart if it is unlocked by then.
    kartToBeSelected = kartID;
    BlueprintOffer::Show(kartID);
}
