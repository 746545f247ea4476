#include "engine/video/Video.h"

#include "engine/assets/Assets.h"
#include "engine/assets/Content.h"
#include "engine/audio/Sound.h"
#include "engine/video/VideoDecoder.h"

#include <ogg/ogg.h>

#include <algorithm>

namespace {

constexpr std::size_t headerCount = 3;

/// Those of the file's first stream.
std::vector<Bytes> PacketsOf(const Bytes& file) {
    ogg_sync_state sync;
    ogg_sync_init(&sync);
    std::ranges::copy(file, ogg_sync_buffer(&sync, std::ssize(file)));
    ogg_sync_wrote(&sync, std::ssize(file));

    std::vector<Bytes> packets;
    ogg_page page;
    if (ogg_sync_pageout(&sync, &page) == 1) {
        ogg_stream_state stream;
        ogg_stream_init(&stream, ogg_page_serialno(&page));
        do {
            ogg_stream_pagein(&stream, &page);
            for (ogg_packet packet; ogg_stream_packetout(&stream, &packet) == 1;)
                packets.emplace_back(packet.packet, packet.packet + packet.bytes);
        } while (ogg_sync_pageout(&sync, &page) == 1);
        ogg_stream_clear(&stream);
    }
    ogg_sync_clear(&sync);
    return packets;
}

} // namespace

Ref<Video> Video::Import(const std::string& path) {
    const std::string file = Content::Complete(path, {".ogv"});
    const Ref<Video> video = Assets::Make<Video>();
    video->frames = PacketsOf(Content::ReadBytes(file));
    if (video->frames.size() <= headerCount)
        throw std::runtime_error("it is no Ogg file with pictures");
    const auto firstFrame = video->frames.begin() + headerCount;
    video->headers.assign(video->frames.begin(), firstFrame);
    video->frames.erase(video->frames.begin(), firstFrame);
    video->framesPerSecond = VideoDecoder(video->headers).FramesPerSecond();
    if (const std::string soundFile = file.substr(0, file.rfind('.')) + ".ogg"; Content::Exists(soundFile))
        video->sound = Assets::Load<Sound>(soundFile);
    return video;
}
