#include "ui/tooltips/ToolTipController.h"

#include "core/actions/ActionHandler.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/text/Text.h"
#include "ui/tooltips/ToolTipManager.h"

using enum Tessaly::EasingType;

namespace {

constexpr Vec3 hiddenScale{1.2f, 1.2f, 1.2f};

} // namespace

void ToolTipController::Describe(Description<ToolTipController>& d) {
    d.Field("contentText", &ToolTipController::contentText, Mark::Required);
    d.Field("animationDuration", &ToolTipController::animationDuration);
}

void ToolTipController::Set(const std::string& text, float duration) {
    contentText->SetText(text);
    Tessaly::ActionHandler& actions = *Get<Tessaly::ActionHandler>();
    actions.FadeTo(object, 0, 1, animationDuration, EASE_OUT);
    actions.ScaleTo(object, hiddenScale, Vec3::one, animationDuration, EASE_OUT);
    actions.Delay(duration)->Func([this] { Close(); });
}

void ToolTipController::Close() {
    if (std::exchange(isClosing, true))
        return;
    Tessaly::ActionHandler& actions = *Get<Tessaly::ActionHandler>();
    actions.ClearActions();
    actions.FadeTo(object, 0, animationDuration, EASE_OUT);
    actions.ScaleTo(object, hiddenScale, animationDuration, EASE_OUT)->Destroy(object);
}

void ToolTipController::OnDisable() {
    object->Destroy();
}

void OpenTooltip::Describe(Description<OpenTooltip>& d) {
    d.Field("LocalizationKey", &OpenTooltip::LocalizationKey);
    d.Field("Parameters", &OpenTooltip::Parameters);
    d.Field("Text", &OpenTooltip::Text);
    d.Method("OnPress", &OpenTooltip::OnPress);
}

void OpenTooltip::OnPress() {
    const bool isTranslated = Text.empty() && !LocalizationKey.empty();
    ToolTipManager::Instance()->OpenToolTip(isTranslated ? Texts::Fill(Texts::Of(LocalizationKey), Parameters) : Text);
}
