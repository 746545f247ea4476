#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"

#include <map>
#include <string>

/// Shows the screens of the main menu one at a time. A screen is made from the template "MenuStates/ID" on first use
/// and kept.
class MenuStateController : public Component {
public:
    static void Describe(Description<MenuStateController>& d);
    /// Empty outside the main menu.
    static const Ref<MenuStateController>& Instance() { return instance; }

    void OnCreate() override { instance = this; }
    void OnStart() override;

    void OpenMenu(const std::string& id);
    bool IsMenuStateOpen(const std::string& id) const { return id == currentMenuState; }
    /// Back to the first screen; from there it asks whether to quit.
    void BackInHierarchy();

    /// Tells the id of the screen that has opened.
    static inline Event<std::string> OnMenuStateChanged;
    /// Tells the id of the screen from which the player is about to go back.
    static inline Event<std::string> OnBackButton;
    /// The player goes on from the garage to what it was opened for.
    static inline Event<> OnGarageForward;
    /// The player leaves the menu for a race.
    static inline Event<> OnMenuStartRace;
    /// The screen that the menu opens next time, in place of the first one.
    static inline std::string nextStart;

    std::string defaultMenuState;
    Ref<SceneObject> menuStateRoot;

private:
    static inline Ref<MenuStateController> instance;

    std::map<std::string, Ref<SceneObject>> menuStates;
    std::string currentMenuState;
};
