/*
 * Keeps the frame buffers that cameras draw on and moves their contents between them. Drawing goes
 * to the multisampled frame buffer if there is one, else to `front`; reading and showing take
 * `front`. So with several samples Finish must run between drawing and reading. Many steps act on
 * whichever frame buffer is bound at that moment, which makes the order of calls matter.
 */
#include "engine/render/Surface.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <bit>

namespace {

/// Software draws each level as a frame of its own and waits for its threads, and the smallest levels would only run
/// the cells of an atlas into each other.
int MipmapLevels(int width, int height) {
    // Halves down to a longer side of 64. A side of 256 gives 256 / 64 = 4, whose bit width is 3:
    // levels of 256, 128 and 64. Anything below 128 gets one level.
    constexpr int smallestSide = 64;
    return std::bit_width(static_cast<unsigned>(std::max({width, height, smallestSide}) / smallestSide));
}

} // namespace

Surface::Surface(const Format& format) : format(format) {
    if (format.depth)
        depth = MakeRenderBuffer(GL_DEPTH_COMPONENT24);
    if (format.filtered) {
        back = MakeSide(GL_RGBA8, GL_COLOR_ATTACHMENT0);
        // MakeSide leaves its frame buffer bound, and AttachDepth acts on the bound one. This has
        // to come before `front` is made, so that both sides share one depth buffer.
        AttachDepth();
    }
    front = MakeSide(GL_RGBA8, GL_COLOR_ATTACHMENT0, format.mipmaps ? MipmapLevels(format.width, format.height) : 1);
    if (format.samples > 1) {
        sampledColors = MakeRenderBuffer(GL_RGBA8);
        sampledFrameBuffer = GpuObject(GpuObject::Kind::FrameBuffer);
        glBindFramebuffer(GL_FRAMEBUFFER, sampledFrameBuffer.Name());
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, sampledColors.Name());
    }
    // The frame buffer bound last is the one that Bind will choose, multisampled or `front`, so
    // depth and the clearing go there.
    AttachDepth();
    glClearColor(0, 0, 0, 0);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
}

void Surface::Bind() const {
    glBindFramebuffer(GL_FRAMEBUFFER, DrawnFrameBuffer());
}

unsigned Surface::TurnOver() {
    std::swap(front, back);
    Bind();
    return back.texture.Name();
}

// The copy's texture is made on the first call and filled anew on each. Copy changes both frame
// buffer bindings, hence the Bind before returning.
unsigned Surface::CopyDepth() {
    if (!depthCopy.texture) {
        depthCopy = MakeSide(GL_DEPTH_COMPONENT24, GL_DEPTH_ATTACHMENT);
        // OpenGL 3.3 counts a frame buffer as incomplete that would draw or read colours and has none.
        constexpr GLenum none = GL_NONE;
        glDrawBuffers(1, &none);
        glReadBuffer(none);
    }
    Copy(depthCopy.frameBuffer.Name(), GL_DEPTH_BUFFER_BIT);
    Bind();
    return depthCopy.texture.Name();
}

// Samples are resolved first, because the mipmaps are made from the front texture's largest level
// and would otherwise show older colours. Resolving leaves `front` bound for drawing, so call Bind
// before drawing more.
void Surface::Finish() const {
    if (sampledFrameBuffer)
        Copy(front.frameBuffer.Name(), GL_COLOR_BUFFER_BIT);
    if (format.mipmaps) {
        glBindTexture(GL_TEXTURE_2D, front.texture.Name());
        glGenerateMipmap(GL_TEXTURE_2D);
    }
}

Picture Surface::Read() const {
    Picture picture{format.width, format.height};
    picture.pixels.resize(static_cast<std::size_t>(format.width) * format.height);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, front.frameBuffer.Name());
    glReadPixels(0, 0, format.width, format.height, GL_RGBA, GL_UNSIGNED_BYTE, picture.pixels.data());
    return picture;
}

void Surface::ShowOn(const Surface& other) const {
    StretchOver(other.front.frameBuffer.Name(), other.format.width, other.format.height);
}

void Surface::StretchOver(unsigned frameBuffer, int width, int height) const {
    const bool stretched = width != format.width || height != format.height;
    glBindFramebuffer(GL_READ_FRAMEBUFFER, front.frameBuffer.Name());
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, frameBuffer);
    glBlitFramebuffer(0, 0, format.width, format.height, 0, 0, width, height, GL_COLOR_BUFFER_BIT,
                      stretched ? GL_LINEAR : GL_NEAREST);
}

Surface::Side Surface::MakeSide(unsigned storage, unsigned attachment, int levels) const {
    Side side{GpuObject(GpuObject::Kind::Texture), GpuObject(GpuObject::Kind::FrameBuffer)};
    glBindTexture(GL_TEXTURE_2D, side.texture.Name());
    glTexStorage2D(GL_TEXTURE_2D, levels, storage, format.width, format.height);
    // The only filter under which depth can be read; colours are read through samplers that bring their own.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
    glBindFramebuffer(GL_FRAMEBUFFER, side.frameBuffer.Name());
    glFramebufferTexture2D(GL_FRAMEBUFFER, attachment, GL_TEXTURE_2D, side.texture.Name(), 0);
    return side;
}

// A frame buffer's attachments must agree in their number of samples, so colours and depth both
// take it from here. Zero asks for ordinary storage, which matches a texture.
GpuObject Surface::MakeRenderBuffer(unsigned storage) const {
    GpuObject buffer(GpuObject::Kind::RenderBuffer);
    glBindRenderbuffer(GL_RENDERBUFFER, buffer.Name());
    const int samples = format.samples > 1 ? format.samples : 0;
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, storage, format.width, format.height);
    return buffer;
}

void Surface::AttachDepth() const {
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, depth.Name());
}

unsigned Surface::DrawnFrameBuffer() const {
    return (sampledFrameBuffer ? sampledFrameBuffer : front.frameBuffer).Name();
}

// Both rectangles are the same and the filter is nearest, as OpenGL demands for depth and for
// resolving samples.
void Surface::Copy(unsigned to, unsigned what) const {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, DrawnFrameBuffer());
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to);
    glBlitFramebuffer(0, 0, format.width, format.height, 0, 0, format.width, format.height, what, GL_NEAREST);
}
