/*
 * Turns a model's scene into the JSON of an object tree, with a renderer on each node that shows a
 * mesh. The nodes are walked twice: NotePaths first records each node's path and makes sure that
 * they form a tree, then Objects and Object call each other to write them. The second walk relies
 * on the first, both for the paths of bones and for coming to an end. Meshes and materials are
 * named by asset path, and only the meshes of skins are loaded here.
 */
#include "engine/models/ModelTemplate.h"

#include "engine/assets/Content.h"
#include "engine/describe/Description.h"
#include "engine/models/ModelFile.h"
#include "engine/render/DrawList.h"
#include "engine/render/Mesh.h"

#include <fmt/core.h>

#include <map>

namespace {

// Bounds the recursion of both walks, since a deep enough model could otherwise exhaust the stack.
constexpr int deepestNode = 100;

struct Pose {
    Vec3 position;
    Quat rotation;
    Vec3 scale = Vec3::one;
};

Pose PoseOf(const Json& node) {
    if (node.Has("matrix")) {
        // glTF stores matrices column by column, so the 16 numbers can be taken over as the four
        // columns.
        const Matrix matrix = MirroredMatrix(std::bit_cast<Matrix>(Read<std::array<float, 16>>(node["matrix"])));
        const Vec3 x = matrix.columns[0].XYZ(), y = matrix.columns[1].XYZ(), z = matrix.columns[2].XYZ();
        // A rotation can't mirror, so a mirroring matrix puts the minus into the scale of x.
        // Columns (-2, 0, 0), (0, 1, 0) and (0, 0, 3) give no rotation and the scale (-2, 1, 3).
        return {matrix.Position(),
                LookRotation(z, y),
                {matrix.IsMirroring() ? -Length(x) : Length(x), Length(y), Length(z)}};
    }
    Pose pose;
    ReadInto(pose.position, node["translation"]);
    ReadInto(pose.rotation, node["rotation"]);
    ReadInto(pose.scale, node["scale"]);
    // Position and rotation change in the mirror, but a scale along the axes doesn't.
    pose.position.x = -pose.position.x;
    pose.rotation = std::bit_cast<Quat>(MirroredRotation(std::bit_cast<Vec4>(pose.rotation)));
    return pose;
}

/// The fewest that leave no weight out; each costs time for every vertex.
int InfluencesOf(const Mesh& mesh) {
    // Weights are sorted from strongest to weakest on import, so the second and third tell enough.
    // Three weights above 0 need 4, as there is no step for 3.
    int influences = 1;
    if (mesh.weights)
        for (const BoneWeights& vertex : *mesh.weights)
            influences = std::max(influences, vertex.weights[2] > 0 ? 4 : vertex.weights[1] > 0 ? 2 : 1);
    return influences;
}

class TemplateWriter {
public:
    explicit TemplateWriter(const ModelFile& model) : model(model) {}

    Json Write() {
        // The paths must be complete before any object is written, because a skin may name joints
        // that come later in the tree.
        const Json& tops = model.Entry("scenes", model.document.Get("scene", 0))["nodes"];
        NotePaths(tops, "", 0);
        return Json::Object({{"name", model.name}, {"children", Objects(tops, "../")}});
    }

private:
    void NotePaths(const Json& nodes, const std::string& above, int depth) {
        for (const Json& index : ItemsOrNone(nodes)) {
            const auto [entry, isNew] = paths.emplace(index.As<int>(), above + model.NodeName(index));
            // A node that turns up twice has two parents or lies in a loop; both would break the
            // second walk, which doesn't check again.
            if (!isNew || depth > deepestNode)
                throw std::runtime_error("its nodes are no tree");
            NotePaths(model.Entry("nodes", index)["children"], entry->second + "/", depth + 1);
        }
    }

    Json Objects(const Json& nodes, const std::string& toRoot) const {
        Json objects = Json::List();
        for (const Json& index : ItemsOrNone(nodes))
            objects.Append(Object(index, toRoot));
        return objects;
    }

    // `toRoot` leads from this object up to the root: "../" for a top node, "../../" for its
    // children.
    Json Object(const Json& index, const std::string& toRoot) const {
        const Json& node = model.Entry("nodes", index);
        const Pose pose = PoseOf(node);
        Json object = Json::Object({{"name", model.NodeName(index)},
                                    {"position", ToJson(pose.position)},
                                    {"rotation", ToJson(std::bit_cast<Vec4>(pose.rotation))},
                                    {"scale", ToJson(pose.scale)}});
        if (const Json* layer = node["extras"].Find("layer"))
            object.Set("layer", *layer);
        if (node.Has("mesh"))
            object.Set("components", Json::List({RendererOf(node, toRoot)}));
        object.Set("children", Objects(node["children"], toRoot + "../"));
        return object;
    }

    Json RendererOf(const Json& node, const std::string& toRoot) const {
        Json materials = Json::List();
        // A primitive without a material still takes up a place with a null, so that the materials
        // stay in line with the mesh's triangle lists.
        for (const Json& primitive : model.Entry("meshes", node["mesh"])["primitives"].Items())
            materials.Append(primitive.Has("material") ? Json(MaterialPath(primitive["material"])) : Json());
        Json renderer = Json::Object(
            {{"type", "MeshRenderer"}, {"mesh", model.PathOf("meshes", node["mesh"])}, {"shared", materials}});
        if (const Json* lightMap = node["extras"].Find("lightMap"))
            renderer.Set("lightMap", *lightMap);
        if (node.Has("skin"))
            AddSkin(renderer, model.Entry("skins", node["skin"]), toRoot);
        return renderer;
    }

    void AddSkin(Json& renderer, const Json& skin, const std::string& toRoot) const {
        if (skin["joints"].Size() > DrawList::mostBones)
            throw std::runtime_error(fmt::format("a skin has more than {} bones", DrawList::mostBones));
        Json bones = Json::List();
        // Goes up to the root and down again: for a node on the second level, the joint
        // "Armature/Hip" becomes "../../Armature/Hip". A joint outside the scene has no path, and
        // `at` throws.
        for (const Json& joint : skin["joints"].Items())
            bones.Append(toRoot + paths.at(joint.As<int>()));

        const Ref<Mesh> mesh = Assets::LoadOrThrow(Assets::KindOf<Mesh>(), renderer["mesh"].AsText()).As<Mesh>();
        // Bones can carry vertices beyond the resting bounds, so the box is made larger. Bounds of
        // 1 by 2 by 2 have a diagonal of 3, which gives (6, 6, 6) around the same centre.
        const Box roomToMove = Box::Around(mesh->bounds.Centre(), Vec3::one * 2 * Length(mesh->bounds.Size()));
        renderer.Set("type", "SkinnedRenderer");
        renderer.Set("bones", bones);
        renderer.Set("influences", InfluencesOf(*mesh));
        renderer.Set("localBounds", ToJson(roomToMove));
    }

    std::string MaterialPath(const Json& index) const {
        // A material of the same name in the content's own folder takes the place of the model's.
        const std::string own = "Materials/" + model.Entry("materials", index).Get<std::string>("name");
        return Content::Exists(own + ".json") ? own : model.PathOf("materials", index);
    }

    const ModelFile& model;
    /// From the root to each node.
    std::map<int, std::string> paths;
};

} // namespace

// The writer only refers to the model, which the temporary reference keeps alive until Write has
// returned.
Json ReadModelTemplate(const std::string& path) {
    return TemplateWriter(*ModelFile::Load(path)).Write();
}
