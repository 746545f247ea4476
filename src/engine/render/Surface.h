#pragma once

#include "engine/math/Vectors.h"
#include "engine/render/GpuObject.h"
#include "engine/render/Picture.h"

/// Colours and depth that cameras draw on: the screen's picture, or a render texture's.
class Surface {
public:
    struct Format {
        int width = 0;
        int height = 0;
        bool depth = true;
        bool mipmaps = false;
        int samples = 1;
        /// Edges are to be smoothed by a filter, for which it keeps a second picture.
        bool filtered = false;

        bool operator==(const Format&) const = default;
    };

    explicit Surface(const Format& format);

    const Format& GetFormat() const { return format; }
    Vec2 Size() const { return {static_cast<float>(format.width), static_cast<float>(format.height)}; }
    void Bind() const;
    /// Goes on drawing on the second picture, over the same depth. Gives the texture of the first.
    unsigned TurnOver();
    /// A texture with the depth as it is now.
    unsigned CopyDepth();
    /// Makes what was drawn ready to be read.
    void Finish() const;

    unsigned TextureName() const { return front.texture.Name(); }
    Picture Read() const;
    void ShowInWindow(int windowWidth, int windowHeight) const { StretchOver(0, windowWidth, windowHeight); }
    /// `other` must have one sample a pixel.
    void ShowOn(const Surface& other) const;

private:
    struct Side {
        GpuObject texture, frameBuffer;
    };

    Side MakeSide(unsigned storage, unsigned attachment, int levels = 1) const;
    GpuObject MakeRenderBuffer(unsigned storage) const;
    void AttachDepth() const;
    void StretchOver(unsigned frameBuffer, int width, int height) const;
    unsigned DrawnFrameBuffer() const;
    void Copy(unsigned to, unsigned what) const;

    Format format;
    Side front, back, depthCopy;
    GpuObject depth, sampledColors, sampledFrameBuffer;
};
