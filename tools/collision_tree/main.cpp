// Builds the stored collision tree of a track from its colliders, with the code that reads it in a race:
//
//     build/collision_tree City_Speedway

#include "app/GameTypes.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Content.h"
#include "engine/base/Files.h"
#include "engine/describe/Types.h"
#include "engine/program/Program.h"
#include "engine/scene/SceneObject.h"
#include "kart/track/MeshColliderGUID.h"
#include "kart/track/Raycast.h"
#include "kart/track/TriangleQuadtree.h"

#include <fmt/core.h>

namespace {

/// Tells what was made, or why nothing was.
std::expected<std::string, std::string> WriteTree(std::string_view track) {
    const Ref<SceneObject> colliders = Assets::Load<SceneObject>(fmt::format("Tracks/{}/Colliders", track));
    if (!colliders)
        return std::unexpected("its colliders can't be loaded");
    const auto tree = OptimizedRaycast::BuildCollisionTree(
        OptimizedRaycast::GatherTriangles(colliders->AllInChildren<MeshColliderGUID>()));
    if (!tree)
        return std::unexpected(tree.error());
    const std::string path = fmt::format("{}/Tracks/{}/CollisionTree.bytes", Content::FolderBesideProgram(), track);
    if (!Files::Write(path, AsText(tree->Write())))
        return std::unexpected(fmt::format("{} can't be written", path));
    return fmt::format("{} triangles in {} nodes", tree->hasTrianglesOnTop.size(), tree->quadtreeNodes.size());
}

} // namespace

int main(int count, char** arguments) {
    if (count != 2) {
        fmt::print(stderr, "usage: collision_tree TRACK\n");
        return 2;
    }
    if (!Program::Begin({}))
        return 1;
    AddGameTypes(Types::Known());
    const auto outcome = WriteTree(arguments[1]);
    Program::End();
    fmt::print(outcome ? stdout : stderr, "{}: {}\n", arguments[1], outcome ? *outcome : outcome.error());
    return outcome ? 0 : 1;
}
