/*
 * Uses the menu as a player would, by opening screens and tapping objects, and waits after each
 * step until the menu has stopped changing. Lookups find only active objects, and go through the
 * top layer first, then the popups, then the menu itself.
 */
#include "support/MenuTest.h"

#include "engine/base/Strings.h"
#include "engine/interface/text/Text.h"
#include "support/Finger.h"
#include "ui/menu/MenuStateController.h"
#include "ui/popups/PopupManager.h"
#include "ui/popups/TopLayer.h"

namespace {

Ref<SceneObject> FindActive(SceneObject& object, std::span<const std::string_view> path) {
    if (!object.ActiveInHierarchy())
        return {};
    // Names are used up on the way down, and objects between them are passed over:
    // "ChestOpen/Claim" finds a Claim at any depth below ChestOpen. The first match in depth-first
    // order wins.
    if (object.name == path.front())
        path = path.subspan(1);
    if (path.empty())
        return &object;
    for (SceneObject* child : object.ChildView())
        if (Ref<SceneObject> found = FindActive(*child, path))
            return found;
    return {};
}

} // namespace

void MenuTest::EnterMenu(const PlayerChange& shape) {
    LogIn(shape);
    // Set before the scene opens, so that a state left by an earlier test doesn't decide the first
    // screen.
    MenuStateController::startMenuState = MenuStateController::defaultMenuState;
    ASSERT_TRUE(OpenScene("mainmenu"));
    Settle();
    PopupManager::Instance()->ClosePopup(true);
}

std::string MenuTest::Settle() {
    const Ref<MenuStateController>& menu = MenuStateController::Instance();
    // A change just asked for may not have begun yet, and the menu would still seem to be at rest.
    Frames(2);
    EXPECT_TRUE(RunUntil([&] { return menu && !menu->IsChanging(); }));
    return menu->CurrentMenuState();
}

std::string MenuTest::Open(const std::string& id) {
    MenuStateController::OpenMenu(id);
    return Settle();
}

std::string MenuTest::Tap(const Ref<SceneObject>& object) {
    Finger().Tap(object);
    return Settle();
}

Ref<SceneObject> MenuTest::Shown(std::string_view path) {
    for (const Ref<SceneObject>& layer : {TopLayer::Instance()->object, PopupManager::Instance()->object})
        if (const Ref<SceneObject> found = FindActive(*layer, Split(path, '/')))
            return found;
    return FindActive(*MenuStateController::Instance()->object, Split(path, '/'));
}

std::string MenuTest::TextOf(std::string_view path) {
    return Shown(path)->InChildren<Text>()->GetText();
}

std::string MenuTest::OpenPopupName() {
    const PopupManager& popups = *PopupManager::Instance();
    return popups.IsPopupActive() ? popups.CurrentOpenPopup()->object->name : "";
}
