#pragma once

#include "engine/render/DrawList.h"
#include "engine/render/GpuMesh.h"
#include "engine/render/Render.h"

class Surface;

/// Turns draw lists into calls of the graphics library, and leaves out those that would change nothing.
class Painter {
public:
    Render::Counts counts;

    Painter();

    /// Without a colour it clears the depth alone.
    void Clear(const Surface& surface, Rect area, std::optional<Color> color);
    void Paint(const DrawList& list, Surface& surface, Rect area);

private:
    using Item = DrawList::Item;

    /// What the last item left set.
    struct Bound {
        const ShaderProgram* program = nullptr;
        const Material* material = nullptr;
        const Texture* mainTexture = nullptr;
        const Texture* lightMap = nullptr;
        Wrap mainWrap = Wrap::Repeat;

        bool operator==(const Bound&) const = default;
    };

    void SetView(const View& view) const;
    void PaintOpaque(const DrawList& list);
    void PaintItem(const DrawList& list, const Item& item);
    ShaderProgram* UseMaterial(const Item& item);
    void SetValues(const ShaderProgram& program, const Item& item) const;
    void BindTextureOf(const Item& item, int property, int unit) const;
    void BindTexture(int unit, unsigned name, Wrap wrap, bool onSurface) const;
    void SmoothEdges(Surface& surface);

    GpuObject viewBuffer{GpuObject::Kind::Buffer};
    /// For surfaces of meshes, by `Wrap`, and the same for flat pictures.
    std::array<GpuObject, 2> surfaceSamplers, flatSamplers;
    GpuMesh stream;
    Bound bound;
};
