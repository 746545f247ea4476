#pragma once

#include "core/SingletonBehaviour.h"

#include <string>
#include <vector>

class ToolTipController;

/// Shows one short hint at a time: in the open popup, or else over the menu. It goes with its scene.
class ToolTipManager : public SingletonBehaviour<ToolTipManager> {
public:
    static constexpr float usualDuration = 3;

    static void Describe(Description<ToolTipManager>& d);

    bool DontDestroy() const override { return false; }
    void OnAwake() override;

    void OpenToolTip(const std::string& text, float duration = usualDuration);
    void CloseToolTips();

private:
    Ref<ToolTipController> toolTipPrefab;
    Ref<SceneObject> toolTipRoot;
    std::vector<Ref<ToolTipController>> toolTips;
};
