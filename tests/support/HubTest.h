#pragma once

#include "economy/slots/ChestSlotManager.h"
#include "matchmaking/hub/MultiplayerMenuController.h"
#include "social/profile/ProfileItem.h"
#include "support/Goods.h"
#include "support/MenuTest.h"
#include "ui/menu/MenuStateController.h"

/// A player on a home screen that remembers nothing of earlier tests.
class HubTest : public MenuTest {
protected:
    HubTest() {
        ProfileItem::oldSkillRating.reset();
        ChestSlotManager::previousChestCount.reset();
    }

    [[nodiscard]] static bool AwaitScreen(std::string_view id) {
        const Ref<MenuStateController>& menu = MenuStateController::Instance();
        return RunUntil([&] { return menu && menu->CurrentMenuState() == id && !menu->IsChanging(); }, 30);
    }

    /// Taps through the cards of a chest, and takes them back to where it was claimed.
    static void Collect(std::string_view from = "MULTIPLAYER") {
        ASSERT_TRUE(AwaitScreen("CHEST_OPEN"));
        ASSERT_TRUE(RunUntil([&] {
            if (const Ref<SceneObject> next = Shown("NextCard"))
                Tap(next);
            return Shown("ChestOpen/Claim") && Tap(Shown("ChestOpen/Claim")) == from;
        }));
    }

    /// Lets the popup come to rest first.
    static void PressInPopup(std::string_view name) {
        Frames(15);
        Tap(Shown(name));
    }
};
