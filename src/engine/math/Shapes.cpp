/*
 * Bounds a moved box without visiting its eight corners.
 */
#include "engine/math/Shapes.h"

#include "engine/math/Matrix.h"

Box Box::Transformed(const Matrix& matrix) const {
    const Vec3 size = Size();
    // Each column's absolute value times the size along it is that edge's extent on the world
    // axes; the three add up.
    return Around(matrix.Point(Centre()), Abs(matrix.columns[0].XYZ()) * size.x +
                                              Abs(matrix.columns[1].XYZ()) * size.y +
                                              Abs(matrix.columns[2].XYZ()) * size.z);
}
