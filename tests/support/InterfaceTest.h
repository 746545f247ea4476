/*
 * Builds a small interface from JSON, finds its objects and components by name, and measures the
 * meshes that graphics make. Show comes first in a test, because the lookups go through the screen
 * that it stores. The matcher and the printers let tests compare points and read them in failures.
 */
#pragma once

#include "engine/interface/Canvas.h"
#include "engine/interface/Graphic.h"
#include "support/EngineTest.h"
#include "support/Finger.h"

#include <ostream>

inline void PrintTo(Vec2 value, std::ostream* out) {
    *out << '(' << value.x << ", " << value.y << ')';
}

inline void PrintTo(const Rect& value, std::ostream* out) {
    *out << '(' << value.x << ", " << value.y << ", " << value.width << ", " << value.height << ')';
}

// Each axis is judged on its own: (10.005, 20) is about (10, 20), but (10.02, 20) is not.
MATCHER_P2(IsAbout, x, y, "") {
    return std::abs(arg.x - static_cast<float>(x)) < 0.01f && std::abs(arg.y - static_cast<float>(y)) < 0.01f;
}

/// An `EngineTest` with one overlay canvas, on which a unit is a pixel.
class InterfaceTest : public EngineTest {
protected:
    using EngineTest::EngineTest;

    /// Makes the canvas with these children, given as JSON without the list's brackets.
    void Show(const std::string& children) {
        screen = CreateFromJson(R"({"rect": {}, "components": [{"type": "Canvas"}], "children": [)" + children + "]}");
    }
    Ref<SceneObject> Named(std::string_view name) const { return screen->Find(name); }
    template<class T>
    Ref<T> The(std::string_view name) const {
        return Named(name)->Get<T>();
    }
    Ref<RectTransform> RectOf(std::string_view name) const { return The<RectTransform>(name); }

    /// The least rectangle round all triangles.
    static Rect BoundsOf(const MeshBuilder& mesh) {
        // Starts inside out, so that the first corner replaces both bounds. Vertices that no index
        // refers to don't widen the rectangle.
        Vec2 min{infinity, infinity};
        Vec2 max = -min;
        for (const std::uint32_t index : mesh.indices) {
            min = Min(min, mesh.positions[index].XY());
            max = Max(max, mesh.positions[index].XY());
        }
        return Rect::Between(min, max);
    }

    static float AreaOf(const MeshBuilder& mesh) {
        float area = 0;
        // Three indices make a triangle, with half the length of the cross product as its area:
        // edges (4, 0, 0) and (0, 3, 0) give 12 / 2 = 6. Winding makes no difference, and
        // overlapping triangles count twice.
        for (std::size_t i = 0; i < mesh.indices.size(); i += 3) {
            const auto corner = [&](std::size_t number) { return mesh.positions[mesh.indices[i + number]]; };
            area += Length(Cross(corner(1) - corner(0), corner(2) - corner(0))) / 2;
        }
        return area;
    }

    Ref<SceneObject> screen;
};
