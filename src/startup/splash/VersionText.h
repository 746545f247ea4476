#pragma once

#include "engine/scene/Component.h"

#include <string>

/// Writes the game's version into the text on its object.
class VersionText : public Component {
public:
    /// "v1.2.3 build 10203".
    static std::string GetVersionText();

    void OnCreate() override;
};
