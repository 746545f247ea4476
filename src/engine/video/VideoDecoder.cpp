/*
 * Feeds Theora packets to libtheora and turns the decoded planes into colours. The constructor
 * reads the header packets into info and makes the context that Decode then feeds, one frame at a
 * time. Pixels converts whatever frame the context holds, using the size and offset from info.
 */
#include "engine/video/VideoDecoder.h"

#include <stdexcept>

namespace {

// The packet only points at the bytes, so they have to outlive its use. ogg_packet wants a
// non-const pointer, hence the cast.
ogg_packet PacketOf(const Bytes& bytes, bool isFirst = false) {
    return {.packet = const_cast<std::uint8_t*>(bytes.data()),
            .bytes = std::ssize(bytes),
            .b_o_s = isFirst,
            .granulepos = -1};
}

/// Films store brightness from 16 to 235, and two colour differences around 128.
Color32 ToColor(float brightness, float blueness, float redness) {
    // Brightness 16 gives 0 and 235 gives 1; a colour difference of 240 gives (240 - 128) / 224 =
    // 0.5.
    const float y = (brightness - 16) / 219, blue = (blueness - 128) / 224, red = (redness - 128) / 224;
    return Color{y + 1.402f * red, y - 0.344f * blue - 0.714f * red, y + 1.772f * blue};
}

} // namespace

VideoDecoder::VideoDecoder(std::span<const Bytes> headers) {
    th_comment comment;
    th_setup_info* setup = nullptr;
    th_info_init(&info);
    th_comment_init(&comment);
    bool understood = true;
    for (const Bytes& header : headers) {
        ogg_packet packet = PacketOf(header, &header == &headers.front());
        understood = understood && th_decode_headerin(&info, &comment, &setup, &packet) > 0;
    }
    // The setup is needed only to make the context, so it is freed right after, whether or not
    // that succeeded.
    if (understood)
        context = th_decode_alloc(&info, setup);
    th_setup_free(setup);
    th_comment_clear(&comment);
    if (!context)
        throw std::runtime_error("it is no Theora film");
}

VideoDecoder::~VideoDecoder() {
    th_decode_free(context);
    th_info_clear(&info);
}

float VideoDecoder::FramesPerSecond() const {
    return static_cast<float>(info.fps_numerator) / static_cast<float>(info.fps_denominator);
}

void VideoDecoder::Decode(const Bytes& frame) {
    const ogg_packet packet = PacketOf(frame);
    th_decode_packetin(context, &packet, nullptr);
}

std::span<const Color32> VideoDecoder::Pixels() {
    th_ycbcr_buffer planes;
    th_decode_ycbcr_out(context, planes);
    pixels.clear();
    for (int row = Height() - 1; row >= 0; --row) {
        for (int column = 0; column < Width(); ++column) {
            // The colour planes may have half as many rows and columns.
            const auto sample = [&](const th_img_plane& plane) -> float {
                // The picture's offset is added before scaling. With an offset of 0 and a plane
                // 160 wide beside a brightness plane of 320, column 10 reads sample 5.
                const int x = (column + static_cast<int>(info.pic_x)) * plane.width / planes[0].width;
                const int y = (row + static_cast<int>(info.pic_y)) * plane.height / planes[0].height;
                return plane.data[std::ptrdiff_t{y} * plane.stride + x];
            };
            pixels.push_back(ToColor(sample(planes[0]), sample(planes[1]), sample(planes[2])));
        }
    }
    // The span points into the member, so the next call overwrites what it shows.
    return pixels;
}
