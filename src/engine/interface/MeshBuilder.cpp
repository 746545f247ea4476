/*
 * Collects triangles as parallel lists of positions, colours and uvs, with indices into them, and
 * splits the indices into parts by texture. `UseTexture` opens a part, and the triangles added
 * later belong to it. `Cut` writes the indices anew and leaves the vertices it no longer needs in
 * the lists, so `VertexCount` can exceed what is drawn.
 */
#include "engine/interface/MeshBuilder.h"

#include "engine/render/Texture.h"

#include <algorithm>

void MeshBuilder::Clear() {
    positions.clear();
    colors.clear();
    uvs.clear();
    indices.clear();
    parts.clear();
}

int MeshBuilder::AddVertex(Vec2 position, Color32 color, Vec2 uv) {
    positions.push_back({position.x, position.y, 0});
    colors.push_back(color);
    uvs.push_back(uv);
    return VertexCount() - 1;
}

void MeshBuilder::AddTriangle(int a, int b, int c) {
    // Triangles must lie in a part, so the first ones without a texture open a part that has none.
    if (parts.empty())
        parts.emplace_back();
    for (const int corner : {a, b, c})
        indices.push_back(corner);
}

void MeshBuilder::AddQuad(const Rect& area, Color32 color, const Rect& uv) {
    const int first = AddVertex(area.Min(), color, uv.Min());
    AddVertex({area.x, area.Max().y}, color, {uv.x, uv.Max().y});
    AddVertex(area.Max(), color, uv.Max());
    AddVertex({area.Max().x, area.y}, color, {uv.Max().x, uv.y});
    JoinQuad(first);
}

void MeshBuilder::JoinQuad(int firstVertex) {
    AddTriangle(firstVertex, firstVertex + 1, firstVertex + 2);
    AddTriangle(firstVertex + 2, firstVertex + 3, firstVertex);
}

void MeshBuilder::UseTexture(const Ref<Texture>& texture) {
    if (parts.empty() || parts.back().texture != texture)
        parts.push_back({texture, static_cast<std::uint32_t>(indices.size())});
}

// `other` must be another mesh, as a vector can't insert its own range into itself. Parts that
// meet with the same texture become one.
int MeshBuilder::Append(const MeshBuilder& other) {
    const int first = VertexCount();
    positions.insert(positions.end(), other.positions.begin(), other.positions.end());
    colors.insert(colors.end(), other.colors.begin(), other.colors.end());
    uvs.insert(uvs.end(), other.uvs.begin(), other.uvs.end());
    for (const Part& part : other.parts) {
        UseTexture(part.texture);
        // With four vertices here already, index 2 of the other mesh becomes 6.
        for (const std::uint32_t index : other.IndicesOf(part))
            indices.push_back(first + index);
    }
    return first;
}

void MeshBuilder::Cut(Vec2 normal, float least) {
    if (std::ranges::all_of(positions, [&](Vec3 position) { return Dot(position.XY(), normal) >= least; }))
        return;

    // Keeps its memory from call to call, so two cuts must not run at once.
    static std::vector<std::uint32_t> uncut;
    uncut.assign(indices.begin(), indices.end());
    indices.clear();
    for (std::size_t i = 0; i < parts.size(); ++i) {
        // The next part still has its old start here, as each round rewrites only its own. If the
        // first part grows from 6 indices to 9, the second then starts at 9.
        const std::size_t end = i + 1 < parts.size() ? parts[i + 1].firstIndex : uncut.size();
        const std::size_t begin = std::exchange(parts[i].firstIndex, indices.size());
        for (std::size_t triangle = begin; triangle < end; triangle += 3)
            AddCutTriangle(std::span(uncut).subspan(triangle, 3), normal, least);
    }
}

void MeshBuilder::CutTo(const Rect& area) {
    Cut({1, 0}, area.x);
    Cut({0, 1}, area.y);
    Cut({-1, 0}, -area.Max().x);
    Cut({0, -1}, -area.Max().y);
}

std::span<const std::uint32_t> MeshBuilder::IndicesOf(const Part& part) const {
    // The end is found by address, so `part` has to be an element of this mesh's `parts` and not a
    // copy.
    const std::size_t end = &part == &parts.back() ? indices.size() : (&part + 1)->firstIndex;
    return std::span(indices).subspan(part.firstIndex, end - part.firstIndex);
}

std::uint32_t MeshBuilder::AddBetween(std::uint32_t from, std::uint32_t to, float weight) {
    positions.push_back(Lerp(positions[from], positions[to], weight));
    colors.emplace_back(Lerp(Color(colors[from]), Color(colors[to]), weight));
    uvs.push_back(Lerp(uvs[from], uvs[to], weight));
    return VertexCount() - 1;
}

// Walks round the triangle and keeps the corners inside and the points where an edge crosses the
// line. `corners` must not view `indices`, which grows here.
void MeshBuilder::AddCutTriangle(std::span<const std::uint32_t> corners, Vec2 normal, float least) {
    const auto depthOf = [&](std::uint32_t vertex) { return Dot(positions[vertex].XY(), normal) - least; };
    std::array<std::uint32_t, 4> kept{};
    std::size_t count = 0;
    for (std::size_t i = 0; i < 3; ++i) {
        const std::uint32_t from = corners[i];
        const std::uint32_t to = corners[(i + 1) % 3];
        const float fromDepth = depthOf(from);
        const float toDepth = depthOf(to);
        if (fromDepth >= 0)
            kept[count++] = from;
        // A corner exactly on the line is kept by itself and adds no second point. Depths of 3 and
        // -1 cross at 3 / 4 of the way.
        if ((fromDepth > 0 && toDepth < 0) || (fromDepth < 0 && toDepth > 0))
            kept[count++] = AddBetween(from, to, fromDepth / (fromDepth - toDepth));
    }
    // Four points give the triangles 0 1 2 and 0 2 3. Fewer than three, as when only a corner
    // touches the line, give none.
    for (std::size_t i = 2; i < count; ++i)
        indices.insert(indices.end(), {kept[0], kept[i - 1], kept[i]});
}
