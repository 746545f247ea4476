/*
 * Shows a speech bubble with text and icon while a character plays a gesture. PlayEmote starts
 * both and resets the timer; from then on OnLateFrame turns the bubble to the camera, counts the
 * time, and at the end hides it and fades the character back to idle.
 */
#include "presentation/emotes/EmoteController.h"

#include "engine/animation/Animator.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Camera.h"
#include "engine/time/Time.h"
#include "presentation/characters/CharacterBuilder.h"
#include "presentation/emotes/EmoteDef.h"

void EmoteController::Describe(Description<EmoteController>& d) {
    d.Field("emoteRoot", &EmoteController::emoteRoot, Mark::Required);
    d.Field("icon", &EmoteController::icon, Mark::Required);
    d.Field("emoteText", &EmoteController::emoteText, Mark::Required);
    d.Field("offset", &EmoteController::offset);
    d.Field("emoteTime", &EmoteController::emoteTime);
    d.Field("crossFadeTime", &EmoteController::crossFadeTime);
}

void EmoteController::PlayEmote(const SceneObject& character, const EmoteDef& emote, const Ref<Camera>& camera) {
    // Looked up once and then kept, so one controller has to stay with one character.
    if (!characterAnimator)
        characterAnimator = character.InChildren<Animator>(Inactive::Include);
    characterAnimator->CrossFade(emote.emoteID, crossFadeTime);
    transform->SetLocalPosition(offset);
    emoteRoot->SetActive(true);
    emoteText->SetText(Texts::Of(emote.emoteText));
    icon->SetSprite(emote.emoteIcon);
    SetCamera(camera);
    // A gesture that comes while another is showing gets the full time again.
    emoteTimer = 0;
    showingEmote = true;
}

void EmoteController::OnLateFrame() {
    if (!showingEmote)
        return;
    FaceCamera();
    if (emoteTimer < emoteTime) {
        emoteTimer += Time::Delta();
        return;
    }
    showingEmote = false;
    emoteRoot->SetActive(false);
    characterAnimator->CrossFade(CharacterBuilder::idleState, crossFadeTime);
}

void EmoteController::FaceCamera() {
    // The direction runs from the camera to the bubble, so the bubble's forward axis points away
    // from the viewer.
    if (const Ref<Camera> camera = usedCamera ? usedCamera : Camera::Main())
        transform->SetRotation(LookRotation(transform->Position() - camera->transform->Position()));
}
