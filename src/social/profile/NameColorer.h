#pragma once

#include "engine/scene/Component.h"

class User;

/// Gives the name in the text beside it the season pass's colours, for players who have one.
class NameColorer : public Component {
public:
    void RefreshColor(const User& user);
};
