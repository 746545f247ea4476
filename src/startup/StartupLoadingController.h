#pragma once

#include "engine/scene/Component.h"

/// Leads from the start-up scene into the game. So far nothing has to be checked, accepted or downloaded first.
class StartupLoadingController : public Component {
public:
    void OnStart() override;
};
