#include "ui/menu/FeatureLinks.h"

#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "ui/tooltips/ToolTipManager.h"

bool RequireFeature(FeatureToggleType feature) {
    if (FeatureToggleHelper::GetToggle(feature))
        return true;
    ToolTipManager::Instance()->OpenToolTip(Texts::Of("UI_TEMPORARILY_DISABLED"));
    return false;
}

void MenuLinkWithFeatureToggle::Describe(Description<MenuLinkWithFeatureToggle>& d) {
    d.Base<MenuLink>();
    d.Field("feature", &MenuLinkWithFeatureToggle::type);
}

void MenuLinkWithFeatureToggle::ActivateLink() {
    if (RequireFeature(type))
        MenuLink::ActivateLink();
}

void OpenPopupWithFeatureToggle::Describe(Description<OpenPopupWithFeatureToggle>& d) {
    d.Base<OpenPopup>();
    d.Field("feature", &OpenPopupWithFeatureToggle::type);
}

void OpenPopupWithFeatureToggle::Open() {
    if (RequireFeature(type))
        OpenPopup::Open();
}
