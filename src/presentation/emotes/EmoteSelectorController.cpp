/*
 * Connects the slots and the grid of the selection screen with the selection that
 * VanityActionManager holds. A press on a cell goes to SelectEmote, which fills the first empty
 * slot, and a press on a slot's clear button goes to ClearSlot. Both change the manager's list
 * first and then refresh the grid, which reads from it.
 */
#include "presentation/emotes/EmoteSelectorController.h"

#include "engine/describe/Description.h"
#include "presentation/emotes/EmoteGridItem.h"
#include "presentation/emotes/EmoteSlot.h"
#include "presentation/emotes/VanityActionManager.h"

void EmoteSelectorController::Describe(Description<EmoteSelectorController>& d) {
    d.Field("emoteSlots", &EmoteSelectorController::emoteSlots);
    d.Field("emoteGrid", &EmoteSelectorController::emoteGrid, Mark::Required);
    d.Field("selectorPrefab", &EmoteSelectorController::selectorPrefab);
}

void EmoteSelectorController::OnStart() {
    // The slot number is captured by value, since the loop variable is gone when a press comes.
    for (int slot = 0; slot < std::ssize(emoteSlots); ++slot)
        emoteSlots[slot]->OnClearPressed.Add(object, [this, slot] { ClearSlot(slot); });

    for (const Ref<SceneObject>& old : emoteGrid->Children())
        old->Destroy();
    for (const Ref<VanityAction>& action : VanityActionManager::Instance()->vanityActions) {
        EmoteGridItem& cell = *CreateFrom(selectorPrefab, emoteGrid);
        cell.object->name = action->Id;
        cell.SetEmote(action);
        cell.OnButtonPressed.Add(object, [this, id = action->Id] { SelectEmote(id); });
    }
}

void EmoteSelectorController::OnEnable() {
    VanityActionManager& manager = *VanityActionManager::Instance();
    for (int slot = 0; slot < std::ssize(emoteSlots); ++slot) {
        // Makes the selection as long as the row of slots, so that the index below is in range.
        // With four slots and two entries, slots 2 and 3 are added here.
        if (slot >= std::ssize(manager.SelectedEmotes()))
            manager.SetEmoteForSlot(slot, "");
        if (const Ref<VanityAction>& emote = manager.SelectedEmotes()[slot])
            emoteSlots[slot]->ShowEmoteInSlot(emote);
        else
            emoteSlots[slot]->ShowEmpty();
    }
    RefreshEmoteGrid();
}

void EmoteSelectorController::OnDisable() {
    // The manager may already be gone when this is disabled, and then nothing is saved.
    if (VanityActionManager::Instance())
        VanityActionManager::Instance()->SaveSelectedEmotes();
}

void EmoteSelectorController::SelectEmote(const std::string& emoteId) {
    VanityActionManager& manager = *VanityActionManager::Instance();
    if (const int slot = FirstEmptySlot(); slot >= 0 && manager.GetEmoteDef(emoteId)) {
        manager.SetEmoteForSlot(slot, emoteId);
        emoteSlots[slot]->ShowEmoteInSlot(manager.SelectedEmotes()[slot]);
    }
    RefreshEmoteGrid();
}

void EmoteSelectorController::ClearSlot(int slot) {
    // Changes just the selection; the EmoteSlot that raised the event shows itself empty
    // afterwards.
    VanityActionManager::Instance()->SetEmoteForSlot(slot, "");
    RefreshEmoteGrid();
}

int EmoteSelectorController::FirstEmptySlot() const {
    const std::vector<Ref<VanityAction>>& selected = VanityActionManager::Instance()->SelectedEmotes();
    // The shorter length counts, so the result is valid for both lists: of six entries with four
    // slots, the first four are looked at.
    for (int slot = 0; slot < std::min(std::ssize(selected), std::ssize(emoteSlots)); ++slot)
        if (!selected[slot])
            return slot;
    return -1;
}

void EmoteSelectorController::RefreshEmoteGrid() {
    for (const Ref<EmoteGridItem>& cell : emoteGrid->AllInChildren<EmoteGridItem>())
        cell->RefreshStatus();
}
