#include "engine/interface/Canvas.h"

#include "engine/describe/Description.h"
#include "engine/device/Screen.h"
#include "engine/interface/CanvasMesh.h"
#include "engine/interface/controls/Control.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"

namespace {

std::vector<Canvas*> running;

} // namespace

Canvas::Canvas() : mesh(std::make_unique<CanvasMesh>()) {}

Canvas::~Canvas() = default;

void Canvas::Describe(Description<Canvas>& d) {
    d.Field("mode", &Canvas::mode);
    d.Field("camera", &Canvas::camera);
    d.Field("distance", &Canvas::distance);
    d.Field("order", &Canvas::order);
}

Canvas* Canvas::RootOf(const RectTransform& rect) {
    Canvas* root = nullptr;
    for (const Transform* each = &rect; each; each = each->Parent())
        if (const auto* eachRect = dynamic_cast<const RectTransform*>(each); eachRect && eachRect->GetParts().canvas)
            root = eachRect->GetParts().canvas;
    return root;
}

std::span<Canvas* const> Canvas::Running() {
    return running;
}

float Canvas::UnitsPerPixel() {
    const Vec2 screen = Screen::Size();
    const Vec2 unitsPerPixel{referenceSize.x / screen.x, referenceSize.y / screen.y};
    return std::max(unitsPerPixel.x, (unitsPerPixel.x + unitsPerPixel.y) / 2);
}

bool Canvas::IsSeenBy(const Camera* viewer) const {
    if (IsOverlay() || !viewer)
        return IsOverlay() && !viewer;
    return mode == Mode::Camera ? camera == viewer : viewer->sees.Has(object->GetLayer());
}

bool Canvas::IsInSight() const {
    if (IsOverlay())
        return true;
    const Ref<Camera> viewer = Viewer();
    return viewer && viewer->IsActiveAndEnabled() && !viewer->target && IsSeenBy(viewer.Get());
}

void Canvas::Fit() {
    if (mode == Mode::World || !IsRoot())
        return;
    RectTransform& rect = GetRect();
    const Vec2 size = Screen::Size() * UnitsPerPixel();
    if (rect.Size() != size || rect.Pivot() != Vec2{0.5f, 0.5f}) {
        rect.SetPivot({0.5f, 0.5f});
        rect.SetSize(Axis::Horizontal, size.x);
        rect.SetSize(Axis::Vertical, size.y);
    }
    if (IsOverlay())
        Stand({Screen::Size().x / 2, Screen::Size().y / 2, 0}, Quat::identity, 1 / UnitsPerPixel());
    else
        StandInFrontOfCamera(size.y);
}

std::optional<Vec3> Canvas::ScreenToWorld(Vec2 pixel) const {
    if (IsOverlay())
        return Vec3{pixel.x, pixel.y, 0};
    const Ref<Camera> viewer = Viewer();
    if (!viewer)
        return std::nullopt;
    const Line ray = viewer->ScreenRay(pixel);
    const Vec3 normal = transform->Forward();
    const float way = Dot(transform->Position() - ray.origin, normal) / Dot(ray.direction, normal);
    return std::isfinite(way) && way >= 0 ? std::optional(ray.At(way)) : std::nullopt;
}

Vec2 Canvas::WorldToScreen(Vec3 point) const {
    const Ref<Camera> viewer = IsOverlay() ? nullptr : Viewer();
    return viewer ? viewer->WorldToScreen(point).XY() : point.XY();
}

const CanvasMesh& Canvas::UpdatedMesh() {
    mesh->Update(*this);
    return *mesh;
}

void Canvas::OnCreate() {
    // Before the components below it are created, which may already ask for their size.
    Fit();
}

void Canvas::OnEnable() {
    Fit();
    if (RectTransform::Of(*object))
        running.push_back(this);
}

void Canvas::OnDisable() {
    std::erase(running, this);
}

Ref<Camera> Canvas::Viewer() const {
    return camera ? camera : Camera::Main();
}

void Canvas::StandInFrontOfCamera(float height) {
    const Transform& eye = *camera->transform;
    Stand(eye.Position() + eye.Forward() * distance, eye.Rotation(), 2 * camera->HalfHeightAt(distance) / height);
}

void Canvas::Stand(Vec3 position, Quat rotation, float scale) {
    // Each move outdates the places of all objects below, so there is none without need.
    if (transform->Position() != position || transform->Rotation() != rotation)
        transform->SetPose(position, rotation);
    const float localScale = transform->Parent() ? scale / transform->Parent()->WorldScale().y : scale;
    if (transform->LocalScale().y != localScale)
        transform->SetLocalScale(Vec3::one * localScale);
}

void CanvasGroup::Describe(Description<CanvasGroup>& d) {
    d.Field("alpha", &CanvasGroup::alpha);
    d.Field("interactable", &CanvasGroup::interactable);
    d.Field("blocksPointer", &CanvasGroup::blocksPointer);
    d.Method("SetInteractable", &CanvasGroup::SetInteractable);
}

void CanvasGroup::SetInteractable(bool on) {
    if (std::exchange(interactable, on) != on)
        TellControls();
}

void CanvasGroup::TellControls() {
    for (const Ref<Control>& control : AllInChildren<Control>())
        if (control && control->IsActiveAndEnabled())
            control->RefreshState();
}
