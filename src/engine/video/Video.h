#pragma once

#include "engine/assets/Asset.h"
#include "engine/base/Bytes.h"

class Sound;

/// A film, from an Ogg Theora file NAME.ogv. Its sound, if it has one, is the file NAME.ogg beside it.
class Video : public Asset {
public:
    static Ref<Video> Import(const std::string& path);

    float Length() const { return static_cast<float>(frames.size()) / framesPerSecond; }

    std::vector<Bytes> headers;
    /// Still encoded.
    std::vector<Bytes> frames;
    float framesPerSecond = 1;
    Ref<Sound> sound;
};
