/*
 * Makes and deletes graphics objects through a pair of functions chosen by kind. The constructor
 * stamps the name with the current context's number, and the destructor deletes only while that
 * number still holds. Moving leaves 0 behind, so a name has one owner.
 */
#include "engine/render/GpuObject.h"

#include <GLES3/gl3.h>

#include <utility>

namespace {

struct Calls {
    void (*make)(GLsizei count, GLuint* names);
    void (*drop)(GLsizei count, const GLuint* names);
};

Calls CallsFor(GpuObject::Kind kind) {
    switch (kind) {
    case GpuObject::Kind::Texture:
        return {glGenTextures, glDeleteTextures};
    case GpuObject::Kind::Buffer:
        return {glGenBuffers, glDeleteBuffers};
    case GpuObject::Kind::VertexArray:
        return {glGenVertexArrays, glDeleteVertexArrays};
    case GpuObject::Kind::FrameBuffer:
        return {glGenFramebuffers, glDeleteFramebuffers};
    case GpuObject::Kind::RenderBuffer:
        return {glGenRenderbuffers, glDeleteRenderbuffers};
    case GpuObject::Kind::Sampler:
        return {glGenSamplers, glDeleteSamplers};
    case GpuObject::Kind::Program:
        return {[](GLsizei, GLuint* name) { *name = glCreateProgram(); },
                [](GLsizei, const GLuint* name) { glDeleteProgram(*name); }};
    }
    std::unreachable();
}

} // namespace

GpuObject::GpuObject(Kind kind) : kind(kind), context(currentContext) {
    CallsFor(kind).make(1, &name);
}

GpuObject::GpuObject(GpuObject&& other) noexcept
    : kind(other.kind), name(std::exchange(other.name, 0)), context(other.context) {}

// An lvalue arrives here as an empty copy, so assigning from one empties this object. The old name
// goes when the parameter is destroyed.
GpuObject& GpuObject::operator=(GpuObject other) noexcept {
    std::swap(kind, other.kind);
    std::swap(name, other.name);
    std::swap(context, other.context);
    return *this;
}

GpuObject::~GpuObject() {
    // A new context may have given the same number to another object, so a name from a forgotten
    // context must not be deleted.
    if (*this)
        CallsFor(kind).drop(1, &name);
}
