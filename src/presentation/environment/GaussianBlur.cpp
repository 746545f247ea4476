/*
 * Blurs a picture by making each new pixel a weighted sum of the old pixels around it.
 * `BlurTexture` takes the texture's source picture through `Blur`, which works out one kernel and
 * uses it for all pixels. The work for a pixel grows with the square of the kernel's size.
 */
#include "presentation/environment/GaussianBlur.h"

#include "engine/render/Picture.h"
#include "engine/render/Texture.h"

#include <cmath>

namespace GaussianBlur {
namespace {

Color32 BlurredPixel(const Picture& picture, const Kernel& kernel, int x, int y) {
    const int size = static_cast<int>(kernel.size());
    Vec4 sum;
    for (int row = 0; row < size; ++row) {
        for (int column = 0; column < size; ++column) {
            const int fromX = x + size / 2 - column, fromY = y + size / 2 - row;
            // The weights of skipped neighbours are not shared out among the rest. Under a kernel
            // of 3 by 3, a corner pixel gathers just four of the nine weights, so its alpha sinks
            // along with its colour.
            if (fromX < 0 || fromX >= picture.width || fromY < 0 || fromY >= picture.height)
                continue;
            const Color color = picture.At(fromX, fromY);
            const float weight = kernel[row][column];
            sum = {sum.x + color.r * weight, sum.y + color.g * weight, sum.z + color.b * weight,
                   sum.w + color.a * weight};
        }
    }
    return Color32(Color{sum.x, sum.y, sum.z, sum.w});
}

} // namespace

// `sigma` must not be 0, or the middle weight becomes 0 / 0 and the sum spreads that to all the
// others. An odd size has a true middle; a size of 4 reaches two cells to one side and one to the
// other.
Kernel CalculateKernel(int size, float sigma) {
    const int middle = size / 2;
    Kernel kernel(size, std::vector<float>(size));
    float sum = 0;
    for (int row = 0; row < size; ++row) {
        for (int column = 0; column < size; ++column) {
            const int squaredDistance = (row - middle) * (row - middle) + (column - middle) * (column - middle);
            kernel[row][column] = std::exp(static_cast<float>(-squaredDistance) / (2 * sigma * sigma));
            sum += kernel[row][column];
        }
    }
    // For size 3 and sigma 1 the raw weights are 1 in the middle, 0.61 at the sides and 0.37 in
    // the corners, 4.9 together. Divided by that, the middle gets 0.20, and an even area keeps its
    // brightness.
    for (std::vector<float>& row : kernel)
        for (float& weight : row)
            weight /= sum;
    return kernel;
}

Picture Blur(const Picture& picture, int kernelSize, float sigma) {
    const Kernel kernel = CalculateKernel(kernelSize, sigma);
    Picture blurred{picture.width, picture.height, {}};
    // Pixels are appended, so the rows must be the outer loop. They are read from `picture`, never
    // from `blurred`, or the blur would feed on its own results.
    for (int y = 0; y < picture.height; ++y)
        for (int x = 0; x < picture.width; ++x)
            blurred.pixels.push_back(BlurredPixel(picture, kernel, x, y));
    return blurred;
}

Ref<Texture> BlurTexture(const Texture& texture, int kernelSize, float sigma) {
    const Picture blurred = Blur(texture.Source(), kernelSize, sigma);
    return Texture::Create(blurred.width, blurred.height, blurred.pixels);
}

} // namespace GaussianBlur
