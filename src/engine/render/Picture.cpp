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
    for (int y = 0; y < half.height; ++y) {
        for (int x = 0; x < half.width; ++x) {
            Color sum = Color::clear;
            for (int corner = 0; corner < 4; ++corner)
                sum = sum + At(std::min(2 * x + corner % 2, width - 1), std::min(2 * y + corner / 2, height - 1));
            half.pixels.emplace_back(sum * 0.25f);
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
