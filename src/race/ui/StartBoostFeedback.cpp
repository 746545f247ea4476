/*
 * Shows a line of text, with an optional plate behind it, and can take it away after a delay. The
 * delayed hiding runs as a routine whose handle is kept, so that a newer message can cancel it.
 */
#include "race/ui/StartBoostFeedback.h"

#include "engine/assets/Theme.h"
#include "engine/describe/Description.h"
#include "engine/interface/text/Text.h"
#include "engine/scene/SceneObject.h"

void StartBoostFeedback::Describe(Description<StartBoostFeedback>& d) {
    d.Field("feedbackText", &StartBoostFeedback::feedbackText, Mark::Required);
    d.Field("plate", &StartBoostFeedback::plate);
}

void StartBoostFeedback::ShowFeedback(std::string_view feedBack, float disableDelay) {
    // Without this, the pending hide of an earlier message would cut the new one short.
    hiding.Stop();
    SetShown(true);
    feedbackText->SetText(feedBack);
    if (disableDelay <= 0)
        return;
    hiding = Start([this, disableDelay]() -> Routine {
        co_await RealSeconds(disableDelay);
        HideFeedback();
    });
}

void StartBoostFeedback::HideFeedback() {
    SetShown(false);
    // Back to white, so that a danger message doesn't tint the next one.
    TransformDangerText(false);
}

void StartBoostFeedback::TransformDangerText(bool danger) {
    feedbackText->SetColor(danger ? Theme::ColorOf("Coral") : Color::white);
}

void StartBoostFeedback::SetShown(bool shown) {
    feedbackText->object->SetActive(shown);
    if (plate)
        plate->SetActive(shown);
}
