#pragma once

#include "core/SingletonBehaviour.h"

/// Guides a new player through the menus, and goes with the menu's scene. It has no tutorials yet, so none ever runs.
class MenuTutorialController : public SingletonBehaviour<MenuTutorialController> {
public:
    /// Most of the menu is locked until the first cup is finished.
    static bool FtueGatesActive();

    bool DontDestroy() const override { return false; }
    bool IsTutorial() const { return false; }
    bool IsTutorialStep() const { return false; }

    /// The career's first level has just been passed for the first time.
    static inline bool startCareerTutorial = false;
};
