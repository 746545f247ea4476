#pragma once

#include "backend/player/BackendPart.h"
#include "engine/base/Event.h"
#include "engine/scene/Component.h"

#include <string>
#include <vector>

class Text;
class UpgradeButtonController;

/// The popup that asks which of the selected kart's parts is to make room for another.
class PartSelectController : public Component {
public:
    /// The part of this name has taken a slot.
    static inline Event<std::string> OnSelectedPart;

    static void Describe(Description<PartSelectController>& d);

    void OnEnable() override;

    void Init(std::vector<BackendPart> selectedParts, const BackendPart& currentPart);

private:
    void OnButton(int slot);

    /// One for each slot.
    std::vector<Ref<UpgradeButtonController>> UpgradeButtons;
    Ref<Text> question;
    Ref<SceneObject> closeButton, tutorial;

    BackendPart CurrentPart;
    std::vector<BackendPart> SelectedParts;
};
