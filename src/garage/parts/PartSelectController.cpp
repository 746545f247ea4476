/*
 * Lets the player give up one equipped part for a new one. Init keeps the equipped list and the
 * new part, and binds each filled button to its index in that list. OnButton overwrites that
 * entry, saves the whole list for the selected kart and raises OnSelectedPart with the new part's
 * name.
 */
#include "garage/parts/PartSelectController.h"

#include "backend/player/User.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/text/Text.h"
#include "engine/scene/SceneObject.h"
#include "garage/parts/UpgradeButtonController.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "kart/data/PartDef.h"
#include "ui/popups/PopupManager.h"
#include "ui/tutorial/MenuTutorialController.h"

#include <utility>

void PartSelectController::Describe(Description<PartSelectController>& d) {
    d.Field("UpgradeButtons", &PartSelectController::UpgradeButtons);
    d.Field("question", &PartSelectController::question, Mark::Required);
    d.Field("closeButton", &PartSelectController::closeButton, Mark::Required);
    d.Field("tutorial", &PartSelectController::tutorial, Mark::Required);
}

void PartSelectController::OnEnable() {
    // Reads the flag and clears it in one step, so the tutorial shows for one opening only. The
    // close button is hidden meanwhile, which leaves choosing a part as the way on.
    const bool teaches = std::exchange(MenuTutorialController::equipPopupTutorial, false);
    tutorial->SetActive(teaches);
    closeButton->SetActive(!teaches);
}

void PartSelectController::Init(std::vector<BackendPart> selectedParts, const BackendPart& currentPart) {
    SelectedParts = std::move(selectedParts);
    CurrentPart = currentPart;
    question->SetText(Texts::Format(Texts::Of("POPUP_CONTENT_SWAP_PART"), currentPart.partDef()->GetFriendlyName()));
    // Every button is set on each call: with 2 parts and 3 buttons, the third shows a free slot.
    for (int slot = 0; slot < std::ssize(UpgradeButtons); ++slot) {
        if (slot < std::ssize(SelectedParts))
            UpgradeButtons[slot]->Init(SelectedParts[slot].Name, [this, slot] { OnButton(slot); });
        else
            UpgradeButtons[slot]->ShowFreeSlot();
    }
}

void PartSelectController::OnButton(int slot) {
    // Replaces in place, so the other parts keep their positions.
    SelectedParts.at(slot) = CurrentPart;
    PopupManager::Instance()->ClosePopup();
    User::Me()->SelectPartsForKart(KartManager::Instance()->GetSelectedKart()->kartID, SelectedParts);
    OnSelectedPart.Raise(CurrentPart.Name);
}
