#include "engine/render/Picture.h"

#include "engine/base/Files.h"
#include "engine/base/Log.h"

#include <stb_image.h>
#include <stb_image_write.h>

#include <algorithm>
#include <memory>
#include <stdexcept>

namespace {

[[noreturn]] void ThrowUnreadable() {
    throw std::runtime_error(fmt::format("not a picture that can be read ({})", stbi_failure_reason()));
}

} // namespace

Picture Picture::Decode(std::span<const std::uint8_t> file) {
    Picture picture;
    const std::unique_ptr<stbi_uc, decltype(&stbi_image_free)> decoded(
        stbi_load_from_memory(file.data(), static_cast<int>(file.size()), &picture.width, &picture.height, nullptr, 4),
        stbi_image_free);
    if (!decoded)
        ThrowUnreadable();

    const std::size_t width = picture.width;
    picture.pixels.reserve(width * picture.height);
    for (int row = picture.height - 1; row >= 0; --row) {
        const Color32* first = reinterpret_cast<const Color32*>(decoded.get()) + row * width;
        picture.pixels.insert(picture.pixels.end(), first, first + width);
    }
    return picture;
}

std::pair<int, int> Picture::SizeOf(std::span<const std::uint8_t> file) {
    int width = 0, height = 0;
    if (!stbi_info_from_memory(file.data(), static_cast<int>(file.size()), &width, &height, nullptr))
        ThrowUnreadable();
    return {width, height};
}

Picture Picture::Halved() const {
    Picture half{std::max(width / 2, 1), std::max(height / 2, 1)};
    half.pixels.resize(static_cast<std::size_t>(half.width) * half.height);
    const int toRight = width > 1 ? 1 : 0, toAbove = height > 1 ? width : 0;
    Color32* mean = half.pixels.data();
    for (int y = 0; y < half.height; ++y) {
        const Color32* corner = &pixels.at(static_cast<std::size_t>(2 * y) * width);
        for (int x = 0; x < half.width; ++x, ++mean, corner += 2 * toRight) {
            for (const auto channel : {&Color32::r, &Color32::g, &Color32::b, &Color32::a}) {
                const int sum = corner[0].*channel + corner[toRight].*channel + corner[toAbove].*channel +
                                corner[toAbove + toRight].*channel;
                mean->*channel = static_cast<std::uint8_t>((sum + 2) / 4);
            }
        }
    }
    return half;
}

bool Picture::SavePng(const std::string& path) const {
    Bytes fromTop;
    fromTop.reserve(pixels.size() * 3);
    for (int y = height - 1; y >= 0; --y) {
        for (int x = 0; x < width; ++x) {
            const Color32 pixel = At(x, y);
            fromTop.insert(fromTop.end(), {pixel.r, pixel.g, pixel.b});
        }
    }

    std::string file;
    const auto append = [](void* to, void* bytes, int count) {
        static_cast<std::string*>(to)->append(static_cast<const char*>(bytes), count);
    };
    if (stbi_write_png_to_func(append, &file, width, height, 3, fromTop.data(), width * 3) && Files::Write(path, file))
        return true;
    Log::Error(fmt::format("The picture can't be written to {}", path));
    return false;
}
