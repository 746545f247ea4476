/*
 * Holds a shader's property values, draw state and keywords, and turns them into the flags that
 * pick a shader variant. The values lie in the same order as the shader's properties, and
 * SetShader is what rebuilds them, so lookups by name go through the shader's index. A material
 * from content gets its fields first, and OnFieldsRead then applies them: shader, state overrides,
 * properties. Keyword flags are cached, while those from values and blend are worked out on each
 * call to Flags.
 */
#include "engine/render/Material.h"

#include "engine/assets/DescribedFile.h"
#include "engine/describe/Description.h"
#include "engine/models/ModelParts.h"

#include <fmt/core.h>

#include <algorithm>

namespace {

using Kind = Shader::Property::Kind;

// The fourth number does not count: a colour of (0, 0, 0, 1) is not set, and (0.1, 0, 0, 0) is.
bool IsSet(const Material::Value& value, Kind kind) {
    return kind == Kind::Texture ? static_cast<bool>(value.texture) : SquaredLength(value.numbers.XYZ()) > 0;
}

} // namespace

void Material::Describe(Description<Material>& d) {
    d.Field("shader", &Material::shaderName);
    d.Field("properties", &Material::properties);
    d.Field("keywords", &Material::keywords);
    d.Field("wrap", &Material::wrap);
    d.Field("blend", &Material::blend);
    d.Field("cull", &Material::cull);
    d.Field("depthWrite", &Material::depthWrite);
    d.Field("depthTest", &Material::depthTest);
    d.Field("queue", &Material::queue);
}

Ref<Material> Material::Import(const std::string& path) {
    if (const std::optional<ModelPart> part = ModelPart::Parse(path))
        return ImportMaterial(*part->File(), part->name);
    return ReadDescribedFile<Material>(path);
}

Ref<Material> Material::Create(const Ref<Shader>& shader) {
    Ref<Material> material = MakeLinked<Material>();
    material->name = shader->FullName();
    material->SetShader(shader);
    return material;
}

Ref<Material> Material::Create(const Ref<Material>& original) {
    return Assets::Copy(original);
}

// SetShader has to come first, because it overwrites the state and creates the values that the
// later steps change.
void Material::OnFieldsRead() {
    const Ref<Shader> named = Shader::Find(shaderName);
    if (!named)
        throw JsonError(fmt::format("shader: there is none named \"{}\"", shaderName));
    SetShader(named);
    if (blend)
        state.UseBlend(*blend);
    // A field that the content leaves out keeps what the shader or UseBlend gave. Those present
    // are applied after UseBlend, so they win over it.
    state.cull = cull.value_or(state.cull);
    state.depthWrite = depthWrite.value_or(state.depthWrite);
    state.depthTest = depthTest.value_or(state.depthTest);
    state.queue = queue.value_or(state.queue);

    if (properties.IsNull())
        return;
    for (const JsonMember& property : properties.Members()) {
        try {
            ReadProperty(property.name, property.value);
        } catch (const std::runtime_error& error) {
            // Adds the property's name, so that a failed texture or a malformed number can be
            // traced to its entry.
            throw JsonError(fmt::format("properties.{}: {}", property.name, error.what()));
        }
    }
}

void Material::SetShader(const Ref<Shader>& newShader) {
    std::vector<Value> kept;
    for (const Shader::Property& property : newShader->Properties()) {
        // Find still looks through the old shader here, so the member may be replaced only after
        // this loop. With no shader yet it returns null, and each property starts from its initial
        // value.
        const Value* old = Find(property.name);
        kept.push_back(old ? *old : Value{property.initial});
    }
    values = std::move(kept);
    shader = newShader;
    shaderName = shader->FullName();
    state = shader->State();
    // Flags are the shader's own, so the same keywords have to be looked up again.
    FindKeywordFlags();
}

void Material::Set(std::string_view property, float number) {
    Set(property, Vec4{number});
}

void Material::Set(std::string_view property, Vec4 vector) {
    if (Value* value = Find(property))
        value->numbers = vector;
}

void Material::Set(std::string_view property, Color color) {
    Set(property, Vec4{color.r, color.g, color.b, color.a});
}

void Material::Set(std::string_view property, const Matrix& matrix) {
    if (Value* value = Find(property))
        value->matrix = matrix;
}

void Material::Set(std::string_view property, const Ref<Texture>& texture) {
    if (Value* value = Find(property))
        value->texture = texture;
}

void Material::SetOffset(std::string_view texture, Vec2 offset) {
    // All four numbers are written at once, so the other half is read first. With scale (2, 2), an
    // offset of (0.5, 0) is stored as (2, 2, 0.5, 0).
    const Vec2 scale = Scale(texture);
    if (const int index = PlacementIndex(texture); index >= 0)
        values[index].numbers = {scale.x, scale.y, offset.x, offset.y};
}

void Material::SetScale(std::string_view texture, Vec2 scale) {
    const Vec2 offset = Offset(texture);
    if (const int index = PlacementIndex(texture); index >= 0)
        values[index].numbers = {scale.x, scale.y, offset.x, offset.y};
}

Vec2 Material::Offset(std::string_view texture) const {
    const int index = PlacementIndex(texture);
    return index < 0 ? Vec2::zero : Vec2{values[index].numbers.z, values[index].numbers.w};
}

Vec2 Material::Scale(std::string_view texture) const {
    const int index = PlacementIndex(texture);
    return index < 0 ? Vec2::one : Vec2{values[index].numbers.x, values[index].numbers.y};
}

void Material::SetKeyword(std::string_view keyword, bool on) {
    // Erasing first keeps a keyword from being listed twice when it is switched on again.
    std::erase(keywords, keyword);
    if (on)
        keywords.emplace_back(keyword);
    FindKeywordFlags();
}

Shader::Flags Material::Flags() const {
    Shader::Flags flags = keywordFlags;
    const std::vector<Shader::Property>& declared = shader->Properties();
    // One index serves both lists, since SetShader makes one value for each declared property.
    for (std::size_t i = 0; i < declared.size(); ++i)
        if (declared[i].flag != 0 && IsSet(values[i], declared[i].kind))
            flags |= declared[i].flag;
    // An additive material gets both flags, blended and additive. The state is public and may
    // change at any time, so this is not cached.
    if (state.blend != Blend::Opaque)
        flags |= shader->Engine().blended;
    if (state.blend == Blend::Additive)
        flags |= shader->Engine().additive;
    return flags;
}

const Material::Value* Material::Find(std::string_view property) const {
    const int index = shader ? shader->IndexOf(property) : -1;
    return index < 0 ? nullptr : &values[index];
}

Material::Value* Material::Find(std::string_view property) {
    // Shares the const lookup. Casting const away is allowed because this object is not const.
    return const_cast<Value*>(std::as_const(*this).Find(property));
}

int Material::PlacementIndex(std::string_view texture) const {
    // A texture's placement is a property of its own: "_MainTex" leads to "_MainTex_ST", with the
    // scale in x and y and the offset in z and w.
    return shader ? shader->IndexOf(std::string(texture) + "_ST") : -1;
}

void Material::ReadProperty(const std::string& property, const Json& json) {
    const int index = shader->IndexOf(property);
    // Set would ignore an unknown name; content that has one is refused instead.
    if (index < 0)
        throw JsonError(fmt::format("the shader {} has no such property", shaderName));
    switch (shader->Properties()[index].kind) {
    case Kind::Float:
        return Set(property, json.As<float>());
    case Kind::Vector:
        // Reading a Color admits both "#FF5A4E" and a list of four numbers; r, g, b and a become
        // x, y, z and w.
        return Set(property, Read<Color>(json));
    case Kind::Matrix:
        // The sixteen numbers are taken in the order in which Matrix lies in memory.
        return Set(property, std::bit_cast<Matrix>(Read<std::array<float, 16>>(json)));
    case Kind::Texture:
        return Set(property, Assets::LoadOrThrow(Assets::KindOf<Texture>(), json.AsText()).As<Texture>());
    }
}

void Material::FindKeywordFlags() {
    keywordFlags = 0;
    if (!shader)
        return;
    for (const std::string& keyword : keywords)
        keywordFlags |= shader->FlagOf(keyword);
}
