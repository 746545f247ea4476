#pragma once

#include "engine/documents/Json.h"
#include "engine/render/Shader.h"
#include "engine/render/Texture.h"

#include <optional>

/// A shader with values for its properties. In content, where everything may be left out:
///
///     {"type": "Material", "shader": "Standard", "keywords": ["CUTOUT"], "wrap": "Clamp",
///      "properties": {"_Color": "#FF5A4E", "_MainTex": "Textures/Road.png", "_MainTex_ST": [1, 1, 0, 0]},
///      "blend": "Alpha", "cull": "Off", "depthWrite": false, "depthTest": true, "queue": 3000}
///
/// Setting a property that the shader lacks does nothing, and getting it gives nothing.
class Material : public Asset {
public:
    /// Which of the three counts is the shader's to say.
    struct Value {
        Vec4 numbers;
        Matrix matrix{};
        Ref<Texture> texture{};
    };

    Wrap wrap = Wrap::Repeat;
    DrawState state;

    static void Describe(Description<Material>& d);
    static Ref<Material> Import(const std::string& path);
    static Ref<Material> Create(const Ref<Shader>& shader);
    /// A copy with the same name.
    static Ref<Material> Create(const Ref<Material>& original);
    void OnFieldsRead() override;

    const Ref<Shader>& GetShader() const { return shader; }
    /// Takes the new shader's `state`, and keeps the values of the properties that both have.
    void SetShader(const Ref<Shader>& newShader);

    void Set(std::string_view property, float number);
    void Set(std::string_view property, Vec4 vector);
    void Set(std::string_view property, Color color);
    void Set(std::string_view property, const Matrix& matrix);
    void Set(std::string_view property, const Ref<Texture>& texture);
    /// As float, `Vec4`, `Color`, `Matrix` or `Ref<Texture>`.
    template<class T>
    T Get(std::string_view property) const;

    void SetOffset(std::string_view texture, Vec2 offset);
    void SetScale(std::string_view texture, Vec2 scale);
    Vec2 Offset(std::string_view texture) const;
    Vec2 Scale(std::string_view texture) const;
    void SetKeyword(std::string_view keyword, bool on);

    /// In the order of the shader's properties.
    std::span<const Value> Values() const { return values; }
    /// What its keywords, values and blend ask of the shader.
    Shader::Flags Flags() const;

private:
    const Value* Find(std::string_view property) const;
    Value* Find(std::string_view property);
    int PlacementIndex(std::string_view texture) const;
    void ReadProperty(const std::string& property, const Json& json);
    void FindKeywordFlags();

    Ref<Shader> shader;
    std::vector<Value> values;
    std::vector<std::string> keywords;
    Shader::Flags keywordFlags = 0;

    // As the content has them; `OnFieldsRead` applies them.
    std::string shaderName = "Standard";
    Json properties;
    std::optional<Blend> blend;
    std::optional<Cull> cull;
    std::optional<bool> depthWrite, depthTest;
    std::optional<int> queue;
};

template<class T>
T Material::Get(std::string_view property) const {
    const Value* value = Find(property);
    if (!value)
        return T{};
    if constexpr (std::same_as<T, float>)
        return value->numbers.x;
    else if constexpr (std::same_as<T, Matrix>)
        return value->matrix;
    else if constexpr (std::same_as<T, Ref<Texture>>)
        return value->texture;
    else
        return T{value->numbers.x, value->numbers.y, value->numbers.z, value->numbers.w};
}
