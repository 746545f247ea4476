#include "ui/popups/PopupAnimator.h"

#include "engine/describe/Description.h"
#include "engine/time/Time.h"
#include "ui/popups/PopupManager.h"

void PopupAnimator::Describe(Description<PopupAnimator>& d) {
    d.Field("isShopItem", &PopupAnimator::isShopItem);
}

void PopupAnimator::OnEnable() {
    curveTime = 0;
    OnFrame();
}

void PopupAnimator::OnFrame() {
    if (curveTime >= 1)
        return;
    const PopupManager& manager = *PopupManager::Instance();
    const Curve& curve = isShopItem ? manager.AnimationCurveShopItems : manager.AnimationCurve;
    curveTime += Time::RealDelta() * manager.AnimationSpeed;
    transform->SetLocalScale(Vec3::one * (curveTime < 1 ? curve.At(curveTime) : 1));
}
