#pragma once

#include "engine/scene/Component.h"

/// On a group of item boxes that is there only in the races of a party that asks for more boxes.
class ExtraItemBoxesHelper : public Component {
public:
    void OnStart() override;
};
