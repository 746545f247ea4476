#pragma once

#include "engine/base/Event.h"

#include <string>

/// Hands a kart that has just been unlocked to the screen that presents it.
class KartUnlockMenuController {
public:
    /// Its id. While there is one, every change of the menu leads on to "KART_UNLOCKED".
    static inline std::string unlockedKart;
    /// The moment of the reveal, with the kart's id.
    static inline Event<std::string> OnKartUnlocked;
};
