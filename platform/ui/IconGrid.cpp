#include "platform/ui/IconGrid.h"

namespace Zuvo::Platform::Icons
{

Grid Grid::In(const Rect& rect, VectorPainter& painter, const Color& color)
{
    const float scale = std::min(rect.Width, rect.Height) / 100.0f;
    return {painter, rect.Center() - Vec2(50.0f * scale), scale, color};
}

VectorPainter& Grid::Begin() const
{
    P.FillColor = C;
    P.BeginPath();
    return P;
}

void Grid::BeginStroke(float w) const
{
    P.StrokeColor = C;
    P.LineWidth = S * w;
    P.Cap = LineCap::Round;
    P.Join = LineJoin::Round;
    P.BeginPath();
}

void Grid::Follow(Points points) const
{
    for (const Vec2& point : points)
        if (&point == points.begin())
            P.MoveTo(V(point));
        else
            P.LineTo(V(point));
}

void Grid::Line(float w, Points points) const
{
    BeginStroke(w);
    Follow(points);
    P.Stroke();
}

void Grid::Fill(Points points) const
{
    Begin();
    AddPoly(points);
    P.Fill();
}

void Grid::Disc(float x, float y, float r) const
{
    Begin();
    AddCircle(x, y, r);
    P.Fill();
}

void Grid::Ring(float x, float y, float r, float w) const
{
    BeginStroke(w);
    AddCircle(x, y, r);
    P.Stroke();
}

void Grid::Arc(float x, float y, float r, float from, float to, ArcWay way, float w) const
{
    BeginStroke(w);
    P.Arc(V(x, y), S * r, from, to, way);
    P.Stroke();
}

void Grid::RoundRect(float x0, float y0, float x1, float y1, float r) const
{
    Begin();
    AddRoundRect(x0, y0, x1, y1, r);
    P.Fill();
}

void Grid::RoundFrame(float x0, float y0, float x1, float y1, float r, float w) const
{
    BeginStroke(w);
    AddRoundRect(x0, y0, x1, y1, r);
    P.Stroke();
}

void Grid::AddPoly(Points points) const
{
    Follow(points);
    P.ClosePath();
}

void Grid::AddCircle(float x, float y, float r) const
{
    P.MoveTo(V(x + r, y));
    P.Arc(V(x, y), S * r, 0.0f, 180.0f);
    P.Arc(V(x, y), S * r, 180.0f, 360.0f);
    P.ClosePath();
}

void Grid::AddEllipse(float x, float y, float rx, float ry) const
{
    constexpr float K = 0.5523f;    // the handles of a quarter that looks round
    P.MoveTo(V(x + rx, y));
    P.CurveTo(V(x + rx, y + K * ry), V(x + K * rx, y + ry), V(x, y + ry));
    P.CurveTo(V(x - K * rx, y + ry), V(x - rx, y + K * ry), V(x - rx, y));
    P.CurveTo(V(x - rx, y - K * ry), V(x - K * rx, y - ry), V(x, y - ry));
    P.CurveTo(V(x + K * rx, y - ry), V(x + rx, y - K * ry), V(x + rx, y));
    P.ClosePath();
}

void Grid::AddCapsule(float w, const Vec2& from, const Vec2& to) const
{
    const Vec2 d = from == to ? Vec2(1.0f, 0.0f) : Normalize(to - from);
    const float h = w * 0.5f, angle = std::atan2(d.x, -d.y) * RadToDeg;    // of the side
    const Vec2 side = Vec2(-d.y, d.x) * h;
    P.MoveTo(V(from + side));
    P.LineTo(V(to + side));
    P.Arc(V(to), S * h, angle, angle - 180.0f, ArcWay::CounterClockwise);
    P.LineTo(V(from - side));
    P.Arc(V(from), S * h, angle + 180.0f, angle, ArcWay::CounterClockwise);
    P.ClosePath();
}

void Grid::AddRoundRect(float x0, float y0, float x1, float y1, float r) const
{
    P.MoveTo(V(x0 + r, y0));
    P.LineTo(V(x1 - r, y0));
    P.ArcTo(V(x1, y0), V(x1, y0 + r), S * r);
    P.LineTo(V(x1, y1 - r));
    P.ArcTo(V(x1, y1), V(x1 - r, y1), S * r);
    P.LineTo(V(x0 + r, y1));
    P.ArcTo(V(x0, y1), V(x0, y1 - r), S * r);
    P.LineTo(V(x0, y0 + r));
    P.ArcTo(V(x0, y0), V(x0 + r, y0), S * r);
    P.ClosePath();
}

}
