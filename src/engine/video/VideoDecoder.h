#pragma once

#include "engine/base/Bytes.h"
#include "engine/math/Color.h"

#include <theora/theoradec.h>

/// Turns the frames of a `Video` into pixels. Each frame builds on those before it, so all have to be given in order.
class VideoDecoder {
public:
    /// Throws if these are not the headers of a film.
    explicit VideoDecoder(std::span<const Bytes> headers);
    VideoDecoder(const VideoDecoder&) = delete;
    ~VideoDecoder();

    int Width() const { return static_cast<int>(info.pic_width); }
    int Height() const { return static_cast<int>(info.pic_height); }
    float FramesPerSecond() const;

    void Decode(const Bytes& frame);
    /// The latest frame, its lowest row first.
    std::span<const Color32> Pixels();

private:
    th_info info;
    th_dec_ctx* context = nullptr;
    std::vector<Color32> pixels;
};
