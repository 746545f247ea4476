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

void SpotlightGraphic::Describe(Description<SpotlightGraphic>& d) {
    d.Base<Graphic>();
}

void SpotlightGraphic::Build(MeshBuilder& mesh) {
    constexpr float reach = 4000;
    constexpr Rect wholeTexture{0, 0, 1, 1}, corner{0.01f, 0.01f, 0, 0};
    const Rect spot = GetRect().Local();
    const float xs[] = {-reach, spot.x, spot.Max().x, reach};
    const float ys[] = {-reach, spot.y, spot.Max().y, reach};
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column)
            mesh.AddQuad({xs[column], ys[row], xs[column + 1] - xs[column], ys[row + 1] - ys[row]}, GetColor(),
                         row == 1 && column == 1 ? wholeTexture : corner);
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
