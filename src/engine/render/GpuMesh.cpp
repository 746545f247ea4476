/*
 * Puts geometry into OpenGL buffers and records in a vertex array how attributes are read from
 * them. One constructor uploads a `Mesh` once, with its skin if it has one. The other prepares an
 * empty layout for `ColorVertex`, whose contents `Replace` exchanges later. The vertex array must
 * be bound before buffers and attributes are set, as it stores both the index buffer and the
 * attribute sources.
 */
#include "engine/render/GpuMesh.h"

#include "engine/render/DrawList.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshPieces.h"

#include <GLES3/gl3.h>

namespace {

struct Vertex {
    Vec3 position, normal;
    Color32 color;
    Vec2 uv, lightUv;
};

// Channels may be missing or shorter than the positions; `absent` fills the gaps, so every vertex
// is complete.
template<class T>
T ValueAt(const Mesh::Channel<T>& channel, std::size_t index, T absent = {}) {
    return channel && index < channel->size() ? (*channel)[index] : absent;
}

template<class T>
void Store(GLenum target, const GpuObject& buffer, std::span<const T> values, GLenum usage) {
    // The buffer stays bound afterwards, and `Lay` depends on that.
    glBindBuffer(target, buffer.Name());
    glBufferData(target, static_cast<GLsizeiptr>(values.size_bytes()), values.data(), usage);
}

} // namespace

GpuMesh::GpuMesh(const Mesh& mesh) {
    std::vector<Vertex> vertices;
    vertices.reserve(mesh.positions.size());
    for (std::size_t i = 0; i < mesh.positions.size(); ++i)
        vertices.push_back({mesh.positions[i], ValueAt(mesh.normals, i, Vec3::up), ValueAt(mesh.colors, i),
                            ValueAt(mesh.uvs[0], i), ValueAt(mesh.uvs[1], i)});

    // Comes first because the index buffer's binding belongs to the vertex array that is bound at
    // the time.
    Bind();
    Store(GL_ELEMENT_ARRAY_BUFFER, indexBuffer, mesh.Pieces().Indices(), GL_STATIC_DRAW);
    Store<Vertex>(GL_ARRAY_BUFFER, vertexBuffer, vertices, GL_STATIC_DRAW);
    Lay({Attribute::Position, 3, GL_FLOAT, offsetof(Vertex, position)}, sizeof(Vertex));
    Lay({Attribute::Normal, 3, GL_FLOAT, offsetof(Vertex, normal)}, sizeof(Vertex));
    Lay({Attribute::Color, 4, GL_UNSIGNED_BYTE, offsetof(Vertex, color)}, sizeof(Vertex));
    Lay({Attribute::Uv, 2, GL_FLOAT, offsetof(Vertex, uv)}, sizeof(Vertex));
    Lay({Attribute::LightUv, 2, GL_FLOAT, offsetof(Vertex, lightUv)}, sizeof(Vertex));
    // Has to follow the other attributes, since it binds another vertex buffer, from which they
    // would then be read.
    if (mesh.weights)
        StoreSkin(mesh);
}

GpuMesh::GpuMesh() {
    // Binds the layout and the vertex buffer for the attributes below. They stay valid through
    // later calls, which give the same buffers new contents.
    Replace({}, {});
    Lay({Attribute::Position, 3, GL_FLOAT, offsetof(ColorVertex, position)}, sizeof(ColorVertex));
    Lay({Attribute::Color, 4, GL_UNSIGNED_BYTE, offsetof(ColorVertex, color)}, sizeof(ColorVertex));
    Lay({Attribute::Uv, 2, GL_FLOAT, offsetof(ColorVertex, uv)}, sizeof(ColorVertex));
}

void GpuMesh::Replace(std::span<const ColorVertex> vertices, std::span<const std::uint32_t> indices) {
    Bind();
    Store(GL_ELEMENT_ARRAY_BUFFER, indexBuffer, indices, GL_STREAM_DRAW);
    Store(GL_ARRAY_BUFFER, vertexBuffer, vertices, GL_STREAM_DRAW);
}

void GpuMesh::Bind() const {
    glBindVertexArray(layout.Name());
}

void GpuMesh::Lay(const Part& part, std::size_t stride) const {
    const auto place = static_cast<GLuint>(part.attribute);
    glEnableVertexAttribArray(place);
    // Takes its data from the buffer now bound as array buffer. Only colours are normalised, so a
    // byte of 255 reaches the shader as 1, while bone number 7 arrives as 7.
    glVertexAttribPointer(place, part.count, part.type, part.attribute == Attribute::Color,
                          static_cast<GLsizei>(stride), reinterpret_cast<const void*>(part.offset));
}

void GpuMesh::StoreSkin(const Mesh& mesh) {
    std::vector<BoneWeights> skin = *mesh.weights;
    // Works on a copy, brought to one entry for each position so that the shader never reads past
    // the buffer's end.
    skin.resize(mesh.positions.size());
    // The draw list passes on no more than `mostBones` bones, so a higher number would point past
    // their rows. It falls back to bone 0.
    for (BoneWeights& vertex : skin)
        for (std::uint8_t& bone : vertex.bones)
            bone = bone < DrawList::mostBones ? bone : 0;

    // Made only here, so a mesh without weights has no such buffer and leaves both skin attributes
    // switched off.
    skinBuffer = GpuObject(GpuObject::Kind::Buffer);
    Store<BoneWeights>(GL_ARRAY_BUFFER, skinBuffer, skin, GL_STATIC_DRAW);
    Lay({Attribute::Bones, 4, GL_UNSIGNED_BYTE, offsetof(BoneWeights, bones)}, sizeof(BoneWeights));
    Lay({Attribute::Weights, 4, GL_FLOAT, offsetof(BoneWeights, weights)}, sizeof(BoneWeights));
}
