/*
 * Builds a GL program from one text that serves both stages: it is compiled once with VERTEX
 * defined and once without, then linked, and then asked for the places of its uniforms. That order
 * is fixed, since places exist only after linking. A failure on the way throws the driver's
 * message out of the constructor.
 */
#include "engine/render/ShaderProgram.h"

#include "engine/device/Device.h"
#include "engine/device/GraphicsContext.h"
#include "engine/render/DrawList.h"

#include <GLES3/gl3.h>
#include <fmt/core.h>

#include <algorithm>

namespace {

// GL cuts the message to fit the array, with its closing zero. Line breaks become spaces, so that
// it stays one line in the log.
[[noreturn]] void ThrowLog(void (*getLog)(GLuint, GLsizei, GLsizei*, GLchar*), GLuint name) {
    std::array<char, 600> log{};
    getLog(name, log.size(), nullptr, log.data());
    std::ranges::replace(log, '\n', ' ');
    throw std::runtime_error(log.data());
}

} // namespace

ShaderProgram::ShaderProgram(const std::string& code, std::span<const Shader::Property> declared) {
    const GraphicsContext& graphics = *Device::Graphics();
    // Software has no affordable filter for slanted surfaces, so it takes a sharper mipmap in its place.
    const std::string start = fmt::format("{}#define MOST_BONES {}\n#define SHARPEN {}\n", graphics.ShaderHeader(),
                                          DrawList::mostBones, graphics.IsSoftware() ? "-1.0" : "0.0");
    Compile(GL_VERTEX_SHADER, start + "#define VERTEX\n" + code);
    Compile(GL_FRAGMENT_SHADER, start + code);
    Link();
    FindUniforms(declared);
}

// The shader is marked for deletion before it is compiled, so the throw at the end has nothing of
// its own to clean up.
void ShaderProgram::Compile(unsigned stage, const std::string& code) const {
    const GLuint shader = glCreateShader(stage);
    glAttachShader(Name(), shader);
    glDeleteShader(shader); // It stays for as long as it is attached.
    const char* text = code.c_str();
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    GLint compiled = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &compiled);
    if (!compiled)
        ThrowLog(glGetShaderInfoLog, shader);
}

void ShaderProgram::Link() const {
    glLinkProgram(Name());
    GLint linked = 0;
    glGetProgramiv(Name(), GL_LINK_STATUS, &linked);
    if (!linked)
        ThrowLog(glGetProgramInfoLog, Name());
}

void ShaderProgram::FindUniforms(std::span<const Shader::Property> declared) {
    const auto place = [this](const char* name) { return glGetUniformLocation(Name(), name); };
    // `glUniform1i` acts on the program in use, so this comes first; the program is still in use
    // afterwards. GL ignores a value set at place -1.
    glUseProgram(Name());
    toWorld = place("toWorld");
    normalToWorld = place("normalToWorld");
    lightMapPlace = place("lightMapPlace");
    sunShare = place("sunShare");
    density = place("density");
    bones = place("bones");
    glUniform1i(place("cameraDepth"), cameraDepthUnit);
    // GLSL ES 3.0 can't name a block's binding in its text, so it is set from here.
    if (const GLuint view = glGetUniformBlockIndex(Name(), "View"); view != GL_INVALID_INDEX)
        glUniformBlockBinding(Name(), view, viewBinding);

    int unit = 0;
    for (const Shader::Property& property : declared) {
        // An unused property still adds its -1, which keeps this list in step with the shader's
        // properties. Units go to textures alone: for _Color, _MainTex and _LightMap, the latter
        // two get 0 and 1.
        properties.push_back(place(property.name.c_str()));
        if (property.kind == Shader::Property::Kind::Texture)
            glUniform1i(properties.back(), unit++);
    }
}
