#include "race/results/ResultNameHelper.h"

#include "engine/describe/Description.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/text/Text.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "presentation/emotes/EmoteBubble.h"
#include "social/profile/NameColorer.h"

void ResultNameHelper::Describe(Description<ResultNameHelper>& d) {
    d.Field("nameText", &ResultNameHelper::nameText);
    d.Field("levelText", &ResultNameHelper::levelText);
    d.Field("nameColorer", &ResultNameHelper::nameColorer);
    d.Field("canvasGroup", &ResultNameHelper::canvasGroup);
    d.Field("nameCanvasGroup", &ResultNameHelper::nameCanvasGroup);
    d.Field("emoteBubble", &ResultNameHelper::emoteBubble);
    d.Field("nameHideSpeed", &ResultNameHelper::nameHideSpeed);
}

void ResultNameHelper::OnLateFrame() {
    if (mainCamera)
        transform->SetRotation(mainCamera->Rotation());
    const float wanted = Time::Now() < nameReturns ? 0 : 1;
    nameCanvasGroup->alpha = MoveTowards(nameCanvasGroup->alpha, wanted, nameHideSpeed * Time::Delta());
}

void ResultNameHelper::Init(std::string_view name, const Ref<Transform>& camera, const User& user) {
    mainCamera = camera;
    nameText->SetText(name);
    nameColorer->RefreshColor(user);
}

void ResultNameHelper::Init(std::string_view name, int level, const Ref<Transform>& camera) {
    mainCamera = camera;
    nameText->SetText(name);
    nameText->SetUpperCase(true);
    levelText->SetText(std::to_string(level));
    levelText->object->Parent()->SetActive(level > 0);
}

void ResultNameHelper::RefreshNameInFtue(std::string_view name) {
    nameText->SetText(name);
}

void ResultNameHelper::SetAlpha(float alpha) {
    canvasGroup->alpha = alpha;
}

void ResultNameHelper::ShowEmote(const VanityAction& emote, float seconds) {
    emoteBubble->ShowEmote(emote, seconds);
    nameReturns = Time::Now() + seconds + 1;
}
