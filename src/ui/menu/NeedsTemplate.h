#pragma once

#include "engine/scene/Component.h"

#include <string>
#include <vector>

/// Hides its object unless the content has one of some templates, so that no button leads nowhere.
/// In content: {"anyOf": ["MenuStates/SHOP", "Popups/Settings"]}.
class NeedsTemplate : public Component {
public:
    static void Describe(Description<NeedsTemplate>& d);

    void OnCreate() override;

private:
    std::vector<std::string> anyOf;
};
