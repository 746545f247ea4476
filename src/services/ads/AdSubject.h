#pragma once

#include <string>

/// What one of the game's own advertisements is for.
struct AdSubject {
    /// In "Ui/Ads".
    std::string picture;
    std::string title, words;

    /// The next one in turn, first of all among those that the player hasn't tried yet if it may be chosen for them.
    static AdSubject Next(bool isPersonalized);
};
