#pragma once

#include "engine/render/GpuObject.h"
#include "engine/render/ShaderProgram.h"

class Mesh;
struct ColorVertex;

/// Vertices and indices as the graphics library holds them.
class GpuMesh {
public:
    /// The indices are those of the mesh's pieces.
    explicit GpuMesh(const Mesh& mesh);
    /// For geometry that changes with each frame.
    GpuMesh();

    void Replace(std::span<const ColorVertex> vertices, std::span<const std::uint32_t> indices);
    bool IsStored() const { return static_cast<bool>(layout); }
    void Bind() const;

private:
    struct Part {
        Attribute attribute;
        int count;
        unsigned type;
        std::size_t offset;
    };

    void Lay(const Part& part, std::size_t stride) const;
    void StoreSkin(const Mesh& mesh);

    GpuObject layout{GpuObject::Kind::VertexArray};
    GpuObject vertexBuffer{GpuObject::Kind::Buffer};
    GpuObject indexBuffer{GpuObject::Kind::Buffer};
    GpuObject skinBuffer;
};
