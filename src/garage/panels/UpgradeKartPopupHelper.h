#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"

class Image;
class StatGains;
class StatsViewController;
class Text;

/// Shows what the selected kart's next level brings and costs, and buys it.
class UpgradeKartPopupHelper : public Component {
public:
    static inline Event<> OnKartUpgraded;

    static void Describe(Description<UpgradeKartPopupHelper>& d);

    void OnEnable() override;
    void OnDisable() override;

private:
    void Refresh();
    void OnPress();

    Ref<Image> kartIcon;
    Ref<Text> levelText, coinCostText, powerPointsCostText;
    Ref<StatsViewController> stats;
    Ref<StatGains> gains;

    int coinCost = 0, pointCost = 0;
};
