#pragma once

#include <string>

/// The screen on which something was asked for. A late answer must lead nobody away who has left it.
class MenuPlace {
public:
    MenuPlace();

    bool IsLeft() const;

private:
    /// Empty in a race.
    std::string screen;
};
