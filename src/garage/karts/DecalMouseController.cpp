#include "garage/karts/DecalMouseController.h"

#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/controls/Slider.h"
#include "engine/interface/controls/Toggle.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/time/Time.h"
#include "garage/karts/GarageKartController.h"
#include "garage/karts/KartSelector.h"
#include "garage/karts/KartSkinMenuController.h"
#include "garage/scene/GarageController.h"
#include "garage/scene/RotationController.h"
#include "kart/data/KartDef.h"
#include "presentation/cosmetics/KartCustomizationDef.h"
#include "presentation/decals/DecalManager.h"
#include "presentation/karts/KartShaker.h"
#include "ui/tooltips/ToolTipManager.h"

#include <numbers>

namespace {

constexpr int cameraTab = 0, moveTab = 1;
constexpr float scaleForAPixel = 0.001f, scaleForANotch = 0.02f;
/// The second finger of a pinch may come a little later.
constexpr float secondsBeforeDrag = 0.025f;

KartDef& EditedKart() {
    return GarageController::Instance()->kartSelector->GetCurrentKart();
}

bool HasDecal() {
    return DecalManager::Instance()->IsDecalSelected(EditedKart().kartID);
}

Decal& EditedDecal() {
    return DecalManager::Instance()->GetDecalDefsWithKartID(EditedKart().kartID).front();
}

RotationController& KartStage() {
    return *GarageController::Instance()->kartRoot->InParents<RotationController>();
}

DecalMouseController& Editor() {
    return *Scenes::FindFirst<DecalMouseController>();
}

std::optional<Hit> KartUnder(Vec2 pixel) {
    const Line ray = GarageController::Instance()->garageCamera->ScreenRay(pixel);
    return Physics::Ray(ray.origin, ray.direction, Physics::endless, Layer::Named("garage"));
}

float DirectionOf(Vec2 span) {
    return std::atan2(span.y, span.x) * 180 / std::numbers::pi_v<float>;
}

} // namespace

void DecalMouseController::Describe(Description<DecalMouseController>& d) {
    d.Field("minScale", &DecalMouseController::minScale);
    d.Field("maxScale", &DecalMouseController::maxScale);
    d.Field("decalOffsetDepth", &DecalMouseController::decalOffsetDepth);
    d.Field("scaleDepth", &DecalMouseController::scaleDepth);
}

void DecalMouseController::OnCreate() {
    KartSkinMenuController::OnDecalTabStateChanged.Add(this, &DecalMouseController::ChangeEditingView);
    KartSkinMenuController::OnDecalSelected.Add(this, &DecalMouseController::ChangeDecal);
}

// The kart holds still while it is worked on.
void DecalMouseController::ChangeEditingView(bool on) {
    if (std::exchange(editing, on) == on)
        return;
    GarageController& garage = *GarageController::Instance();
    KartDef& kart = EditedKart();
    KartShaker& shaker = *kart.InChildren<KartShaker>(Inactive::Include);
    if (on) {
        originalGarageMoveSpeed = garage.rootMoveSpeed;
        originalKartShakeSpeed = shaker.GetShakeSpeed();
        originalResetRotationTime = KartStage().resetRotationTime;
        if (!kart.kartModel->Get<MeshCollider>())
            kart.kartModel->object->Add<MeshCollider>();
        kart.kartModel->Get<MeshCollider>()->SetMesh(kart.kartModel->mesh);
    }
    garage.rootMoveSpeed = on ? 0 : originalGarageMoveSpeed;
    shaker.SetShakeSpeed(on ? 0 : originalKartShakeSpeed);
    KartStage().resetRotationTime = on ? -1 : originalResetRotationTime;
    KartStage().ChangeYAxisRotation(on);
    kart.trailRoot->object->SetActive(!on);
    SetMoveTool(false);
}

void DecalMouseController::SetMoveTool(bool on) {
    moveDecal = on;
    KartStage().moveCamera = !on;
}

void DecalMouseController::ChangeDecal(const KartDecalDef& definition) {
    DecalManager::Instance()->ChangeDecal(EditedKart().kartID, definition.skinID);
    if (!HasDecal())
        EditedDecal().Mirrored = false;
    RebuildDecals();
}

void DecalMouseController::SetMirrored(bool mirrored) {
    DecalManager::Instance()->SetDecalMirrored(EditedKart().kartID, mirrored);
    RebuildDecals();
}

void DecalMouseController::SetScale(float halfSize) {
    Decal& decal = EditedDecal();
    const float scale = Clamp(halfSize, minScale, maxScale);
    decal.Scale = TwoDecimalIntVector3({scale, scale, decal.Scale.ToVector3().z});
    RebuildDecals();
}

// A projector's last angle is its turn about the way that it looks.
void DecalMouseController::SetAngle(float degrees) {
    Decal& decal = EditedDecal();
    decal.Rotation = TwoDecimalIntVector3(decal.Rotation.ToVector3().WithZ(Repeat(degrees, 360)));
    RebuildDecals();
}

void DecalMouseController::RebuildDecals() const {
    const KartSelector& selector = *GarageController::Instance()->kartSelector;
    selector.KartObject()->Get<GarageKartController>()->SetDecals();
    selector.PublishLooks();
    OnDecalChanged.Raise();
}

void DecalMouseController::OnFrame() {
    const std::span<const Touch> touches = Input::Touches();
    if (touches.empty()) {
        isPressed = false;
        pinch.reset();
    }
    oneFingerTime = touches.size() == 1 ? oneFingerTime + Time::RealDelta() : 0;
    if (!editing || !moveDecal || !HasDecal())
        return;
    if (isPressed && oneFingerTime > secondsBeforeDrag && !pinch)
        MoveDecal(touches[0].position);
    else if (isPressed && touches.size() == 2)
        RotateAndScaleDecal(touches[1].position - touches[0].position);
    else if (Input::Wheel() != 0 && KartUnder(Input::Primary().position))
        SetScale(EditedDecal().Scale.ToVector3().y + Input::Wheel() * scaleForANotch);
}

void DecalMouseController::MoveDecal(Vec2 pixel) {
    const std::optional<Hit> hit = KartUnder(pixel);
    if (!hit)
        return;
    const Transform& root = *EditedKart().decalRoot;
    const Decal before = EditedDecal();
    const Vec3 normal = root.DirectionToLocal(hit->normal);
    DecalManager::Instance()->SetDecalTransform(
        EditedKart().kartID, root.ToLocal(hit->point) + normal * decalOffsetDepth, LookRotation(-normal),
        before.Scale.ToVector3().WithZ(scaleDepth), before.Mirrored);
    // Kept apart, since the angles of a projector that looks straight down no longer tell its turn.
    EditedDecal().Rotation.z = before.Rotation.z;
    if (EditedDecal().Position != before.Position)
        RebuildDecals();
}

void DecalMouseController::RotateAndScaleDecal(Vec2 span) {
    const Decal& decal = EditedDecal();
    if (!pinch)
        pinch = {span, decal.Scale.ToVector3().y, decal.Rotation.ToVector3().z};
    SetAngle(pinch->angle + DirectionOf(span) - DirectionOf(pinch->span));
    SetScale(pinch->scale + (Length(span) - Length(pinch->span)) * scaleForAPixel);
}

void DecalTabGroup::Describe(Description<DecalTabGroup>& d) {
    d.Base<TabGroup>();
    d.Field("view", &DecalTabGroup::view, Mark::Required);
    d.Field("adjustments", &DecalTabGroup::adjustments, Mark::Required);
    d.Field("sizeSlider", &DecalTabGroup::sizeSlider, Mark::Required);
    d.Field("angleSlider", &DecalTabGroup::angleSlider, Mark::Required);
    d.Field("mirrorToggle", &DecalTabGroup::mirrorToggle, Mark::Required);
    d.Method("OnSizeChanged", &DecalTabGroup::OnSizeChanged);
    d.Method("OnAngleChanged", &DecalTabGroup::OnAngleChanged);
    d.Method("OnMirroredChanged", &DecalTabGroup::OnMirroredChanged);
}

void DecalTabGroup::OnCreate() {
    KartSkinMenuController::OnDecalTabStateChanged.Add(this, &DecalTabGroup::OnDecalTabStateChanged);
    DecalMouseController::OnDecalChanged.Add(this, &DecalTabGroup::ShowDecal);
    view->SetActive(false);
}

void DecalTabGroup::OnDecalTabStateChanged(bool isOpen) {
    view->SetActive(isOpen);
    if (!isOpen)
        return;
    SelectTab(cameraTab);
    ShowDecal();
}

void DecalTabGroup::SelectTab(int index) {
    if (index == moveTab && !HasDecal()) {
        ToolTipManager::Instance()->OpenToolTip(Texts::Of("TOOLTIP_SELECT_DECAL"));
        return;
    }
    TabGroup::SelectTab(index);
    Editor().SetMoveTool(index == moveTab);
}

void DecalTabGroup::ShowDecal() {
    adjustments->SetActive(HasDecal());
    if (!HasDecal())
        return SelectTab(cameraTab);
    const Decal& decal = EditedDecal();
    sizeSlider->SetQuietly(decal.Scale.ToVector3().y);
    // The upright lies in the slider's middle, and its two ends are the same turn.
    if (const float angle = decal.Rotation.ToVector3().z;
        std::abs(std::remainder(angle + angleSlider->Value(), 360.0f)) > 0.1f)
        angleSlider->SetQuietly(-std::remainder(angle, 360.0f));
    mirrorToggle->SetQuietly(decal.Mirrored);
}

void DecalTabGroup::OnSizeChanged(float halfSize) {
    Editor().SetScale(halfSize);
}

void DecalTabGroup::OnAngleChanged(float degrees) {
    Editor().SetAngle(-degrees);
}

void DecalTabGroup::OnMirroredChanged(bool mirrored) {
    Editor().SetMirrored(mirrored);
}
