#pragma once

#include "engine/scene/Component.h"

#include <string>

/// The dot on the garage's tab of parts: there is a new one, or one that would go into a free slot of the selected
/// kart.
class UpgradeIndicator : public Component {
public:
    static void Describe(Description<UpgradeIndicator>& d);
    static bool CheckForUpgrades();

    void OnEnable() override;
    void OnDisable() override;

private:
    void Refresh();
    void OnKartChanged(const std::string&) { Refresh(); }

    Ref<SceneObject> indicatorRoot;
};
