#pragma once

#include <initializer_list>

#include "engine/ui/VectorPainter.h"

namespace Zuvo::Platform::Icons
{

/// A square of 100 × 100 units, x right and y down, on which every icon is drawn in one colour. Widths are in its units too, ends
/// and corners of lines are round, angles are degrees that grow clockwise from the right.
///
/// `Add…` puts a closed outline into the path that `Begin` started; `FillHoles` leaves empty what lies inside an even number of
/// them. Everything else draws at once.
struct Grid
{
    VectorPainter& P;
    Vec2 O;     ///< Where the corner 0, 0 lies.
    float S;    ///< How large a unit is.
    Color C;

    using Points = std::initializer_list<Vec2>;

    /// The largest square that fits, in the middle.
    static Grid In(const Rect& rect, VectorPainter& painter, const Color& color);
    Vec2 V(float x, float y) const { return O + S * Vec2(x, y); }
    Vec2 V(const Vec2& p) const { return O + S * p; }

    void Line(float w, Points points) const;
    void Fill(Points points) const;
    void Disc(float x, float y, float r) const;
    void Ring(float x, float y, float r, float w) const;
    void Arc(float x, float y, float r, float from, float to, ArcWay way, float w) const;
    void RoundRect(float x0, float y0, float x1, float y1, float r) const;
    void RoundFrame(float x0, float y0, float x1, float y1, float r, float w) const;

    VectorPainter& Begin() const;
    void FillHoles() const { P.Fill(FillRule::EvenOdd); }
    void AddPoly(Points points) const;
    void AddCircle(float x, float y, float r) const;
    void AddEllipse(float x, float y, float rx, float ry) const;
    /// What a line with round ends covers.
    void AddCapsule(float w, const Vec2& from, const Vec2& to) const;
    void AddRoundRect(float x0, float y0, float x1, float y1, float r) const;

private:
    void BeginStroke(float w) const;
    void Follow(Points points) const;
};

}
