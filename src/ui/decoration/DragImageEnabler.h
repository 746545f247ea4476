#pragma once

#include "engine/scene/Component.h"

#include <string>
#include <vector>

/// Lets the `DragHelperImage` beside it take the pointer on some screens only.
class DragImageEnabler : public Component {
public:
    static void Describe(Description<DragImageEnabler>& d);

    void OnCreate() override;

    std::vector<std::string> enabledStates;

private:
    void OnMenuStateChanged(const std::string& id);
};
