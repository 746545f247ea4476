#include "ui/menu/MenuStateController.h"

#include "engine/assets/Assets.h"
#include "engine/describe/Description.h"
#include "engine/device/Device.h"
#include "engine/documents/Texts.h"
#include "ui/popups/PopupManager.h"

void MenuStateController::Describe(Description<MenuStateController>& d) {
    d.Field("defaultMenuState", &MenuStateController::defaultMenuState);
    d.Field("menuStateRoot", &MenuStateController::menuStateRoot);
    d.Method("OpenMenu", &MenuStateController::OpenMenu);
    d.Method("BackInHierarchy", &MenuStateController::BackInHierarchy);
}

void MenuStateController::OnStart() {
    OpenMenu(nextStart.empty() ? defaultMenuState : std::exchange(nextStart, {}));
}

void MenuStateController::OpenMenu(const std::string& id) {
    if (!menuStates.contains(id)) {
        const Ref<SceneObject> original = Assets::Load<SceneObject>("MenuStates/" + id);
        if (!original) {
            Log::Error("Menustate not found! " + id);
            return;
        }
        menuStates[id] = SceneObject::Create(original, menuStateRoot);
    }
    currentMenuState = id;
    for (const auto& [each, screen] : menuStates)
        screen->SetActive(each == id);
    OnMenuStateChanged.Raise(id);
}

void MenuStateController::BackInHierarchy() {
    OnBackButton.Raise(currentMenuState);
    if (!IsMenuStateOpen(defaultMenuState)) {
        OpenMenu(defaultMenuState);
        return;
    }
    PopupManager::Instance()->TextPopup(Texts::Of("POPUP_CONTENT_EXIT"), Texts::Of("POPUP_TITLE_EXIT"), [](bool ok) {
        if (ok)
            Device::Quit();
    });
}
