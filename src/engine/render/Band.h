#pragma once

#include "engine/render/DrawList.h"

/// Builds the triangles of a line or a trail, point by point.
class Band {
public:
    struct Point {
        Vec3 position;
        /// Which way the band runs here, and which way it faces.
        Vec3 along, facing;
        float width = 0;
        Color color;
        float u = 0;
    };

    std::vector<ColorVertex> vertices;
    std::vector<std::uint32_t> indices;

    /// The one that all share, emptied.
    static Band& Fresh();
    static Vec3 FacingCamera(const View& view, Vec3 position);

    void Add(const Point& point, bool afterGap = false);
};
