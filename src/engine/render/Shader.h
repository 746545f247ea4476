#pragma once

#include "engine/assets/Asset.h"
#include "engine/math/Matrix.h"
#include "engine/render/DrawState.h"

#include <map>
#include <memory>
#include <vector>

class ShaderProgram;

/// A file content/Shaders/NAME.glsl: GLSL ES 3.0 for both stages (`#ifdef VERTEX` ... `#else`), and these lines:
///
///     #include "Common.inc"                   a file of that folder
///     #pragma blend Alpha                     also cull, depthWrite, depthTest and queue; see `DrawState`
///     property vec4 _Color = (1, 1, 1, 1);    a uniform that materials set: float, vec4, mat4 or sampler2D
///
/// It is compiled once for each combination of the words that its `#if` lines test: a material's keywords,
/// HAS_Name for a property _Name that is neither empty nor zero, and the engine's own, which `EngineFlags` lists.
class Shader : public Asset {
public:
    /// One bit for each tested word.
    using Flags = std::uint32_t;

    struct Property {
        enum class Kind { Float, Vector, Matrix, Texture };

        std::string name;
        Kind kind = Kind::Float;
        Vec4 initial;
        Flags flag = 0;
    };

    struct EngineFlags {
        Flags skinned = 0, fourBones = 0, oneBone = 0, normals = 0, blended = 0, additive = 0, sparse = 0;
    };

    Shader();
    ~Shader() override;

    static Ref<Shader> Import(const std::string& path);
    /// By its path below content/Shaders, without the extension. Empty if there is none.
    static Ref<Shader> Find(std::string_view fullName);

    const std::string& FullName() const { return fullName; }
    const DrawState& State() const { return state; }
    const std::vector<Property>& Properties() const { return properties; }
    /// -1 if there is none of that name.
    int IndexOf(std::string_view propertyName) const;
    int MainTextureIndex() const { return mainTextureIndex; }
    int LightMapIndex() const { return lightMapIndex; }

    /// 0 for a word that the shader doesn't test.
    Flags FlagOf(std::string_view word) const;
    const EngineFlags& Engine() const { return engineFlags; }
    /// Compiled on first use. Empty, with one line in the log, if that fails.
    ShaderProgram* Program(Flags flags);

private:
    void ReadFile(const std::string& filePath, int depth);
    void ReadPragma(std::string_view line);
    void ReadProperty(std::string_view line);
    void NoteTestedWords(std::string_view line);
    void LookUpFlags();

    std::string fullName;
    std::string code;
    DrawState state;
    std::vector<Property> properties;
    std::vector<std::string> testedWords;
    EngineFlags engineFlags;
    int mainTextureIndex = -1;
    int lightMapIndex = -1;
    std::map<Flags, std::unique_ptr<ShaderProgram>> programs;
};
