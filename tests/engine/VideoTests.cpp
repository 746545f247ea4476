#include "engine/assets/Assets.h"
#include "engine/time/Time.h"
#include "engine/video/Video.h"
#include "engine/video/VideoDecoder.h"
#include "engine/video/VideoPlayer.h"
#include "support/EngineTest.h"

#include <theora/theoraenc.h>

namespace {

constexpr int side = 16;

/// Half a second at ten frames a second: red above, and below a grey that gets lighter with every frame.
std::string MakeFilm() {
    th_info info;
    th_info_init(&info);
    info.frame_width = info.frame_height = info.pic_width = info.pic_height = side;
    info.pixel_fmt = TH_PF_444;
    info.fps_numerator = 10;
    info.fps_denominator = 1;
    info.quality = 63;
    th_enc_ctx* encoder = th_encode_alloc(&info);
    th_comment comment;
    th_comment_init(&comment);
    ogg_stream_state stream;
    ogg_stream_init(&stream, 1);

    ogg_packet packet;
    while (th_encode_flushheader(encoder, &comment, &packet) > 0)
        ogg_stream_packetin(&stream, &packet);
    for (int frame = 0; frame < 5; ++frame) {
        const int above[] = {81, 90, 240}, below[] = {16 + frame * 50, 128, 128};
        std::uint8_t samples[3][side * side];
        th_ycbcr_buffer planes;
        for (int plane = 0; plane < 3; ++plane) {
            for (int i = 0; i < side * side; ++i)
                samples[plane][i] = static_cast<std::uint8_t>((i < side * side / 2 ? above : below)[plane]);
            planes[plane] = {side, side, side, samples[plane]};
        }
        th_encode_ycbcr_in(encoder, planes);
        th_encode_packetout(encoder, frame == 4, &packet);
        ogg_stream_packetin(&stream, &packet);
    }

    std::string file;
    for (ogg_page page; ogg_stream_flush(&stream, &page) != 0;)
        file.append(page.header, page.header + page.header_len).append(page.body, page.body + page.body_len);
    ogg_stream_clear(&stream);
    th_comment_clear(&comment);
    th_encode_free(encoder);
    return file;
}

struct Films : EngineTest {
    Films() : EngineTest(Drawn(64, 64)) { WriteContent("Film.ogv", MakeFilm()); }
};

} // namespace

TEST_F(Films, AreDecodedUprightAndInColour) {
    const Ref<Video> film = Assets::Load<Video>("Film.ogv");
    VideoDecoder decoder(film->headers);
    for (int frame = 0; frame < 3; ++frame)
        decoder.Decode(film->frames[frame]);
    EXPECT_NEAR(decoder.Pixels().front().g, 116, 5);
    EXPECT_NEAR(decoder.Pixels().back().r, 255, 5);
    EXPECT_NEAR(decoder.Pixels().back().g, 0, 5);
}

TEST_F(Films, PlayInRealTimeAndEndOnce) {
    const Ref<VideoPlayer> player = Make<VideoPlayer>();
    int endings = 0;
    player->ended.Add(this, [&] { ++endings; });
    player->clip = Assets::Load<Video>("Film.ogv");
    Time::scale = 0;
    player->Play();
    Frames(20);
    player->SetTime(0.1f);
    Frames(19);
    EXPECT_EQ(endings, 0);
    Frames(10);
    EXPECT_EQ(endings, 1);
    EXPECT_TRUE(player->Picture());
}

TEST_F(Films, AFileOfAnotherKindIsRefused) {
    EXPECT_FALSE(Assets::Load<Video>("Sounds/Boost.ogg"));
    EXPECT_THAT(TakeErrors(), testing::ElementsAre("Sounds/Boost.ogg: it is no Theora film"));
}
