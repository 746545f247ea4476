/*
 * Builds the engine's meshes, materials and clips from the entries of a glTF model. A mesh gathers
 * the vertices of all its primitives in shared channels, while each primitive adds a triangle list
 * of its own. Positions, normals, tangents, bind poses and animation keys are mirrored along x on
 * the way in, and they must all be mirrored alike or skins and animations no longer fit their
 * meshes. Colour factors and vertex colours are converted from linear values.
 */
#include "engine/models/ModelParts.h"

#include "engine/animation/Clip.h"
#include "engine/describe/Description.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"

#include <fmt/core.h>

#include <algorithm>
#include <numeric>

namespace {

/// Materials with at least this roughness have no gloss.
constexpr float dullRoughness = 0.45f;

/// glTF's colours are linear; the game computes with what the screen shows.
Color FromLinear(Vec4 linear) {
    // The sRGB curve, with its straight piece near black: 0.5 becomes about 0.735. Alpha is a
    // share and no brightness, so it stays as it is.
    const auto encode = [](float value) {
        return value <= 0.0031308f ? value * 12.92f : 1.055f * std::pow(value, 1 / 2.4f) - 0.055f;
    };
    return {encode(linear.x), encode(linear.y), encode(linear.z), linear.w};
}

BoneWeights Strongest(Vec4 joints, Vec4 weights) {
    std::array<std::pair<float, float>, 4> pulls{
        {{weights.x, joints.x}, {weights.y, joints.y}, {weights.z, joints.z}, {weights.w, joints.w}}};
    // Pairs compare by weight first, so the strongest pull leads. Weights (0.1, 0.6, 0, 0.3) for
    // joints (4, 7, 0, 2) become 0.6, 0.3, 0.1, 0 for bones 7, 2, 4, 0. InfluencesOf in the model
    // template relies on this order.
    std::ranges::sort(pulls, std::greater());
    BoneWeights result;
    for (std::size_t i = 0; i < pulls.size(); ++i) {
        result.weights[i] = pulls[i].first;
        // A bone is stored in one byte, and converting a float outside its range would be
        // undefined, hence the clamp.
        result.bones[i] = static_cast<std::uint8_t>(Clamp(pulls[i].second, 0.0f, 255.0f));
    }
    return result;
}

/// Appends one primitive's vertices and triangles to a mesh.
class PrimitiveReader {
public:
    // `first` is where this primitive's vertices begin, so it has to be noted before any are
    // added. Only references are kept, so the model, the primitive and the mesh must outlive the
    // reader.
    PrimitiveReader(const ModelFile& model, const Json& primitive, Mesh& mesh)
        : model(model), primitive(primitive), mesh(mesh), first(mesh.positions.size()) {}

    void Read() {
        constexpr int triangleMode = 4;
        if (primitive.Get("mode", triangleMode) != triangleMode)
            throw std::runtime_error("a primitive is not made of triangles");
        for (const Vec4 position : model.Vectors(primitive["attributes"]["POSITION"]))
            mesh.positions.push_back(MirroredPoint(position));
        // Positions come first because they set the count that Attribute holds the other channels
        // to.
        count = mesh.positions.size() - first;

        ReadChannel(mesh.normals, "NORMAL", MirroredPoint, Vec3::up);
        // Mirroring reverses the cross product of normal and tangent, so w changes its sign to
        // keep the bitangent on its side.
        ReadChannel(mesh.tangents, "TANGENT", [](Vec4 t) { return Vec4{-t.x, t.y, t.z, -t.w}; });
        ReadChannel(mesh.colors, "COLOR_0", FromLinear);
        // glTF counts v from the top of the image, the engine from the bottom: (0.25, 0) becomes
        // (0.25, 1).
        for (std::size_t set = 0; set < mesh.uvs.size(); ++set)
            ReadChannel(mesh.uvs[set], fmt::format("TEXCOORD_{}", set), [](Vec4 uv) { return Vec2{uv.x, 1 - uv.y}; });
        // The counter in the lambda below walks the joints in step with the weights. Weights
        // without joints make `at` throw.
        const std::vector<Vec4> joints = Attribute("JOINTS_0");
        ReadChannel(mesh.weights, "WEIGHTS_0",
                    [&, i = 0](Vec4 pull) mutable { return Strongest(joints.at(i++), pull); });
        ReadTriangles();
    }

private:
    std::vector<Vec4> Attribute(std::string_view name) const {
        const Json& accessor = primitive["attributes"][name];
        if (accessor.IsNull())
            return {};
        std::vector<Vec4> values = model.Vectors(accessor);
        if (values.size() != count)
            throw std::runtime_error(fmt::format("{} has {} values for {} vertices", name, values.size(), count));
        return values;
    }

    /// A channel that only some primitives have is filled up with `absent` for the others.
    template<class T, class Convert>
    void ReadChannel(Mesh::Channel<T>& channel, std::string_view name, Convert convert, T absent = {}) const {
        const std::vector<Vec4> values = Attribute(name);
        // A channel that no primitive has had so far stays absent instead of being filled with
        // defaults.
        if (!channel && values.empty())
            return;
        // Vertices of earlier primitives need a value too. If 100 vertices came without colours
        // and 50 now have them, the channel starts with 100 times `absent` and grows to 150.
        if (!channel)
            channel.emplace(first, absent);
        for (const Vec4 value : values)
            channel->push_back(convert(value));
        // Changes nothing if the values were there; otherwise it appends `absent` once for each
        // vertex of this primitive.
        channel->resize(first + count, absent);
    }

    void ReadTriangles() const {
        // Without indices the vertices themselves form the triangles, three by three in their
        // order.
        std::vector<std::uint32_t> indices(count);
        if (primitive.Has("indices"))
            indices = model.Indices(primitive["indices"]);
        else
            std::iota(indices.begin(), indices.end(), 0);
        for (std::uint32_t& index : indices) {
            // Tested before the shift by `first`, as a wrong index could otherwise land on a
            // vertex of another primitive.
            if (index >= count)
                throw std::runtime_error(fmt::format("a triangle names vertex {} of {}", index, count));
            index += first;
        }
        for (std::size_t i = 0; i + 2 < indices.size(); i += 3)
            std::swap(indices[i + 1], indices[i + 2]); // The mirror has turned them inside out.
        // One list for each primitive, in their order, which is also the order of the renderer's
        // materials in the model template.
        mesh.triangles.push_back(std::move(indices));
    }

    const ModelFile& model;
    const Json& primitive;
    Mesh& mesh;
    std::size_t first = 0, count = 0;
};

std::vector<Matrix> BindPosesOf(const ModelFile& model, int meshIndex) {
    // glTF ties a skin to a node and not to a mesh, so the first node that shows this mesh with a
    // skin decides. A mesh without one gets no bind poses.
    for (const Json& node : model.List("nodes")) {
        if (node.Get("mesh", -1) != meshIndex || !node.Has("skin"))
            continue;
        const Json& skin = model.Entry("skins", node["skin"]);
        std::vector<Matrix> poses(skin["joints"].Size());
        if (skin.Has("inverseBindMatrices")) {
            // Vectors splits each matrix into four columns, so joint 2 has the columns 8 to 11. If
            // there are too few, `at` throws.
            const std::vector<Vec4> columns = model.Vectors(skin["inverseBindMatrices"]);
            for (std::size_t i = 0; i < poses.size(); ++i)
                poses[i] = MirroredMatrix(
                    {{columns.at(4 * i), columns.at(4 * i + 1), columns.at(4 * i + 2), columns.at(4 * i + 3)}});
        }
        return poses;
    }
    return {};
}

Color FactorOf(const Json& factor, Color otherwise) {
    // `otherwise` is already in the engine's colours and isn't converted.
    return factor.IsNull() ? otherwise : FromLinear(std::bit_cast<Vec4>(Read<Color>(factor)));
}

Clip::Track ReadTrack(const ModelFile& model, const Json& target, const Json& sampler) {
    const std::string& path = target["path"].AsText();
    // The object is named by NodeName, as it is in the model template, so that the track finds its
    // node. The engine's word for a translation is "position"; other paths keep their names.
    Clip::Track track{.object = model.NodeName(target["node"]), .property = path == "translation" ? "position" : path};
    const std::string interpolation = sampler.Get<std::string>("interpolation");
    // A spline's keys come with a tangent before and after, in whose place the clip eases.
    const bool isSpline = interpolation == "CUBICSPLINE";
    track.between = isSpline                  ? Clip::Between::Smooth
                    : interpolation == "STEP" ? Clip::Between::Step
                                              : Clip::Between::Straight;

    const std::vector<Vec4> values = model.Vectors(sampler["output"]);
    for (const Vec4 time : model.Vectors(sampler["input"])) {
        // The number of times stored so far is the number of this key. A spline has three outputs
        // for each key with the value in the middle, so key 2 is at 3 * 2 + 1 = 7. Too few outputs
        // make `at` throw.
        Vec4 value = values.at(isSpline ? 3 * track.times.size() + 1 : track.times.size());
        // Must match MirroredPoint and MirroredRotation, which the resting pose goes through. A
        // scale along the axes is the same in the mirror.
        if (path == "translation")
            value.x = -value.x;
        track.values.push_back(path == "rotation" ? MirroredRotation(value) : value);
        track.times.push_back(time.x);
    }
    return track;
}

/// Exporters write every bone at every frame, though most never move.
void DropRepeatedKeys(Clip::Track& track) {
    // Compares every key with the first, within the tolerance of the vectors' `==`, so slight
    // rounding noise still counts as rest. A track that moves away and comes back keeps all its
    // keys.
    if (!track.values.empty() && std::ranges::count(track.values, track.values[0]) == std::ssize(track.values)) {
        track.times.resize(1);
        track.values.resize(1);
    }
}

} // namespace

Ref<Mesh> ImportMesh(const ModelFile& model, std::string_view name) {
    // Meshes go before nodes, and a plain number means a mesh: "3" is mesh 3 even if a node is
    // named "3".
    const std::optional<int> named = model.Find("meshes", name);
    const int index = named ? *named : model.FindOrThrow("nodes", name)["mesh"].As<int>();
    Ref<Mesh> mesh = MakeLinked<Mesh>();
    mesh->name = name;
    for (const Json& primitive : model.Entry("meshes", index)["primitives"].Items())
        PrimitiveReader(model, primitive, *mesh).Read();
    mesh->bindPoses = BindPosesOf(model, index);
    mesh->RecalculateBounds();
    return mesh;
}

Ref<Material> ImportMaterial(const ModelFile& model, std::string_view name) {
    const Json& entry = model.FindOrThrow("materials", name);
    const Json& surface = entry["pbrMetallicRoughness"];
    Ref<Material> material = Material::Create(Shader::Find("Standard"));
    material->name = name;
    material->Set("_Color", FactorOf(surface["baseColorFactor"], Color::white));
    material->Set("_Emission", FactorOf(entry["emissiveFactor"], Color::black));
    // A missing roughness counts as 1 and so as dull. A roughness of 0.2 gives a gloss of 0.8,
    // while 0.45 itself sets none.
    if (const float roughness = surface.Get("roughnessFactor", 1.0f); roughness < dullRoughness)
        material->Set("_Gloss", 1 - roughness);
    // The way leads from the texture to its source image and that image's asset path. Loading by
    // path goes through Assets like any other texture.
    if (const Json* texture = surface.Find("baseColorTexture")) {
        const std::string image = model.PathOf("images", model.Entry("textures", (*texture)["index"])["source"]);
        material->Set("_MainTex", Assets::LoadOrThrow(Assets::KindOf<Texture>(), image).As<Texture>());
    }

    const std::string alphaMode = entry.Get<std::string>("alphaMode");
    // Only MASK cuts out. The cutoff is set in every mode, but it is glTF's measure for MASK
    // alone.
    material->SetKeyword("CUTOUT", alphaMode == "MASK");
    material->Set("_Cutoff", entry.Get("alphaCutoff", 0.5f));
    if (alphaMode == "BLEND")
        material->state.UseBlend(Blend::Alpha);
    return material;
}

Ref<Clip> ImportClip(const ModelFile& model, std::string_view name) {
    const Json& animation = model.FindOrThrow("animations", name);
    Ref<Clip> clip = MakeLinked<Clip>();
    clip->name = name;
    // Channels of "weights" drive morph targets rather than a node's position, rotation or scale,
    // so they are passed over.
    for (const Json& channel : animation["channels"].Items())
        if (channel["target"]["path"].AsText() != "weights")
            clip->tracks.push_back(
                ReadTrack(model, channel["target"], animation["samplers"].Items().at(channel["sampler"].As<int>())));
    clip->OnFieldsRead();
    std::ranges::for_each(clip->tracks, DropRepeatedKeys);
    return clip;
}
