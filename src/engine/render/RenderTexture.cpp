#include "engine/render/RenderTexture.h"

#include "engine/render/Surface.h"

#include <algorithm>

RenderTexture::RenderTexture() = default;
RenderTexture::~RenderTexture() = default;

Ref<RenderTexture> RenderTexture::Create(int width, int height, bool withDepth, bool withMipmaps) {
    Ref<RenderTexture> texture = MakeLinked<RenderTexture>();
    texture->width = std::max(width, 1);
    texture->height = std::max(height, 1);
    texture->withDepth = withDepth;
    texture->withMipmaps = withMipmaps;
    return texture;
}

void RenderTexture::Release() {
    surface.reset();
    released = true;
}

bool RenderTexture::IsLost() const {
    return surface ? GpuName() == 0 : released;
}

unsigned RenderTexture::GpuName() const {
    return surface ? surface->TextureName() : 0;
}

Surface& RenderTexture::SurfaceToDrawOn() {
    if (GpuName() == 0)
        surface = std::make_unique<Surface>(Surface::Format{width, height, withDepth, withMipmaps});
    return *surface;
}
