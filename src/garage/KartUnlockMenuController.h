#pragma once

#include <string>

/// Hands a kart that has just been unlocked to the screen that presents it.
class KartUnlockMenuController {
public:
    /// Its id. While there is one, every change of the menu leads on to "KART_UNLOCKED".
    static inline std::string unlockedKart;
};
