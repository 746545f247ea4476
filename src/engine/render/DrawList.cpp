/*
 * Gathers what one camera or the overlay draws and puts it in drawing order. `Begin` sets the view
 * and empties the list, the two `Add` methods turn geometry into items, and `Sort` splits these
 * into opaque and transparent ones. Items refer to stretches of shared arrays by first index and
 * count, so those arrays may grow while items are added. Materials, meshes and textures are held
 * as bare pointers and must live until the list is drawn.
 */
#include "engine/render/DrawList.h"

#include "engine/render/BuiltIn.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshPieces.h"

#include <algorithm>
#include <tuple>

namespace {

using Item = DrawList::Item;

template<class T>
std::uint32_t SizeOf(const T& list) {
    return static_cast<std::uint32_t>(list.size());
}

// The item's address is the last key: it keeps equals in their order without the memory that a stable sort takes.
auto OpaqueKey(const Item* item) {
    // Nearest first within a queue, so that hidden pixels behind fail the depth test and needn't
    // be shaded.
    return std::tuple(item->material->state.queue, item->distance, item);
}

auto TransparentKey(const Item* item) {
    // The negated distance puts the furthest first, as blending needs what lies behind to be there
    // already.
    return std::tuple(item->sortingLayer, item->order, item->material->state.queue, -item->distance, item);
}

} // namespace

void DrawList::Add(const Triangles& triangles) {
    if (triangles.indices.empty())
        return;
    const auto [lowest, highest] = std::ranges::minmax(triangles.indices);
    // Checked before anything is stored, so a throw leaves the list as it was.
    if (highest >= triangles.vertices.size())
        throw std::out_of_range("a triangle names a vertex that isn't there");

    const Vec3 centre = triangles.centre.value_or(triangles.toWorld.Position());
    items.push_back({.material = triangles.material ? triangles.material.Get() : BuiltIn::Flat().Get(),
                     .mainTexture = triangles.texture.Get(),
                     .toWorld = RelativeToEye(triangles.toWorld),
                     .ranges = {SizeOf(ranges), 1},
                     .mainWrap = triangles.wrap,
                     .depthTest = triangles.depthTest && camera,
                     .decal = triangles.decal,
                     .sortingLayer = triangles.sortingLayer,
                     .order = triangles.order,
                     .distance = camera ? DistanceForSorting(centre) : 0});

    ranges.push_back({SizeOf(indices), SizeOf(triangles.indices)});
    // Only the vertices from `lowest` to `highest` are copied, so indices must move along. With 10
    // vertices stored and indices from 4 to 6, the shift is 6 and 4 becomes 10. With none stored
    // the shift wraps below zero, and adding the index wraps it back to 0.
    const std::uint32_t shift = SizeOf(vertices) - lowest;
    for (const std::uint32_t index : triangles.indices)
        indices.push_back(index + shift);
    vertices.insert(vertices.end(), triangles.vertices.begin() + lowest, triangles.vertices.begin() + highest + 1);
}

void DrawList::Add(const PlacedMesh& placed) {
    const std::size_t subMeshCount = placed.mesh.Pieces().SubMeshes().size();
    if (subMeshCount == 0)
        return;
    // One item serves as the pattern for all materials, so the bones are stored once and shared by
    // the copies.
    Item item{.mesh = &placed.mesh,
              .lightMap = placed.lightMap,
              .lightMapPlace = placed.lightMapPlace,
              .sunShare = placed.sunShare,
              .density = placed.density,
              .toWorld = RelativeToEye(placed.toWorld),
              .boneRows = AddBones(placed.bones),
              .influences = placed.influences,
              .sortingLayer = placed.sortingLayer,
              .order = placed.order};

    // With 2 sub-meshes and 3 materials the third draws sub-mesh 1 again. With 3 sub-meshes and 1
    // material the other two get the standard one, as does an empty entry.
    for (std::size_t i = 0; i < std::max(subMeshCount, placed.materials.size()); ++i) {
        const bool given = i < placed.materials.size() && placed.materials[i];
        item.material = given ? placed.materials[i].Get() : BuiltIn::Standard().Get();
        AddSeenPieces(placed, std::min(i, subMeshCount - 1), item);
        if (item.ranges.count > 0)
            items.push_back(item);
    }
}

// Must come before any `Add`, which uses the view for culling, for distances and for positions
// relative to the eye.
void DrawList::Begin(const Camera* drawingCamera, const View& seen) {
    camera = drawingCamera;
    view = seen;
    items.clear();
    ranges.clear();
    boneRows.clear();
    vertices.clear();
    indices.clear();
}

// Call it after the last `Add`: the sorted lists point into `items`, and growth would move the
// items away.
void DrawList::Sort() {
    opaque.clear();
    transparent.clear();
    for (Item& item : items) {
        if (!item.material || !item.material->GetShader())
            continue;
        // NaN compares false with everything, which would break the strict order that sorting
        // requires.
        if (std::isnan(item.distance))
            item.distance = 0;
        // Without a camera everything counts as transparent, so layers and orders decide in the
        // overlay whatever the queue.
        const bool isOpaque = camera && item.material->state.queue <= DrawState::lastOpaqueQueue;
        (isOpaque ? opaque : transparent).push_back(&item);
    }
    std::ranges::sort(opaque, {}, OpaqueKey);
    std::ranges::sort(transparent, {}, TransparentKey);
}

std::span<const DrawList::Range> DrawList::RangesOf(const Item& item) const {
    return std::span(ranges).subspan(item.ranges.first, item.ranges.count);
}

std::span<const Vec4> DrawList::BoneRowsOf(const Item& item) const {
    return std::span(boneRows).subspan(item.boneRows.first, item.boneRows.count);
}

// Taking the eye off here keeps the numbers small near the camera, where floats would otherwise
// lose precision far from the world's origin.
Matrix DrawList::RelativeToEye(Matrix toWorld) const {
    toWorld.columns[3] -= Vec4{view.eye.x, view.eye.y, view.eye.z, 0};
    return toWorld;
}

float DrawList::DistanceForSorting(Vec3 point) const {
    // Without perspective the depth along the view counts, since things to the side are no further
    // away.
    return view.perspective ? Distance(point, view.eye) : Dot(point - view.eye, view.forward);
}

// Stores three rows for each bone, as the fourth of such a placement is always 0, 0, 0, 1. Bones
// beyond `mostBones` are left out: 50 bones give 48 * 3 = 144 rows.
DrawList::Range DrawList::AddBones(std::span<const Matrix> bones) {
    const std::uint32_t first = SizeOf(boneRows);
    for (const Matrix& bone : bones.first(std::min(bones.size(), mostBones))) {
        const Matrix rows = Transpose(bone);
        boneRows.insert(boneRows.end(), rows.columns, rows.columns + 3);
    }
    return {first, SizeOf(boneRows) - first};
}

// Sets the item's ranges and distance afresh. The distance is that of the nearest piece in view;
// if none is, the count stays 0 and the caller drops the item.
void DrawList::AddSeenPieces(const PlacedMesh& placed, std::size_t subMesh, Item& item) {
    const std::vector<MeshPieces::Piece>& pieces = placed.mesh.Pieces().SubMeshes()[subMesh];
    const bool moved = !placed.bones.empty();
    item.ranges = {SizeOf(ranges), 0};
    item.distance = infinity;
    for (const MeshPieces::Piece& piece : pieces) {
        // A pose moves vertices out of their piece's own bounds, so a skinned mesh is seen or left
        // out as a whole.
        const Box bounds = moved ? placed.posedBounds : piece.bounds.Transformed(placed.toWorld);
        if (!view.Sees(bounds))
            continue;
        item.distance = std::min(item.distance, DistanceForSorting(bounds.Centre()));
        // Neighbouring pieces merge to save draw calls: 0 to 30 followed by 12 more from 30
        // becomes one range of 42. The count check keeps the range of an earlier item from being
        // extended.
        if (item.ranges.count > 0 && ranges.back().first + ranges.back().count == piece.first) {
            ranges.back().count += piece.count;
        } else {
            ranges.push_back({piece.first, piece.count});
            ++item.ranges.count;
        }
    }
}
