#include "ui/tooltips/ToolTipManager.h"

#include "engine/describe/Description.h"
#include "ui/menu/MenuStateController.h"
#include "ui/popups/PopupManager.h"
#include "ui/tooltips/ToolTipController.h"

void ToolTipManager::Describe(Description<ToolTipManager>& d) {
    d.Field("toolTipPrefab", &ToolTipManager::toolTipPrefab);
    d.Field("toolTipRoot", &ToolTipManager::toolTipRoot);
}

void ToolTipManager::OnAwake() {
    MenuStateController::OnMenuStateChanged.Add(this, [this](const std::string&) { CloseToolTips(); });
    PopupManager::OnPopupClosed.Add(this, [this](const PopupManager::Popups&) { CloseToolTips(); });
}

void ToolTipManager::OpenToolTip(const std::string& text, float duration) {
    CloseToolTips();
    const PopupManager& popups = *PopupManager::Instance();
    const Ref<SceneObject> parent = popups.IsPopupActive() ? popups.CurrentOpenPopup()->object : toolTipRoot;
    toolTips.push_back(CreateFrom(toolTipPrefab, parent));
    toolTips.back()->Set(text, duration);
}

void ToolTipManager::CloseToolTips() {
    for (const Ref<ToolTipController>& toolTip : std::exchange(toolTips, {}))
        if (toolTip)
            toolTip->Close();
}
