#pragma once

/// Owns one object of the graphics library. It may outlive the context that made it, and then reads as empty.
/// A copy is empty: whatever holds it makes its own.
class GpuObject {
public:
    enum class Kind { Texture, Buffer, VertexArray, FrameBuffer, RenderBuffer, Sampler, Program };

    GpuObject() = default;
    explicit GpuObject(Kind kind);
    GpuObject(const GpuObject&) {}
    GpuObject(GpuObject&& other) noexcept;
    GpuObject& operator=(GpuObject other) noexcept;
    ~GpuObject();

    /// The context is about to go, and takes all objects with it.
    static void ForgetAll() { ++currentContext; }

    explicit operator bool() const { return Name() != 0; }
    unsigned Name() const { return context == currentContext ? name : 0; }

private:
    static inline int currentContext = 1;

    Kind kind = Kind::Texture;
    unsigned name = 0;
    int context = 0;
};
