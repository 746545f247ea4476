/*
 * Loads pictures from files or models, or takes pixels from the game, and keeps them on the GPU
 * with premultiplied alpha. A file's picture is uploaded when GpuName first asks for it, may be
 * freed by ReleaseUndrawn and is read again by Restore. DecodeAhead moves the decoding to a
 * worker; Import and Restore then fetch the result by path through `decodedAhead`. `stored` tells
 * whether the pixels are on the GPU, and it is mutable so that const users can trigger the
 * loading.
 */
#include "engine/render/Texture.h"

#include "engine/assets/Content.h"
#include "engine/base/Log.h"
#include "engine/device/Device.h"
#include "engine/device/GraphicsContext.h"
#include "engine/device/Screen.h"
#include "engine/models/ModelFile.h"
#include "engine/program/Program.h"
#include "engine/render/Picture.h"
#include "engine/time/Time.h"

#include <GLES3/gl3.h>
#include <fmt/core.h>

#include <future>
#include <map>
#include <stdexcept>

namespace {

/// Filtering would else pull the colour of transparent pixels into the rim.
void Premultiply(std::span<Color32> pixels) {
    for (Color32& pixel : pixels) {
        if (pixel.a == 255)
            continue;
        // Adding 127 rounds to the nearest: 150 at alpha 100 gives 15127 / 255 = 59, where plain
        // division would give 58.
        for (std::uint8_t* channel : {&pixel.r, &pixel.g, &pixel.b})
            *channel = static_cast<std::uint8_t>((*channel * pixel.a + 127) / 255);
    }
}

Bytes ReadPictureFile(const std::string& path) {
    if (const std::optional<ModelPart> part = ModelPart::Parse(path))
        return part->File()->Image(part->name);
    return Content::ReadBytes(Content::Complete(path, {".png", ".jpg"}));
}

/// A picture and its halvings, down to one pixel.
using Levels = std::vector<Picture>;

Levels DecodeLevels(const Bytes& file) {
    Levels levels;
    Premultiply(levels.emplace_back(Picture::Decode(file)).pixels);
    while (std::max(levels.back().width, levels.back().height) > 1)
        levels.push_back(levels.back().Halved());
    return levels;
}

// Weak, so that a result lives only as long as the function that DecodeAhead returned. Dropping
// that function early waits for the worker, since a future from std::async does so when it is
// destroyed.
std::map<std::string, std::weak_ptr<std::future<Levels>>> decodedAhead;

// Takes the entry out, so a result is used once. `get` waits if the worker is still busy, and
// throws here what the decoding threw there.
std::optional<Levels> TakeDecodedAhead(const std::string& path) {
    const auto entry = decodedAhead.extract(path);
    const auto ahead = entry ? entry.mapped().lock() : nullptr;
    return ahead ? std::optional(ahead->get()) : std::nullopt;
}

/// Those whose pixels can be read again at little cost. A model's would take the whole file.
std::vector<Texture*> fromFiles;

} // namespace

// `fromFiles` holds plain pointers, which would dangle otherwise. For textures that aren't in it
// this does nothing.
Texture::~Texture() {
    std::erase(fromFiles, this);
}

Ref<Texture> Texture::Import(const std::string& path) {
    const Bytes file = ReadPictureFile(path);
    Ref<Texture> texture = MakeLinked<Texture>();
    std::tie(texture->width, texture->height) = Picture::SizeOf(file);
    if (!Program::IsDrawn())
        return texture;
    // A model's image is uploaded at once and stays out of `fromFiles`, so ReleaseUndrawn never
    // frees it. Another file without a result decoded ahead waits for GpuName.
    if (const std::optional<Levels> ahead = TakeDecodedAhead(path))
        texture->Upload(*ahead);
    else if (ModelPart::Parse(path))
        texture->Upload(DecodeLevels(file));
    if (!ModelPart::Parse(path))
        fromFiles.push_back(texture.Get());
    return texture;
}

// In frame 100 with `frames` at 30, a texture last drawn in frame 69 is freed and one drawn in
// frame 70 stays.
void Texture::ReleaseUndrawn(int frames) {
    for (const Texture* texture : fromFiles)
        if (texture->lastDrawn < Time::Frame() - frames)
            texture->stored = {};
}

Routine Texture::BringBack() {
    // A list of its own, because `fromFiles` may change while the routine waits. For the same
    // reason each texture is tested again after a wait: it may be gone, or drawn and thus
    // restored.
    std::vector<Ref<Texture>> released;
    for (Texture* texture : fromFiles)
        if (!texture->stored)
            released.emplace_back(texture);
    for (const Ref<Texture>& texture : released) {
        if (!texture || texture->stored)
            continue;
        // Must live until Restore has run. It owns the decoded levels, and without it Restore
        // would find nothing and decode again on this thread.
        const std::function<bool()> isDecoded = DecodeAhead(texture->path);
        while (!isDecoded())
            co_await NextFrame();
        if (texture && !texture->stored)
            texture->Restore();
    }
}

unsigned Texture::GpuName() const {
    lastDrawn = Time::Frame();
    if (!stored && !path.empty())
        Restore();
    return stored.Name();
}

void Texture::Restore() const {
    try {
        const std::optional<Levels> ahead = TakeDecodedAhead(path);
        Upload(ahead ? *ahead : DecodeLevels(ReadPictureFile(path)));
    } catch (const std::exception& error) {
        Log::Error(fmt::format("{}: {}", path, error.what()));
        // One pixel stands in for a picture that can't be read. It also fills `stored`, so the
        // failing file isn't tried again at every draw.
        Upload(std::array{Picture{1, 1, {Color32{}}}});
    }
}

std::function<bool()> Texture::DecodeAhead(const std::string& path) {
    if (!Program::IsDrawn())
        return [] { return true; };
    // The file is read on the calling thread, as an argument; the worker only decodes. Once the
    // levels have been taken the future is no longer valid, which the returned function also
    // reports as done.
    const auto levels =
        std::make_shared<std::future<Levels>>(std::async(std::launch::async, DecodeLevels, ReadPictureFile(path)));
    decodedAhead[path] = levels;
    return
        [levels] { return !levels->valid() || levels->wait_for(std::chrono::seconds(0)) == std::future_status::ready; };
}

Ref<Texture> Texture::Create(int width, int height, std::span<const Color32> pixels) {
    Ref<Texture> texture = Create(width, height);
    texture->Write(0, 0, width, height, pixels);
    return texture;
}

Ref<Texture> Texture::Create(int width, int height, Format format) {
    if (width < 1 || height < 1)
        throw std::invalid_argument(fmt::format("a texture can't be {} x {}", width, height));
    Ref<Texture> texture = MakeLinked<Texture>();
    texture->width = width;
    texture->height = height;
    texture->format = format;
    if (!Program::IsDrawn())
        return texture;

    const bool colored = format == Format::Color;
    // New texture storage has undefined contents, so zeros are written to make it transparent.
    const Bytes zeros(static_cast<std::size_t>(width) * height * (colored ? 4 : 1));
    texture->stored = GpuObject(GpuObject::Kind::Texture);
    glBindTexture(GL_TEXTURE_2D, texture->stored.Name());
    glTexStorage2D(GL_TEXTURE_2D, 1, colored ? GL_RGBA8 : GL_R8, width, height);
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, width, height, colored ? GL_RGBA : GL_RED, GL_UNSIGNED_BYTE, zeros.data());
    // The one byte is read as all four channels, which is premultiplied white: 128 gives 128 in
    // red, green, blue and alpha.
    if (!colored)
        for (const GLenum channel : {GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B, GL_TEXTURE_SWIZZLE_A})
            glTexParameteri(GL_TEXTURE_2D, channel, GL_RED);
    return texture;
}

void Texture::Write(int x, int y, int areaWidth, int areaHeight, std::span<const Color32> pixels) {
    // Checked before the test of `stored`, so that a wrong area throws in an unseen run too.
    CheckArea(x, y, areaWidth, areaHeight, pixels.size(), Format::Color);
    if (!stored)
        return;
    std::vector<Color32> premultiplied(pixels.begin(), pixels.end());
    Premultiply(premultiplied);
    glBindTexture(GL_TEXTURE_2D, stored.Name());
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, areaWidth, areaHeight, GL_RGBA, GL_UNSIGNED_BYTE, premultiplied.data());
}

void Texture::Write(int x, int y, int areaWidth, int areaHeight, std::span<const std::uint8_t> alphas) {
    CheckArea(x, y, areaWidth, areaHeight, alphas.size(), Format::Alpha);
    if (!stored)
        return;
    glBindTexture(GL_TEXTURE_2D, stored.Name());
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, areaWidth, areaHeight, GL_RED, GL_UNSIGNED_BYTE, alphas.data());
}

// Decoded once and then kept. These pixels are not premultiplied, unlike those that go to the GPU.
const Picture& Texture::Source() const {
    if (!source)
        source = std::make_shared<Picture>(path.empty() ? Picture{} : Picture::Decode(ReadPictureFile(path)));
    return *source;
}

void Texture::Upload(std::span<const Picture> levels) const {
    // Small pictures save little, and may be tables of colours that would run into each other.
    constexpr int smallSide = 256;
    // With one halving, a longer side of 2048 becomes 1024, and levels above the limit are
    // skipped. The last level stays even if it is too large. `width` and `height` keep the file's
    // size.
    const int wanted = std::max(std::max(width, height) >> Screen::TextureHalvings(), smallSide);
    const int limit = std::min({wanted, Screen::TextureSizeLimit(), Device::Graphics()->LongestTextureSide()});
    while (levels.size() > 1 && std::max(levels[0].width, levels[0].height) > limit)
        levels = levels.subspan(1);
    // Storage from glTexStorage2D can't change its size, so every upload makes a new object.
    stored = GpuObject(GpuObject::Kind::Texture);
    glBindTexture(GL_TEXTURE_2D, stored.Name());
    // Software drawing would render each smaller level as a frame of its own, and wait for its threads every time.
    glTexStorage2D(GL_TEXTURE_2D, static_cast<int>(levels.size()), GL_RGBA8, levels[0].width, levels[0].height);
    for (int level = 0; const Picture& picture : levels)
        glTexSubImage2D(GL_TEXTURE_2D, level++, 0, 0, picture.width, picture.height, GL_RGBA, GL_UNSIGNED_BYTE,
                        picture.pixels.data());
}

// An empty area passes, and so do more pixels than the area needs; fewer throw.
void Texture::CheckArea(int x, int y, int areaWidth, int areaHeight, std::size_t pixelCount, Format given) const {
    const bool inside =
        x >= 0 && y >= 0 && areaWidth >= 0 && areaHeight >= 0 && x + areaWidth <= width && y + areaHeight <= height;
    if (!inside || given != format || pixelCount < static_cast<std::size_t>(areaWidth) * areaHeight)
        throw std::invalid_argument(fmt::format("{} pixels don't fit {} x {} at {}, {} of a texture of {} x {}",
                                                pixelCount, areaWidth, areaHeight, x, y, width, height));
}
