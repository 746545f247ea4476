#pragma once

#include "engine/interface/Graphic.h"

// Graphics that need no picture. Whoever changes a field while one is shown calls `MarkChanged`.

/// A horizontal stripe whose colour blends from its two caps to its middle.
class StripeImage : public Graphic {
public:
    /// The share of the width that both caps take together.
    float capSize = 0.5f;
    Color capColor;
    Color midColor;

    static void Describe(Description<StripeImage>& d);

    void Build(MeshBuilder& mesh) override;
};

/// An outline along the inside of its rectangle.
class BorderImage : public Graphic {
public:
    float borderWidth = 2;

    static void Describe(Description<BorderImage>& d);

    void Build(MeshBuilder& mesh) override;
};

/// A quad with a colour for each corner.
class VertexImage : public Graphic {
public:
    struct Vertex {
        /// Authored with the colour; the quad itself always fills the rectangle.
        Vec2 position;
        Color color;

        static void Describe(Description<Vertex>& d);
    };

    Vertex vertexBottomLeft{{-1, -1}};
    Vertex vertexBottomRight{{1, -1}};
    Vertex vertexTopRight{{1, 1}};
    Vertex vertexTopLeft{{-1, 1}};

    static void Describe(Description<VertexImage>& d);
    /// Along x from `a` to `b` and from `d` to `c`, then along y between the two; not clamped.
    static Vec2 BilinearInterpolate(Vec2 pos, Vec2 a, Vec2 b, Vec2 c, Vec2 d);

    void Build(MeshBuilder& mesh) override;
};
