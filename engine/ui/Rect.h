#pragma once

#include "base/Math.h"

namespace Zuvo
{

/// A box in panel units or pixels, y down.
struct Rect
{
    float X = 0.0f, Y = 0.0f, Width = 0.0f, Height = 0.0f;

    constexpr bool operator==(const Rect&) const = default;

    float Right() const { return X + Width; }
    float Bottom() const { return Y + Height; }
    Vec2 Min() const { return {X, Y}; }
    Vec2 Max() const { return {X + Width, Y + Height}; }
    Vec2 Size() const { return {Width, Height}; }
    Vec2 Center() const { return {X + Width * 0.5f, Y + Height * 0.5f}; }
    bool IsEmpty() const { return Width <= 0.0f || Height <= 0.0f; }
    bool Contains(const Vec2& p) const { return p.x >= X && p.y >= Y && p.x < X + Width && p.y < Y + Height; }
    bool Intersects(const Rect& r) const { return r.X < Right() && r.Right() > X && r.Y < Bottom() && r.Bottom() > Y; }
    Rect Intersection(const Rect& r) const
    {
        const Vec2 min = glm::max(Min(), r.Min()), max = glm::max(min, glm::min(Max(), r.Max()));
        return FromCorners(min, max);
    }

    static Rect FromCorners(const Vec2& min, const Vec2& max) { return {min.x, min.y, max.x - min.x, max.y - min.y}; }
};

/// Moves, turns and stretches points on a plane: p' = X · p.x + Y · p.y + Origin.
struct Transform2D
{
    Vec2 X{1.0f, 0.0f};
    Vec2 Y{0.0f, 1.0f};
    Vec2 Origin{0.0f, 0.0f};

    Vec2 operator*(const Vec2& p) const { return X * p.x + Y * p.y + Origin; }
    Transform2D operator*(const Transform2D& inner) const
    {
        return {X * inner.X.x + Y * inner.X.y, X * inner.Y.x + Y * inner.Y.y, *this * inner.Origin};
    }
    Transform2D Moved(const Vec2& by) const { return {X, Y, *this * by}; }

    /// Sides stay level and upright.
    bool IsStraight() const { return X.y == 0.0f && Y.x == 0.0f && X.x > 0.0f && Y.y > 0.0f; }
    /// Flattened to a line or a point: nothing of it can be seen or hit.
    bool IsFlat() const { return std::abs(X.x * Y.y - X.y * Y.x) < 1e-8f; }

    /// Not for flat ones.
    Transform2D Inverse() const
    {
        const float f = 1.0f / (X.x * Y.y - X.y * Y.x);
        const Vec2 x{Y.y * f, -X.y * f}, y{-Y.x * f, X.x * f};
        return {x, y, -(x * Origin.x + y * Origin.y)};
    }

    /// The upright box around a box that went through it.
    Rect Around(const Rect& r) const
    {
        if (IsStraight())
            return Rect::FromCorners(*this * r.Min(), *this * r.Max());
        const Vec2 a = *this * r.Min(), b = *this * Vec2(r.Right(), r.Y), c = *this * r.Max(), d = *this * Vec2(r.X, r.Bottom());
        return Rect::FromCorners(glm::min(glm::min(a, b), glm::min(c, d)), glm::max(glm::max(a, b), glm::max(c, d)));
    }
};

}
