#pragma once

#include "support/PlayerTest.h"

/// A logged-in player in the main menu.
class MenuTest : public PlayerTest {
protected:
    using PlayerTest::PlayerTest;

    void EnterMenu(const PlayerChange& shape = {});
    /// These give the screen that the menu comes to rest on.
    static std::string Settle();
    static std::string Open(const std::string& id);
    static std::string Tap(const Ref<SceneObject>& object);
    /// The first active object of this name; along a path, if there are slashes in it.
    static Ref<SceneObject> Shown(std::string_view path);
    /// Of the first label at or below it.
    static std::string TextOf(std::string_view path);
    /// Empty if none is open.
    static std::string OpenPopupName();
};
