#pragma once

#include "support/Display.h"
#include "support/Finger.h"
#include "support/PlayerTest.h"
#include "ui/menu/MenuStateController.h"
#include "ui/popups/PopupManager.h"

/// A player who walks into the garage and presses what is there.
template<class Base = PlayerTest>
class InGarage : public Base {
protected:
    static void Settle() { Base::Frames(40); }

    /// In the open popup, or else on the screen.
    static Ref<SceneObject> Piece(std::string_view name) {
        const Ref<PopupController>& popup = PopupManager::Instance()->CurrentOpenPopup();
        const MenuStateController& menu = *MenuStateController::Instance();
        if (popup)
            return popup->object->Find(name);
        const Ref<SceneObject> onScreen = menu.GetMenuState(menu.CurrentMenuState())->object->Find(name);
        return onScreen ? onScreen : menu.object->Find(name);
    }

    static void Tap(std::string_view name) {
        Finger().Tap(Piece(name));
        Settle();
    }

    static void TapEach(std::initializer_list<const char*> names) {
        for (const char* name : names)
            Tap(name);
    }

    static void Enter() {
        Base::OpenScene("mainmenu");
        Settle();
        PopupManager::Instance()->ClosePopup(true);
        Tap("Garage");
        ASSERT_EQ(MenuStateController::Instance()->CurrentMenuState(), "GARAGE");
    }

    static void Leave() {
        Display::Press(Key::Escape);
        Settle();
        ASSERT_TRUE(RunUntilReally([] { return !Backend::Instance()->IsSaving(); }));
    }

    /// Empty while there is none.
    static std::string OpenPopup() {
        const Ref<PopupController>& popup = PopupManager::Instance()->CurrentOpenPopup();
        return popup ? popup->object->name : "";
    }
};
