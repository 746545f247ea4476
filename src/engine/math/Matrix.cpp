/*
 * Builds transforms and inverts or transposes them through glm, whose matrices have the same
 * column by column layout.
 */
#include "engine/math/Matrix.h"

#include <glm/mat4x4.hpp>
#include <glm/matrix.hpp>

#include <bit>

// The first three columns are the turned axes, each stretched by its scale. The rotation must have
// length 1.
Matrix Matrix::From(Vec3 position, Quat rotation, Vec3 scale) {
    const auto [x, y, z, w] = rotation;
    return {{Vec4{1 - 2 * (y * y + z * z), 2 * (x * y + w * z), 2 * (x * z - w * y), 0} * scale.x,
             Vec4{2 * (x * y - w * z), 1 - 2 * (x * x + z * z), 2 * (y * z + w * x), 0} * scale.y,
             Vec4{2 * (x * z + w * y), 2 * (y * z - w * x), 1 - 2 * (x * x + y * y), 0} * scale.z,
             Vec4{position.x, position.y, position.z, 1}}};
}

Matrix Inverse(const Matrix& matrix) {
    const auto converted = std::bit_cast<glm::mat4>(matrix);
    // Refuses a determinant that is zero, subnormal, infinite or NaN.
    if (!std::isnormal(glm::determinant(converted)))
        return {{{}, {}, {}, {}}};
    return std::bit_cast<Matrix>(glm::inverse(converted));
}

Matrix Transpose(const Matrix& matrix) {
    return std::bit_cast<Matrix>(glm::transpose(std::bit_cast<glm::mat4>(matrix)));
}
