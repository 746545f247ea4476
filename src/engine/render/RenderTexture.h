#pragma once

#include "engine/render/Texture.h"

#include <memory>

class Surface;

/// A texture that a camera draws into.
class RenderTexture : public Texture {
public:
    static Ref<RenderTexture> Create(int width, int height, bool withDepth = true, bool withMipmaps = false);

    RenderTexture();
    ~RenderTexture() override;

    /// Gives its memory back; the next camera that draws into it makes it anew.
    void Release();
    /// What was drawn into it is gone.
    bool IsLost() const;

    unsigned GpuName() const override;
    Surface& SurfaceToDrawOn();

private:
    bool withDepth = true;
    bool withMipmaps = false;
    bool released = false;
    std::unique_ptr<Surface> surface;
};
