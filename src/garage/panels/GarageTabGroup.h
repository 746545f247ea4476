#pragma once

#include "engine/base/Event.h"
#include "ui/menu/TabGroup.h"

#include <string>

/// The garage's tabs. While a locked kart is shown, only the list of karts can be chosen.
class GarageTabGroup : public TabGroup {
public:
    /// In the order of the buttons.
    enum class Tab { Karts, Parts, Paint, Trails, Decals };

    Event<Tab> OnTabSelected;

    void OnEnable() override;
    void OnDisable() override;
    void SelectTab(int index) override;
    void ShowParts();

private:
    void OnKartChanged(const std::string& kart);

    bool isKartLocked = false;
};
