#pragma once

#include "engine/scene/Component.h"

#include <string>

/// A stage with models that stands behind some screens: the garage, the chest, the line-up before a race. With every
/// change of the screen it is told to open or to close, also if it is so already.
class MenuDisplay : public Component {
public:
    virtual void Open(const std::string& menuState) = 0;
    virtual void Close() = 0;
};
