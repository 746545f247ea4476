/*
 * Plays a film by keeping one clock, time, for sound and picture. Play fixes the film and makes
 * its decoder; after that OnFrame moves the voice and the clock on, and ShowFrameOfNow decodes up
 * to the frame that is due and writes it to the texture.
 */
#include "engine/video/VideoPlayer.h"

#include "engine/audio/Sound.h"
#include "engine/describe/Description.h"
#include "engine/program/Program.h"
#include "engine/render/Texture.h"
#include "engine/time/Time.h"
#include "engine/video/Video.h"
#include "engine/video/VideoDecoder.h"

VideoPlayer::VideoPlayer() = default;
VideoPlayer::~VideoPlayer() = default;

void VideoPlayer::Describe(Description<VideoPlayer>& d) {
    d.Field("clip", &VideoPlayer::clip);
    d.Field("volume", &VideoPlayer::volume);
    d.Field("ended", &VideoPlayer::ended);
    d.Method("Play", &VideoPlayer::Play);
}

void VideoPlayer::Play() {
    film = clip;
    Rewind();
    // The size comes from the decoder, so Rewind has to run first.
    if (!picture || picture->Width() != decoder->Width() || picture->Height() != decoder->Height())
        picture = Texture::Create(decoder->Width(), decoder->Height());
    playing = true;
    SetTime(0);
}

float VideoPlayer::Length() const {
    return clip ? clip->Length() : 0;
}

void VideoPlayer::SetTime(float seconds) {
    if (!film)
        return;
    time = Clamp(seconds, 0.0f, film->Length());
    soundTrack = Voice(film->sound, time);
    ShowFrameOfNow();
}

void VideoPlayer::OnFrame() {
    if (!playing)
        return;
    soundTrack.Advance(Time::RealDelta(), {.volume = volume});
    // Capping at the length lets the comparison below be exact.
    time = std::min(time + Time::RealDelta(), film->Length());
    ShowFrameOfNow();
    if (time == film->Length()) {
        playing = false;
        soundTrack = Voice();
        // Raised last, so that a listener may call Play without its new state being reset here.
        ended.Raise();
    }
}

void VideoPlayer::Rewind() {
    decoder = std::make_unique<VideoDecoder>(film->headers);
    framesDecoded = 0;
}

void VideoPlayer::ShowFrameOfNow() {
    // Counts frames, not an index: at 25 frames a second, 1 s makes 26 due. At the very end the
    // cap applies.
    const int due = std::min(FloorToInt(time * film->framesPerSecond) + 1, static_cast<int>(film->frames.size()));
    if (due == framesDecoded || !Program::IsDrawn())
        return;
    // A decoder can't go back, so an earlier frame is reached from the first one.
    if (due < framesDecoded)
        Rewind();
    while (framesDecoded < due)
        decoder->Decode(film->frames[framesDecoded++]);
    picture->Write(0, 0, decoder->Width(), decoder->Height(), decoder->Pixels());
}
