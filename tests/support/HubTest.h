#pragma once

#include "economy/slots/ChestSlotManager.h"
#include "engine/interface/text/Text.h"
#include "engine/scene/Scenes.h"
#include "matchmaking/hub/MultiplayerMenuController.h"
#include "social/profile/ProfileItem.h"
#include "support/Finger.h"
#include "support/Goods.h"
#include "support/PlayerTest.h"
#include "ui/menu/MenuStateController.h"
#include "ui/popups/PopupManager.h"

/// A logged-in player on the home screen.
class HubTest : public PlayerTest {
protected:
    /// Also for a second start of the game.
    static void GoHome() {
        ProfileItem::oldSkillRating.reset();
        ChestSlotManager::previousChestCount.reset();
        MenuStateController::startMenuState = MenuStateController::defaultMenuState;
        ASSERT_TRUE(OpenScene("mainmenu"));
        ASSERT_TRUE(AwaitScreen("MULTIPLAYER"));
    }

    [[nodiscard]] static bool AwaitScreen(std::string_view id) {
        const Ref<MenuStateController>& menu = MenuStateController::Instance();
        return RunUntil([&] { return menu && menu->CurrentMenuState() == id && !menu->IsChanging(); }, 30);
    }

    static void Visit(const std::string& id) {
        MenuStateController::OpenMenu(id);
        ASSERT_TRUE(AwaitScreen(id));
    }

    /// Leaves the home screen and comes back, with `meanwhile` done to the player on the server.
    void ComeBack(const PlayerChange& meanwhile = [](Account&) {}) {
        Visit("SINGLE_RACE");
        ChangePlayer(meanwhile);
        Refresh();
        Visit("MULTIPLAYER");
    }

    static Ref<SceneObject> OnHub(std::string_view name) {
        return MultiplayerMenuController::Instance()->object->Find(name);
    }
    static bool Shows(std::string_view name) { return OnHub(name)->ActiveInHierarchy(); }
    static std::string TextOf(const Ref<SceneObject>& object) { return object->InChildren<Text>()->GetText(); }
    static bool IsPopupOpen(std::string_view name) { return PopupManager::Instance()->IsPopupActiveWithName(name); }

    /// Lets the popup come to rest first.
    static void PressInPopup(std::string_view name) {
        Frames(15);
        Finger().Tap(PopupManager::Instance()->CurrentOpenPopup()->object->Find(name));
    }
};
