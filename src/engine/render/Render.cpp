#include "engine/render/Render.h"

#include "engine/base/Log.h"
#include "engine/device/Device.h"
#include "engine/device/GraphicsContext.h"
#include "engine/device/Screen.h"
#include "engine/render/Atmosphere.h"
#include "engine/render/BuiltIn.h"
#include "engine/render/Camera.h"
#include "engine/render/LevelsOfDetail.h"
#include "engine/render/Painter.h"
#include "engine/render/Renderer.h"
#include "engine/render/SceneScale.h"
#include "engine/render/Surface.h"
#include "engine/scene/Roster.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Scenes.h"

#include <GLES3/gl3.h>

#include <chrono>

Event<DrawList&> Render::collecting;

namespace {

struct Rehearsal {
    Ref<Renderer> renderer;
    float density;
};

/// All that only a drawn run has.
struct Drawing {
    Painter painter;
    /// What the cameras draw has a picture of its own while it is coarser than the screen.
    std::optional<Surface> screen, scene;
    SceneScale sceneScale;
    std::chrono::steady_clock::time_point lastFrame;
    DrawList list;
    std::vector<Rehearsal> rehearsals;
    /// Until the end of this frame.
    bool isBusyRehearsing = false;
    Render::Counts lastCounts;
    GLenum lastError = GL_NO_ERROR;
    std::array<Listener, 2> listeners;
};

std::unique_ptr<Drawing> drawing;
std::vector<Camera*> cameras;
std::vector<View> views;

Surface& Fitting(std::optional<Surface>& surface, const Surface::Format& wanted) {
    if (!surface || surface->GetFormat() != wanted)
        surface.emplace(wanted);
    return *surface;
}

Surface& SceneSurface() {
    const GraphicsContext& graphics = *Device::Graphics();
    const int samples = Screen::Multisampling();
    const float scale = drawing->sceneScale.Current();
    const Surface::Format wanted{.width = RoundToInt(Screen::Size().x * scale),
                                 .height = RoundToInt(Screen::Size().y * scale),
                                 .samples = graphics.IsSoftware() ? 1 : std::min(samples, graphics.MostSamples()),
                                 .filtered = graphics.IsSoftware() && samples > 1};
    return Fitting(scale < 1 ? drawing->scene : drawing->screen, wanted);
}

/// With all that the cameras have drawn.
Surface& FinishedScene() {
    Surface& scene = SceneSurface();
    if (drawing->sceneScale.Current() == 1)
        return scene;
    Surface& screen = Fitting(drawing->screen, {.width = Screen::Width(), .height = Screen::Height()});
    scene.Finish();
    scene.ShowOn(screen);
    return screen;
}

void AddSky(DrawList& list, const Camera& camera) {
    const Ref<Material>& own = Atmosphere::Current().sky;
    const Matrix toWorld = Matrix::From(list.view.eye, {}, Vec3::one * camera.far * 0.95f);
    list.Add(PlacedMesh{*BuiltIn::SkyDome(), std::span(own ? &own : &BuiltIn::Sky(), 1), toWorld});
}

void AddRehearsals(DrawList& list, std::span<const Rehearsal> rehearsals) {
    const Vec3 inSight =
        list.camera ? list.view.eye + list.view.forward * Lerp(list.camera->near, list.camera->far, 0.5f) : Vec3::zero;
    for (const auto& [renderer, density] : rehearsals) {
        if (!renderer)
            continue;
        const float own = std::exchange(renderer->density, density);
        renderer->Guarded("rehearsing", [&] { renderer->Rehearse(list, Matrix::From(inSight, {}, Vec3::zero)); });
        renderer->density = own;
    }
}

void PaintRehearsals(std::span<const Rehearsal> rehearsals, const Camera* camera, const View& view) {
    // On the whole surface each turn would smooth its edges anew.
    constexpr Rect onePixel{0, 0, 1, 1};
    DrawList& list = drawing->list;
    list.Begin(camera, view);
    AddRehearsals(list, rehearsals);
    list.Sort();
    if (!list.Opaque().empty() || !list.Transparent().empty())
        drawing->painter.Paint(list, SceneSurface(), onePixel);
}

DrawList& Collect(const Camera* camera, const View& view) {
    DrawList& list = drawing->list;
    list.Begin(camera, view);
    if (camera) {
        LevelsOfDetail::ChooseAll(view);
        if (camera->clear == Camera::Clear::Sky)
            AddSky(list, *camera);
    }
    if (!drawing->isBusyRehearsing && (!camera || !camera->target))
        AddRehearsals(list, drawing->rehearsals);
    for (Renderer* renderer : Roster<Renderer>::All())
        renderer->Guarded("drawing", [&] { renderer->Offer(list); });
    try {
        Render::collecting.Raise(list);
    } catch (...) {
        Log::CaughtException("Render::collecting");
    }
    list.Sort();
    return list;
}

std::optional<Color> ClearColorOf(const Camera& camera) {
    if (camera.clear == Camera::Clear::Sky)
        return Atmosphere::Current().hazeColor;
    return camera.clear == Camera::Clear::Color ? std::optional(camera.background) : std::nullopt;
}

void Paint(const Camera& camera, const View& view) {
    Surface& surface = camera.target ? camera.target->SurfaceToDrawOn() : SceneSurface();
    const Rect area = camera.RectIn(surface.Size());
    const DrawList& list = Collect(&camera, view);
    if (camera.clear != Camera::Clear::Nothing)
        drawing->painter.Clear(surface, area, ClearColorOf(camera));
    drawing->painter.Paint(list, surface, area);
    if (camera.target)
        surface.Finish();
}

void DrawCameras() {
    cameras.clear();
    for (Camera* camera : Roster<Camera>::All())
        cameras.insert(std::ranges::upper_bound(cameras, camera->order, {}, &Camera::order), camera);

    views.clear();
    for (Camera* camera : cameras) {
        if (camera->IsReleased() || !camera->IsActiveAndEnabled() || camera->IsDestroyed())
            continue;
        views.emplace_back(*camera);
        Render::Draw(*camera);
    }
}

/// Says a fault once, not in every frame.
void ReportGraphicsError() {
    const GLenum error = glGetError();
    if (error != GL_NO_ERROR && std::exchange(drawing->lastError, error) != error)
        Log::Error(fmt::format("The graphics library reports the error {:#x}", error));
}

/// A window that lies behind others may be shown at any pace, and so may what covers a rehearsal.
void NoteFrameTime() {
    const auto now = std::chrono::steady_clock::now();
    const std::chrono::duration<double> taken = now - std::exchange(drawing->lastFrame, now);
    if (Device::HasFocus() && !drawing->isBusyRehearsing)
        drawing->sceneScale.Note(taken.count(), Screen::FrameRate());
}

void FinishPicture() {
    Surface& screen = FinishedScene();
    drawing->painter.Paint(Collect(nullptr, View(Screen::Size())), screen, Rect::Between({}, Screen::Size()));
    screen.Finish();
    // The cameras have drawn them before.
    if (!drawing->isBusyRehearsing)
        drawing->rehearsals.clear();

    GraphicsContext& graphics = *Device::Graphics();
    if (graphics.HasWindow())
        screen.ShowInWindow(RoundToInt(graphics.WindowPixels().x), RoundToInt(graphics.WindowPixels().y));
    graphics.Present(Screen::FrameRate());
    if (graphics.HasWindow())
        NoteFrameTime();
    drawing->lastCounts = std::exchange(drawing->painter.counts, {});
    ReportGraphicsError();
}

} // namespace

std::span<const View> Render::Views() {
    return views;
}

Render::Counts Render::LastCounts() {
    return drawing ? drawing->lastCounts : Counts{};
}

Picture Render::LastPicture() {
    return drawing && drawing->screen ? drawing->screen->Read() : Picture{};
}

bool Render::SavePicture(const std::string& path) {
    const Picture picture = LastPicture();
    if (!picture.pixels.empty())
        return picture.SavePng(path);
    Log::Error(fmt::format("There is no picture to write to {}: nothing was drawn", path));
    return false;
}

void Render::Rehearse(const SceneObject& object, float density) {
    if (!drawing)
        return;
    for (const Ref<Renderer>& renderer : object.AllInChildren<Renderer>(Inactive::Include))
        drawing->rehearsals.push_back({renderer, density});
}

bool Render::GoOnRehearsing(double seconds) {
    const Ref<Camera> camera = Camera::Main();
    if (!drawing || !camera)
        return true;
    constexpr std::size_t atOnce = 4;
    const View ofCamera(*camera), ofOverlay(Screen::Size());
    std::vector<Rehearsal>& rehearsals = drawing->rehearsals;
    const auto begin = std::chrono::steady_clock::now();
    while (!rehearsals.empty()) {
        const std::size_t rest = rehearsals.size() - std::min(atOnce, rehearsals.size());
        PaintRehearsals(std::span(rehearsals).subspan(rest), camera.Get(), ofCamera);
        PaintRehearsals(std::span(rehearsals).subspan(rest), nullptr, ofOverlay);
        rehearsals.resize(rest);
        const std::chrono::duration<double> taken = std::chrono::steady_clock::now() - begin;
        if (taken.count() >= seconds)
            break;
    }
    drawing->isBusyRehearsing = !rehearsals.empty();
    return rehearsals.empty();
}

void Render::Begin() {
    if (!Device::Graphics())
        return;
    drawing = std::make_unique<Drawing>();
    const auto scaleAnew = [] { drawing->sceneScale.BeginAnew(Screen::Height()); };
    drawing->listeners = {Screen::resized.Add(scaleAnew),
                          Scenes::loaded.Add([scaleAnew](const Scene&) { scaleAnew(); })};
}

void Render::Frame() {
    if (drawing && !Device::IsHidden())
        drawing->painter.Clear(SceneSurface(), Rect::Between({}, SceneSurface().Size()), Color::black);
    DrawCameras();
    if (drawing && Device::IsHidden())
        Device::Graphics()->KeepPace(Screen::FrameRate());
    else if (drawing)
        FinishPicture();
    if (drawing)
        drawing->isBusyRehearsing = false;
    Renderer::TellVisibility();
}

void Render::Draw(Camera& camera) {
    const Ref<SceneObject> object = camera.object;
    object->Tell(Callback::BeforeRender, "OnBeforeRender", [](Component& each) { each.OnBeforeRender(); });
    // What is drawn into a texture is kept for when the window is seen again.
    const bool isLeftOut = drawing && (drawing->isBusyRehearsing || Device::IsHidden()) && !camera.target;
    if (drawing && !isLeftOut && !camera.IsReleased())
        Paint(camera, View(camera));
    if (object)
        object->Tell(Callback::AfterRender, "OnAfterRender", [](Component& each) { each.OnAfterRender(); });
}

void Render::End() {
    if (drawing) {
        Screen::resized.Remove(drawing->listeners[0]);
        Scenes::loaded.Remove(drawing->listeners[1]);
    }
    drawing.reset();
    views.clear();
    invertCulling = false;
    BuiltIn::Forget();
}
