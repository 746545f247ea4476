#pragma once

#include "engine/scene/Component.h"

#include <string>
#include <vector>

class EmoteGridItem;
class EmoteSlot;

/// The screen on which the player chooses the emotes for races: the slots above a grid of all emotes. The choice is
/// saved when it closes.
class EmoteSelectorController : public Component {
public:
    static void Describe(Description<EmoteSelectorController>& d);

    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;

    /// Puts it into the first empty slot, if there is one.
    void SelectEmote(const std::string& emoteId);
    void ClearSlot(int slot);
    /// -1 if all are full.
    int FirstEmptySlot() const;
    void RefreshEmoteGrid();

    std::vector<Ref<EmoteSlot>> emoteSlots;
    Ref<SceneObject> emoteGrid;
    Ref<EmoteGridItem> selectorPrefab;
};
