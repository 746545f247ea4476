#pragma once

#include "engine/math/Vectors.h"
#include "engine/scene/Component.h"

class Animator;
class Camera;
class EmoteDef;
class Image;
class Text;

/// The speech bubble above a standing driver. It has the driver make the gesture, and afterwards stand idle.
class EmoteController : public Component {
public:
    static void Describe(Description<EmoteController>& d);

    void OnLateFrame() override;

    void PlayEmote(const SceneObject& character, const EmoteDef& emote, const Ref<Camera>& camera);
    /// Empty for the main one.
    void SetCamera(const Ref<Camera>& camera) { usedCamera = camera; }

    Ref<SceneObject> emoteRoot;
    Ref<Image> icon;
    Ref<Text> emoteText;
    /// From the driver's feet.
    Vec3 offset;
    float emoteTime = 3;
    float crossFadeTime = 0.1f;

private:
    void FaceCamera();

    Ref<Animator> characterAnimator;
    Ref<Camera> usedCamera;
    float emoteTimer = 0;
    bool showingEmote = false;
};
