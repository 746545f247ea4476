/*
 * One cell of an emote grid: it shows an emote, dims or locks it, and plays it when pressed.
 * SetEmote and SetClanEmote store the emote that the other methods read, so one of them has to
 * come first. The selection screen also marks what is in a slot; the clan variant leaves that out.
 */
#include "presentation/emotes/EmoteGridItem.h"

#include "engine/describe/Description.h"
#include "engine/interface/Image.h"
#include "engine/render/Material.h"
#include "presentation/emotes/EmoteDisplay.h"
#include "presentation/emotes/VanityActionManager.h"

#include <algorithm>

void EmoteGridItem::Describe(Description<EmoteGridItem>& d) {
    d.Field("bubbleImage", &EmoteGridItem::bubbleImage, Mark::Required);
    d.Field("emoteDisplay", &EmoteGridItem::emoteDisplay, Mark::Required);
    d.Field("lockMaterial", &EmoteGridItem::lockMaterial);
    d.Field("lockedRoot", &EmoteGridItem::lockedRoot, Mark::Required);
    d.Method("OnButton", &EmoteGridItem::OnButton);
}

void EmoteGridItem::SetEmote(const Ref<VanityAction>& shown) {
    emote = shown;
    emoteDisplay->AnimateEmote(*emote, 0, false, EmoteDisplay::Playing::Frozen);
    RefreshStatus();
}

void EmoteGridItem::RefreshStatus() {
    ShowLock();
    const bool isInSlot = std::ranges::count(VanityActionManager::Instance()->SelectedEmotes(), emote) > 0;
    // Full strength marks an emote that is in at least one slot, 0.3 one that is in none.
    bubbleImage->SetAlpha(isInSlot ? 1 : 0.3f);
}

void EmoteGridItem::SetClanEmote(const Ref<VanityAction>& shown, bool ignoreLocked, bool freeze) {
    emote = shown;
    emoteDisplay->AnimateEmote(*emote, 0, false, freeze ? EmoteDisplay::Playing::Frozen : EmoteDisplay::Playing::Once);
    RefreshClanEmoteStatus(ignoreLocked);
}

void EmoteGridItem::RefreshClanEmoteStatus(bool ignoreLocked) {
    // When locks are ignored, the lock and the materials stay as they were; they aren't reset to
    // unlocked.
    if (!ignoreLocked)
        ShowLock();
}

void EmoteGridItem::OnButton() {
    // Plays once from the start, even where SetEmote had frozen the picture at its end.
    emoteDisplay->AnimateEmote(*emote);
    OnButtonPressed.Raise();
}

void EmoteGridItem::ShowLock() {
    const bool isLocked = !emote->IsUnlocked();
    lockedRoot->SetActive(isLocked);
    // The display remembers the material, so the emote that OnButton creates anew looks locked or
    // plain like this one.
    emoteDisplay->SetMaterial(isLocked ? lockMaterial : nullptr);
    bubbleImage->SetMaterial(isLocked ? lockMaterial : nullptr);
}
