/*
 * Renders a camera into a texture of the size that the graphic covers on screen, and shows that
 * texture as the graphic's picture. Each frame measures the rectangle, fits the camera and the
 * texture to it, and then renders. Disabling lets go of the texture, and the next frame makes a
 * new one.
 */
#include "presentation/meshes/RenderImage.h"

#include "engine/describe/Description.h"
#include "engine/interface/Canvas.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"

void RenderImage::Describe(Description<RenderImage>& d) {
    d.Base<Graphic>();
    d.Field("size", &RenderImage::size);
    d.Field("oversampling", &RenderImage::oversampling);
}

// Without its first picture it would be a white box.
void RenderImage::Build(MeshBuilder& mesh) {
    if (renderTexture)
        Graphic::Build(mesh);
}

void RenderImage::OnFrame() {
    if (!camera)
        camera = Get<Camera>() ? Get<Camera>() : object->Add<Camera>();
    // The camera draws only through the `Render` call below, not by itself as well.
    camera->SetEnabled(false);

    const Vec2 pixels = PixelsOnScreen();
    if (camera->orthographic) {
        // This is half the visible height. At size 1, 400 by 200 pixels give 100 / 200 = 0.5, so
        // one unit fits the height; 200 by 400 give 1, so two units fit the height and one the
        // width.
        camera->orthographicSize = pixels.y * 0.5f / (size * std::min(pixels.x, pixels.y));
        camera->ResetAspect();
    } else {
        camera->SetAspect(pixels.x / pixels.y);
    }
    // Rounded down before multiplying, so that the texture is a whole multiple of the pixels:
    // 100.7 at an oversampling of 2 gives 200, not 201.
    FitTexture({std::floor(pixels.x) * float(oversampling), std::floor(pixels.y) * float(oversampling)});
    camera->target = renderTexture;
    camera->viewport = {0, 0, 1, 1};
    camera->Render();
}

void RenderImage::OnDisable() {
    Graphic::OnDisable();
    renderTexture = {};
    SetTexture({});
    // The camera is kept for later, and would otherwise hold on to the texture.
    if (camera)
        camera->target = {};
}

Vec2 RenderImage::PixelsOnScreen() const {
    const Canvas* canvas = Canvas::RootOf(GetRect());
    // Starts inside out, so that the first corner replaces both bounds.
    Vec2 low = Vec2::one * std::numeric_limits<float>::max(), high = -low;
    for (const Vec3 corner : GetRect().WorldCorners()) {
        const Vec2 pixel = canvas ? canvas->WorldToScreen(corner) : corner.XY();
        low = {std::min(low.x, pixel.x), std::min(low.y, pixel.y)};
        high = {std::max(high.x, pixel.x), std::max(high.y, pixel.y)};
    }
    // At least one pixel, since the callers divide by these sizes and create a texture from them.
    return {std::max(high.x - low.x, 1.0f), std::max(high.y - low.y, 1.0f)};
}

void RenderImage::FitTexture(Vec2 pixels) {
    const int width = static_cast<int>(pixels.x), height = static_cast<int>(pixels.y);
    // A new texture is made only when the size changes or the old one is lost, not each frame.
    if (renderTexture && !renderTexture->IsLost() && renderTexture->Width() == width &&
        renderTexture->Height() == height)
        return;
    renderTexture = RenderTexture::Create(width, height);
    SetTexture(renderTexture);
}
