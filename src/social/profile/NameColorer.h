#pragma once

#include "engine/scene/Component.h"

class User;

/// Gives the name in the text beside it the season pass's colours, for players who have one.
class NameColorer : public Component {
public:
    static void Describe(Description<NameColorer>& d);

    void OnEnable() override;
    void RefreshColor(const User& user);

    /// The name is the player's own, and is coloured whenever it appears.
    bool isLocalUser = false;
};
