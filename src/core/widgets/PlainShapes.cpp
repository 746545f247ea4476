/*
 * Builds three flat coloured shapes from vertices and triangles. Each `Build` adds its vertices in
 * a fixed order and then names them by index in a triangle table, so the two must be changed
 * together. Where a shape has colours of its own, they are multiplied by the graphic's colour.
 */
#include "core/widgets/PlainShapes.h"

#include "engine/describe/Description.h"

namespace {

void AddTriangles(MeshBuilder& mesh, std::initializer_list<std::array<int, 3>> triangles) {
    for (const auto& [a, b, c] : triangles)
        mesh.AddTriangle(a, b, c);
}

} // namespace

void StripeImage::Describe(Description<StripeImage>& d) {
    d.Base<Graphic>();
    d.Field("capSize", &StripeImage::capSize);
    d.Field("capColor", &StripeImage::capColor);
    d.Field("midColor", &StripeImage::midColor);
}

void StripeImage::Build(MeshBuilder& mesh) {
    const Rect area = PixelRect();
    // Each cap gets half of `capSize`: at a width of 200 and a share of 0.5, each takes 50 and the
    // middle 100. Above 1 the caps would cross.
    const float capWidth = area.width * capSize * 0.5f;
    const auto addEdge = [&](float x, Color edgeColor) {
        mesh.AddVertex({x, area.y}, edgeColor * GetColor());
        mesh.AddVertex({x, area.Max().y}, edgeColor * GetColor());
    };
    addEdge(area.x, capColor);
    addEdge(area.x + capWidth, midColor);
    addEdge(area.Max().x - capWidth, midColor);
    addEdge(area.Max().x, capColor);
    // Even indices lie on the bottom edge and odd ones on the top, so two triangles fill the strip
    // between neighbouring edges.
    AddTriangles(mesh, {{0, 1, 2}, {1, 3, 2}, {3, 4, 2}, {3, 5, 4}, {5, 6, 4}, {5, 7, 6}});
}

void BorderImage::Describe(Description<BorderImage>& d) {
    d.Base<Graphic>();
    d.Field("borderWidth", &BorderImage::borderWidth);
}

void BorderImage::Build(MeshBuilder& mesh) {
    const Rect area = PixelRect();
    const Vec2 min = area.Min();
    const Vec2 max = area.Max();
    // The frame grows inwards: a 100x40 area with a border of 2 leaves a hole of 96x36. Beyond
    // half the shorter side the inner corners would change places.
    const Vec2 innerMin = min + Vec2::one * borderWidth;
    const Vec2 innerMax = max - Vec2::one * borderWidth;
    const Vec2 corners[] = {
        {min.x, max.y}, max, {innerMin.x, innerMax.y}, innerMax, {innerMax.x, innerMin.y}, {max.x, min.y},
        innerMin,       min};
    for (const Vec2 corner : corners)
        mesh.AddVertex(corner, GetColor());
    // Two triangles each for the top, right, bottom and left side; the hole gets none.
    AddTriangles(mesh, {{1, 3, 0}, {2, 0, 3}, {5, 4, 1}, {3, 1, 4}, {4, 5, 7}, {7, 6, 4}, {0, 6, 7}, {2, 6, 0}});
}

void VertexImage::Vertex::Describe(Description<Vertex>& d) {
    d.Field("position", &Vertex::position);
    d.Field("color", &Vertex::color);
}

void VertexImage::Describe(Description<VertexImage>& d) {
    d.Base<Graphic>();
    d.Field("vertexBottomLeft", &VertexImage::vertexBottomLeft);
    d.Field("vertexBottomRight", &VertexImage::vertexBottomRight);
    d.Field("vertexTopRight", &VertexImage::vertexTopRight);
    d.Field("vertexTopLeft", &VertexImage::vertexTopLeft);
}

// A `pos` of {0.5, 0} gives the midpoint of `a` and `b`, and {0.5, 1} that of `d` and `c`.
Vec2 VertexImage::BilinearInterpolate(Vec2 pos, Vec2 a, Vec2 b, Vec2 c, Vec2 d) {
    return LerpUnclamped(LerpUnclamped(a, b, pos.x), LerpUnclamped(d, c, pos.x), pos.y);
}

void VertexImage::Build(MeshBuilder& mesh) {
    const Rect area = PixelRect();
    mesh.AddVertex({area.x, area.Max().y}, GetColor() * vertexTopLeft.color);
    mesh.AddVertex(area.Max(), GetColor() * vertexTopRight.color);
    mesh.AddVertex({area.Max().x, area.y}, GetColor() * vertexBottomRight.color);
    mesh.AddVertex(area.Min(), GetColor() * vertexBottomLeft.color);
    // Both halves lie along one diagonal, from the top right to the bottom left.
    AddTriangles(mesh, {{1, 3, 0}, {2, 1, 3}});
}
