#pragma once

#include "engine/scene/Component.h"

/// Sits on the popup that says that the results never came. After a moment it closes it and, unless they have
/// come meanwhile, leaves for the menu.
class ResultsTimeoutPopupHelper : public Component {
public:
    void OnEnable() override;
};
