#pragma once

#include "engine/base/Ref.h"

#include <vector>

class Texture;
struct Picture;

/// Softens pictures on the processor. What lies beyond a picture counts as nothing, so its edges fade.
namespace GaussianBlur {

/// Rows of weights that add up to 1.
using Kernel = std::vector<std::vector<float>>;

Kernel CalculateKernel(int size, float sigma);
Picture Blur(const Picture& picture, int kernelSize, float sigma);
/// A new texture, from one that was read from a file.
Ref<Texture> BlurTexture(const Texture& texture, int kernelSize, float sigma);

} // namespace GaussianBlur
