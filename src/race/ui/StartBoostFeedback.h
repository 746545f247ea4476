#pragma once

#include "engine/scene/Component.h"

#include <string_view>

class Text;

/// The words that tell the player how the start went; another one shows those of the lesson on bolts.
class StartBoostFeedback : public Component {
public:
    static void Describe(Description<StartBoostFeedback>& d);

    /// `disableDelay` is in real seconds; with 0 the words stay until they are hidden.
    void ShowFeedback(std::string_view feedBack, float disableDelay);
    void HideFeedback();
    void TransformDangerText(bool danger);

    Ref<Text> feedbackText;
    /// What the words stand on; may be empty.
    Ref<SceneObject> plate;

private:
    void SetShown(bool shown);

    RoutineHandle hiding;
};
