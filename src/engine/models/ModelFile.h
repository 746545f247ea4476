#pragma once

#include "engine/assets/Asset.h"
#include "engine/base/Bytes.h"
#include "engine/documents/Json.h"
#include "engine/math/Matrix.h"

#include <optional>

/// A .glb file as it is stored: the glTF document and its binary data. Whatever doesn't fit the format throws.
class ModelFile : public Asset {
public:
    Json document;

    static Ref<ModelFile> Import(const std::string& path);
    static Ref<ModelFile> Load(std::string_view path);

    /// One of the document's lists, such as "nodes"; empty if it has none.
    std::span<const Json> List(std::string_view list) const;
    const Json& Entry(std::string_view list, const Json& index) const;
    /// By name, else by number.
    std::optional<int> Find(std::string_view list, std::string_view part) const;
    const Json& FindOrThrow(std::string_view list, std::string_view part) const;
    /// The asset path of an entry: "Models/Kart.glb#Body".
    std::string PathOf(std::string_view list, const Json& index) const;
    /// Never empty, and free of the signs that paths use.
    std::string NodeName(const Json& index) const;

    /// An accessor's elements, with 1 for a missing w. Those of a matrix take four each.
    std::vector<Vec4> Vectors(const Json& accessorIndex) const;
    std::vector<std::uint32_t> Indices(const Json& accessorIndex) const;
    Bytes Image(std::string_view part) const;

private:
    std::span<const std::uint8_t> BufferView(const Json& index) const;
    template<class T>
    std::vector<T> Numbers(const Json& accessor, std::size_t perElement) const;

    Bytes binary;
};

/// An asset path that leads into a model.
struct ModelPart {
    std::string file;
    std::string name;

    static std::optional<ModelPart> Parse(std::string_view path);

    Ref<ModelFile> File() const { return ModelFile::Load(file); }
};

// glTF's x points the other way than ours.
constexpr Vec3 MirroredPoint(Vec4 point) {
    return {-point.x, point.y, point.z};
}

constexpr Vec4 MirroredRotation(Vec4 rotation) {
    return {rotation.x, -rotation.y, -rotation.z, rotation.w};
}

constexpr Matrix MirroredMatrix(const Matrix& matrix) {
    constexpr Matrix mirror{{{-1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}}};
    return mirror * matrix * mirror;
}

/// glTF leaves out lists that would be empty.
inline std::span<const Json> ItemsOrNone(const Json& list) {
    return list.IsNull() ? std::span<const Json>() : list.Items();
}
