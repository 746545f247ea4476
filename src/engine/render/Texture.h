#pragma once

#include "engine/assets/Asset.h"
#include "engine/math/Color.h"
#include "engine/math/Vectors.h"
#include "engine/render/GpuObject.h"
#include "engine/time/Routine.h"

#include <functional>
#include <memory>
#include <span>

struct Picture;

/// A picture that shaders read: a PNG or JPEG file, or pixels that the game supplies. Rows and uv count from the
/// bottom. In an unseen run it knows its size and nothing more.
class Texture : public Asset {
public:
    /// `Alpha` has one byte a pixel and reads as white.
    enum class Format { Color, Alpha };

    ~Texture() override;
    /// Reads the size alone. The pixels follow when it is first drawn.
    static Ref<Texture> Import(const std::string& path);
    /// Decodes a large file on a worker. The result tells whether that is done; while it is kept, `Import` takes those
    /// pixels.
    [[nodiscard]] static std::function<bool()> DecodeAhead(const std::string& path);
    /// Frees the memory of all files' pictures that nothing has drawn for so many frames. Each comes back when it is
    /// drawn again.
    static void ReleaseUndrawn(int frames);
    /// Brings them back one by one, before somebody waits for them.
    static Routine BringBack();
    static Ref<Texture> Create(int width, int height, std::span<const Color32> pixels);
    /// Transparent at first.
    static Ref<Texture> Create(int width, int height, Format format = Format::Color);

    int Width() const { return width; }
    int Height() const { return height; }
    Vec2 Size() const { return {static_cast<float>(width), static_cast<float>(height)}; }

    // Replace an area of a created texture: the first for `Color`, the second for `Alpha`.
    void Write(int x, int y, int areaWidth, int areaHeight, std::span<const Color32> pixels);
    void Write(int x, int y, int areaWidth, int areaHeight, std::span<const std::uint8_t> alphas);

    /// The pixels of its file, which is read again on first use. Empty for a created texture.
    const Picture& Source() const;
    /// It may bind another texture in the active unit.
    virtual unsigned GpuName() const;

protected:
    int width = 0;
    int height = 0;

private:
    void Upload(std::span<const Picture> levels) const;
    void Restore() const;
    void CheckArea(int x, int y, int areaWidth, int areaHeight, std::size_t pixelCount, Format given) const;

    Format format = Format::Color;
    mutable GpuObject stored;
    mutable int lastDrawn = 0;
    mutable std::shared_ptr<const Picture> source;
};
