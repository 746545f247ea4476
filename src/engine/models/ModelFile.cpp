/*
 * Reads binary glTF into a JSON document and a block of bytes, and answers questions about both.
 * Import checks the header, takes the JSON chunk and then the optional binary chunk; the other
 * methods leave the model unchanged. A request for numbers goes from an accessor to its buffer
 * view and on to a range of the block, and Within checks such ranges before they are read. Entries
 * are reached by number through Entry or by name through Find, and PathOf uses Find to write paths
 * that lead back to the same entry.
 */
#include "engine/models/ModelFile.h"

#include "engine/assets/Assets.h"
#include "engine/assets/Content.h"
#include "engine/base/Strings.h"

#include <fmt/core.h>

#include <algorithm>
#include <cstring>

namespace {

using Data = std::span<const std::uint8_t>;

// Offset and length come from the file. The offset is tested first so that the subtraction can't
// wrap, as offset + length could for a huge length.
Data Within(Data data, std::size_t offset, std::size_t length) {
    if (offset > data.size() || length > data.size() - offset)
        throw std::runtime_error("it ends before its data does");
    return data.subspan(offset, length);
}

// Copies the bytes out, because a value in the file need not be aligned for its type.
template<class T>
T ValueAt(Data data, std::size_t offset) {
    T value;
    std::memcpy(&value, Within(data, offset, sizeof value).data(), sizeof value);
    return value;
}

/// Takes the next chunk off `rest`.
Data TakeChunk(Data& rest) {
    // A chunk's header holds its length and then its type. Only the length is read, so chunks are
    // told apart by their order. With a length of 12, `rest` moves on by 20 bytes.
    constexpr std::size_t headerSize = 8;
    const Data chunk = Within(rest, headerSize, ValueAt<std::uint32_t>(rest, 0));
    rest = rest.subspan(headerSize + chunk.size());
    return chunk;
}

/// Calls `use` with a value of the C++ type that glTF's number stands for.
template<class F>
auto WithComponentType(int type, F&& use) {
    // The value passed on is zero and serves only to carry its type. `use` must return the same
    // type for every case, or the `auto` can't be deduced.
    switch (type) {
    case 5120:
        return use(std::int8_t{});
    case 5121:
        return use(std::uint8_t{});
    case 5122:
        return use(std::int16_t{});
    case 5123:
        return use(std::uint16_t{});
    case 5125:
        return use(std::uint32_t{});
    case 5126:
        return use(float{});
    default:
        throw std::runtime_error(fmt::format("an accessor has the unknown component type {}", type));
    }
}

// Types that aren't listed, such as MAT2 and MAT3, throw.
std::size_t NumbersPerElement(const std::string& type) {
    for (const auto& [name, count] : {std::pair{"SCALAR", 1}, {"VEC2", 2}, {"VEC3", 3}, {"VEC4", 4}, {"MAT4", 16}})
        if (type == name)
            return count;
    throw std::runtime_error(fmt::format("an accessor has the unknown type {}", type));
}

} // namespace

Ref<ModelFile> ModelFile::Import(const std::string& path) {
    constexpr std::size_t headerSize = 12;
    const Bytes bytes = Content::ReadBytes(path);
    // ValueAt itself throws below 8 bytes; the size test covers files of 8 to 11 bytes, for which
    // the subspan below would start past the end.
    if (!AsText(bytes).starts_with("glTF") || ValueAt<std::uint32_t>(bytes, 4) != 2 || bytes.size() < headerSize)
        throw std::runtime_error("it is no binary glTF of version 2");

    Data rest = Data(bytes).subspan(headerSize);
    Ref<ModelFile> model = MakeLinked<ModelFile>();
    model->document = Json::ParseOrThrow(AsText(TakeChunk(rest)));
    // A model without binary data may end after its JSON. The bytes are copied because `bytes` is
    // gone once Import returns.
    if (!rest.empty()) {
        const Data binary = TakeChunk(rest);
        model->binary.assign(binary.begin(), binary.end());
    }
    // Quantised meshes only store their attributes in smaller component types, which
    // WithComponentType reads anyway. Other required extensions would leave the model misread, so
    // they are refused.
    for (const Json& extension : model->List("extensionsRequired"))
        if (extension.AsText() != "KHR_mesh_quantization")
            throw std::runtime_error(fmt::format("it needs the extension {}", extension.AsText()));
    return model;
}

Ref<ModelFile> ModelFile::Load(std::string_view path) {
    return Assets::LoadOrThrow(Assets::KindOf<ModelFile>(), path).As<ModelFile>();
}

std::span<const Json> ModelFile::List(std::string_view list) const {
    return ItemsOrNone(document[list]);
}

// The result points into the model's document, so the model has to outlive it.
const Json& ModelFile::Entry(std::string_view list, const Json& index) const {
    const std::span<const Json> entries = List(list);
    if (index.AsWhole() < 0 || index.AsWhole() >= std::ssize(entries))
        throw std::runtime_error(fmt::format("\"{}\" has no entry {}", list, index.AsWhole()));
    return entries[index.AsWhole()];
}

// The first of several entries with the same name wins. A number that is read from `part` isn't
// checked against the list here; FindOrThrow leaves that to Entry.
std::optional<int> ModelFile::Find(std::string_view list, std::string_view part) const {
    const std::span<const Json> entries = List(list);
    for (int i = 0; i < std::ssize(entries); ++i)
        if (entries[i]["name"].IsText() && entries[i]["name"].AsText() == part)
            return i;
    return ParseNumber<int>(part);
}

const Json& ModelFile::FindOrThrow(std::string_view list, std::string_view part) const {
    const std::optional<int> index = Find(list, part);
    if (!index)
        throw std::runtime_error(fmt::format("none of its {} is named \"{}\"", list, part));
    return Entry(list, *index);
}

std::string ModelFile::PathOf(std::string_view list, const Json& index) const {
    const std::string part = Entry(list, index).Get<std::string>("name");
    // The name is used only if Find would return this very entry for it. If meshes 2 and 5 are
    // both named "Body", the first becomes "#Body" and the second "#5".
    const bool leadsBack = Find(list, part) == index.As<int>();
    return fmt::format("{}#{}", path, leadsBack ? part : std::to_string(index.AsWhole()));
}

std::string ModelFile::NodeName(const Json& index) const {
    std::string nodeName = Entry("nodes", index).Get<std::string>("name");
    // A slash in a name would look like one more level in the paths that are joined from node
    // names.
    std::ranges::replace(nodeName, '/', '_');
    return nodeName.empty() ? fmt::format("Node{}", index.AsWhole()) : nodeName;
}

std::vector<Vec4> ModelFile::Vectors(const Json& accessorIndex) const {
    const Json& accessor = Entry("accessors", accessorIndex);
    const std::size_t perElement = NumbersPerElement(accessor["type"].AsText());
    const std::vector<float> numbers = Numbers<float>(accessor, perElement);

    // A MAT4 is split into four vectors, so two matrices give 32 numbers and 8 vectors. Shorter
    // elements overwrite only the first components and keep the rest of (0, 0, 0, 1): a scalar 7
    // becomes (7, 0, 0, 1).
    const std::size_t perVector = std::min<std::size_t>(perElement, 4);
    std::vector<Vec4> vectors(numbers.size() / perVector, Vec4{0, 0, 0, 1});
    for (std::size_t i = 0; i < vectors.size(); ++i)
        std::memcpy(static_cast<void*>(&vectors[i]), &numbers[i * perVector], perVector * sizeof(float));
    return vectors;
}

std::vector<std::uint32_t> ModelFile::Indices(const Json& accessorIndex) const {
    const Json& accessor = Entry("accessors", accessorIndex);
    // Floats count as signed here too, so this test refuses them along with the signed whole
    // numbers.
    if (WithComponentType(accessor.Get<int>("componentType"),
                          []<class Stored>(Stored) { return std::is_signed_v<Stored>; }))
        throw std::runtime_error("its indices are no unsigned whole numbers");
    return Numbers<std::uint32_t>(accessor, 1);
}

Bytes ModelFile::Image(std::string_view part) const {
    const Data data = BufferView(FindOrThrow("images", part)["bufferView"]);
    return {data.begin(), data.end()};
}

// Offsets count from the start of the binary chunk's contents.
Data ModelFile::BufferView(const Json& index) const {
    const Json& view = Entry("bufferViews", index);
    return Within(binary, view.Get<std::size_t>("byteOffset"), view.Get<std::size_t>("byteLength"));
}

template<class T>
std::vector<T> ModelFile::Numbers(const Json& accessor, std::size_t perElement) const {
    if (accessor.Has("sparse"))
        throw std::runtime_error("sparse accessors aren't read");
    const Data view = BufferView(accessor["bufferView"]);
    // With a count of 32 bits and a stride of 8, the products below stay within a 64-bit size.
    const std::size_t start = accessor.Get<std::uint32_t>("byteOffset"), count = accessor.Get<std::uint32_t>("count");
    const std::size_t givenStride = Entry("bufferViews", accessor["bufferView"]).Get<std::uint8_t>("byteStride");
    const bool normalised = accessor.Get<bool>("normalized");

    return WithComponentType(accessor.Get<int>("componentType"), [&]<class Stored>(Stored) {
        // A stride of 0 means that the elements are packed, so each takes just its own size.
        const std::size_t stride = std::max(givenStride, perElement * sizeof(Stored));
        // The last element needs no padding after it: ten VEC3 of floats at a stride of 16 take 9
        // * 16 + 12 = 156 bytes. A count of 0 is handled apart because count - 1 would wrap. A
        // count too large for the view throws here, before any memory is reserved for it.
        const Data data = Within(view, start, count == 0 ? 0 : (count - 1) * stride + perElement * sizeof(Stored));
        // A normalised byte of 255 becomes 1 and one of 51 becomes 0.2. The sum runs in double,
        // which holds every 32-bit index exactly; float would not beyond 16777216.
        const double unit = normalised ? 1.0 / std::numeric_limits<Stored>::max() : 1;
        std::vector<T> numbers;
        numbers.reserve(count * perElement);
        for (std::size_t element = 0; element < count; ++element)
            for (std::size_t i = 0; i < perElement; ++i)
                numbers.push_back(static_cast<T>(ValueAt<Stored>(data, element * stride + i * sizeof(Stored)) * unit));
        return numbers;
    });
}

std::optional<ModelPart> ModelPart::Parse(std::string_view path) {
    // Splits at the first mark, so the name may hold further ones: "a#b#c" gives "a" and "b#c".
    const std::size_t mark = path.find('#');
    if (mark == std::string_view::npos)
        return {};
    return ModelPart{std::string(path.substr(0, mark)), std::string(path.substr(mark + 1))};
}
