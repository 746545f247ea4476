#include "race/tutorials/RaceVignette.h"

#include "core/actions/ActionHandler.h"
#include "engine/base/Log.h"
#include "engine/describe/Description.h"
#include "engine/interface/RectTransform.h"
#include "engine/scene/SceneObject.h"

namespace {

constexpr float fadeTime = 0.5f;

} // namespace

void RaceVignette::ShowAt(Vec2 position, Vec2 scale) {
    object->SetActive(true);
    SetPositionAndScale(position, scale);
    FadeIn();
}

void RaceVignette::FadeIn() {
    Get<Tessaly::ActionHandler>()->ClearActions();
    Get<Tessaly::ActionHandler>()->FadeTo(object, 1, fadeTime);
}

void RaceVignette::FadeOut() {
    Get<Tessaly::ActionHandler>()->ClearActions();
    Get<Tessaly::ActionHandler>()->FadeTo(object, 0, fadeTime)->Disable(object);
}

void RaceVignette::SetPositionAndScale(Vec2 position, Vec2 scale) {
    Get<RectTransform>()->SetAnchors(position, position);
    transform->SetLocalScale({scale.x, scale.y, 0});
}

void VignetteHelper::Describe(Description<VignetteHelper>& d) {
    d.Field("canvasRect", &VignetteHelper::canvasRect);
    d.Field("backgroundRect", &VignetteHelper::backgroundRect);
}

void VignetteHelper::FillScreen() {
    const Ref<RectTransform> rect = Get<RectTransform>();
    if (!rect) {
        Log::Error("VignetteHelper: " + object->Path() + " has no RectTransform");
        return;
    }
    if (canvasRect && backgroundRect)
        rect->SetAnchorMax({canvasRect->Size().x / backgroundRect->Size().x, rect->AnchorMax().y});
}
