#pragma once

#include "engine/scene/Component.h"

/// Leads from the start-up scene into the game: a new player straight to the grid, any other to the menu. So far
/// nothing has to be checked, accepted or downloaded first.
class StartupLoadingController : public Component {
public:
    void OnStart() override;
};
