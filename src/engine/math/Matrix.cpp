/*
 * Builds pose and projection matrices, inverts them and applies them to vectors. Vectors are
 * columns, so in a product the right-hand matrix acts first. Points, directions and projected
 * points all go through the same product and differ in the w they bring and in whether the result
 * is divided by w.
 */
#include "engine/math/Matrix.h"
#include "engine/reflect/Register.h"
#include <utility>

namespace Engine {
Matrix Matrix::Pose(Vec3 position, Rotation rotation, Vec3 scale) {
    // The columns are the turned axes, each stretched by its own scale, so scaling happens before
    // turning.
    Vec3 x = rotation * Vec3::Right * scale.x, y = rotation * Vec3::Up * scale.y,
         z = rotation * Vec3::Forward * scale.z;
    return {{x.x, x.y, x.z, 0, y.x, y.y, y.z, 0, z.x, z.y, z.z, 0, position.x, position.y, position.z, 1}};
}

Matrix Matrix::Perspective(float angle, float aspect, float near, float far) {
    float size = 1 / Tan(angle * Degree * 0.5f), depth = far - near;
    // The 1 copies z into w, so dividing by w shrinks distant things. At z = near the third row
    // gives -near, hence -1; at z = far it gives far, hence 1. `near` and `far` must differ.
    return {{size / aspect, 0, 0, 0, 0, size, 0, 0, 0, 0, (far + near) / depth, 1, 0, 0, -2 * far * near / depth, 0}};
}

Matrix Matrix::Orthographic(float left, float right, float bottom, float top, float near, float far) {
    float width = right - left, height = top - bottom, depth = far - near;
    return {{2 / width, 0, 0, 0, 0, 2 / height, 0, 0, 0, 0, 2 / depth, 0, -(right + left) / width,
             -(top + bottom) / height, -(far + near) / depth, 1}};
}

// Gauss and Jordan's way in double, with the largest pivot of each column.
Matrix Matrix::Inverse() const {
    double rows[4][8] = {};
    for (int row = 0; row < 4; ++row) {
        for (int column = 0; column < 4; ++column) rows[row][column] = (*this)(row, column);
        // The right half starts as the identity and takes every row step too; once the left half
        // is the identity, the right half is the inverse.
        rows[row][4 + row] = 1;
    }
    for (int i = 0; i < 4; ++i) {
        // A large pivot keeps rounding errors small, and the swap also gets past a zero on the
        // diagonal.
        int best = i;
        for (int row = i + 1; row < 4; ++row)
            if (__builtin_fabs(rows[row][i]) > __builtin_fabs(rows[best][i])) best = row;
        std::swap(rows[i], rows[best]);
        // Copied, since the division below turns rows[i][i] itself into 1.
        double pivot = rows[i][i];
        // No remaining row has anything in this column, so there is no inverse.
        if (!(pivot != 0)) return {};
        for (double& part : rows[i]) part /= pivot;
        for (int row = 0; row < 4; ++row) {
            // Also a copy: the subtraction clears this very element before the rest of the row is
            // done.
            double factor = rows[row][i];
            if (row == i || factor == 0) continue;
            for (int column = 0; column < 8; ++column) rows[row][column] -= factor * rows[i][column];
        }
    }
    Matrix inverse;
    for (int row = 0; row < 4; ++row)
        for (int column = 0; column < 4; ++column) inverse(row, column) = static_cast<float>(rows[row][4 + column]);
    return inverse;
}

Vec3 Matrix::Point(Vec3 p) const { return (*this * Vec4{p.x, p.y, p.z, 1}).XYZ(); }

// With w = 0 the fourth column, which holds the shift, drops out.
Vec3 Matrix::Direction(Vec3 d) const { return (*this * Vec4{d.x, d.y, d.z, 0}).XYZ(); }

Vec3 Matrix::ProjectedPoint(Vec3 p) const {
    Vec4 projected = *this * Vec4{p.x, p.y, p.z, 1};
    return projected.XYZ() / projected.w;
}

Vec4 operator*(const Matrix& m, Vec4 v) {
    return m.Column(0) * v.x + m.Column(1) * v.y + m.Column(2) * v.z + m.Column(3) * v.w;
}

Matrix operator*(const Matrix& a, const Matrix& b) {
    Matrix product;
    for (int i = 0; i < 4; ++i) {
        // Each column of the product is the matching column of b carried through a.
        Vec4 column = a * b.Column(i);
        product(0, i) = column.x;
        product(1, i) = column.y;
        product(2, i) = column.z;
        product(3, i) = column.w;
    }
    return product;
}

REGISTER(Matrix)
} // namespace Engine
