#pragma once
#include "engine/math/Rotation.h"
#include <array>
#include <stdexcept>

namespace Engine {
// 4 x 4, its elements numbered column by column. All zeros when new.
struct Matrix {
    std::array<float, 16> elements{};
    static const Matrix Identity;

    static Matrix Pose(Vec3 position, Rotation rotation, Vec3 scale = Vec3::One);
    // What a camera that looks along +z sees, onto -1 to 1 in x, y and z. The angle is the vertical one, in degrees.
    static Matrix Perspective(float angle, float aspect, float near, float far);
    static Matrix Orthographic(float left, float right, float bottom, float top, float near, float far);

    constexpr float& operator()(int row, int column) { return elements[static_cast<std::size_t>(column * 4 + row)]; }

    constexpr float operator()(int row, int column) const {
        return elements[static_cast<std::size_t>(column * 4 + row)];
    }

    // Both throw unless the index is from 0 to 3.
    constexpr Vec4 Column(int i) const {
        CheckIndex(i);
        return {(*this)(0, i), (*this)(1, i), (*this)(2, i), (*this)(3, i)};
    }

    constexpr Vec4 Row(int i) const {
        CheckIndex(i);
        return {(*this)(i, 0), (*this)(i, 1), (*this)(i, 2), (*this)(i, 3)};
    }

    Matrix Inverse() const;                // all zeros when there is none
    Vec3 Point(Vec3 point) const;          // of a matrix without perspective
    Vec3 Direction(Vec3 direction) const;  // without the shift
    Vec3 ProjectedPoint(Vec3 point) const; // divided by the depth
    constexpr bool operator==(const Matrix&) const = default;

    DESCRIBE(Matrix, (), elements, Pose, Inverse, Point, Direction, ProjectedPoint, Column, Row)

  private:
    static constexpr void CheckIndex(int i) {
        if (i < 0 || i > 3) throw std::out_of_range("a matrix has rows and columns from 0 to 3");
    }
};

inline constexpr Matrix Matrix::Identity{{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1}};

Vec4 operator*(const Matrix& m, Vec4 v);
Matrix operator*(const Matrix& a, const Matrix& b);
} // namespace Engine
