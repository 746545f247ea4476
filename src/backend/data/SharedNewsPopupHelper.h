#pragma once

#include "engine/scene/Component.h"

/// Decides whether the game data's news item is due, and fills the popup on its own object with it.
class SharedNewsPopupHelper : public Component {
public:
    static bool ShouldShowNews();
    /// The item counts as read once the popup is closed with its OK button.
    void ShowNews();

private:
    static inline bool shownThisSession = false;
};
