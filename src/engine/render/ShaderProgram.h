#pragma once

#include "engine/render/GpuObject.h"
#include "engine/render/Shader.h"

#include <span>

/// Where "Common.inc" expects the parts of a vertex.
enum class Attribute { Position, Normal, Color, Uv, LightUv, Bones, Weights };

/// One compiled form of a shader, with the places of its uniforms; -1 for those that it doesn't use.
class ShaderProgram {
public:
    static constexpr int viewBinding = 0;
    /// The units before it are for the texture properties, in their order.
    static constexpr int cameraDepthUnit = 15;

    int toWorld = -1, normalToWorld = -1, lightMapPlace = -1, sunShare = -1, density = -1, bones = -1;
    std::vector<int> properties;

    /// Throws what the compiler says.
    ShaderProgram(const std::string& code, std::span<const Shader::Property> declared);

    unsigned Name() const { return program.Name(); }

private:
    void Compile(unsigned stage, const std::string& code) const;
    void Link() const;
    void FindUniforms(std::span<const Shader::Property> declared);

    GpuObject program{GpuObject::Kind::Program};
};
