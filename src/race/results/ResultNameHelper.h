#pragma once

#include "engine/scene/Component.h"

#include <string_view>

class CanvasGroup;
class EmoteBubble;
class NameColorer;
class Text;
class User;
class VanityAction;

/// The plate with the name of a driver, or of the winner's kart, on the podium. It turns to face the camera.
class ResultNameHelper : public Component {
public:
    static void Describe(Description<ResultNameHelper>& d);

    void OnLateFrame() override;

    void Init(std::string_view name, const Ref<Transform>& camera, const User& user);
    void Init(std::string_view name, int level, const Ref<Transform>& camera);
    void RefreshNameInFtue(std::string_view name);
    void SetAlpha(float alpha);
    /// The name gives way to it.
    void ShowEmote(const VanityAction& emote, float seconds);

    Ref<Text> nameText;
    /// It is shown and hidden with its parent.
    Ref<Text> levelText;
    Ref<NameColorer> nameColorer;
    Ref<CanvasGroup> canvasGroup, nameCanvasGroup;
    Ref<EmoteBubble> emoteBubble;
    /// Whole fades a second.
    float nameHideSpeed = 2;

private:
    Ref<Transform> mainCamera;
    double nameReturns = 0;
};
