#include "engine/ui/VectorPainter.h"

#include <cstring>
#include <memory>

#include <cairo.h>

namespace Zuvo
{

namespace
{

/// Larger drawings are cut off: nothing on a screen needs them.
constexpr int LargestSide = 4096;

using Surface = std::unique_ptr<cairo_surface_t, void (*)(cairo_surface_t*)>;
using Context = std::unique_ptr<cairo_t, void (*)(cairo_t*)>;

/// A rounded corner: a line to where the circle touches the first side, then round to the second.
void RoundCorner(cairo_t* to, const Vec2& corner, const Vec2& next, float radius)
{
    double x = corner.x, y = corner.y;
    if (cairo_has_current_point(to))
        cairo_get_current_point(to, &x, &y);
    const Vec2 from(static_cast<float>(x), static_cast<float>(y));
    const Vec2 a = Normalize(from - corner), b = Normalize(next - corner);
    const float cross = a.x * b.y - a.y * b.x, cosine = glm::dot(a, b);
    if (std::abs(cross) < 1e-5f || radius <= 0.0f)
    {
        cairo_line_to(to, corner.x, corner.y);
        return;
    }
    const float half = std::acos(std::clamp(cosine, -1.0f, 1.0f)) * 0.5f;
    const Vec2 center = corner + Normalize(a + b) * (radius / std::sin(half));
    const Vec2 start = corner + a * (radius / std::tan(half)) - center, end = corner + b * (radius / std::tan(half)) - center;
    (cross > 0.0f ? cairo_arc_negative : cairo_arc)(to, center.x, center.y, radius, std::atan2(start.y, start.x),
                                                    std::atan2(end.y, end.x));
}

}

void VectorPainter::Add(Step step, std::initializer_list<float> values)
{
    _tape.push_back(static_cast<float>(step));
    _tape.insert(_tape.end(), values);
}

void VectorPainter::Arc(const Vec2& center, float radius, float from, float to, ArcWay way)
{
    Add(way == ArcWay::Clockwise ? Step::Clockwise : Step::CounterClockwise,
        {center.x, center.y, radius, from * DegToRad, to * DegToRad});
}

void VectorPainter::Fill(FillRule rule)
{
    Add(Step::Fill, {FillColor.R, FillColor.G, FillColor.B, FillColor.A, static_cast<float>(rule)});
}

void VectorPainter::Stroke()
{
    Add(Step::Stroke, {StrokeColor.R, StrokeColor.G, StrokeColor.B, StrokeColor.A, LineWidth, static_cast<float>(Cap),
                       static_cast<float>(Join)});
}

uint64_t VectorPainter::Fingerprint() const
{
    uint64_t hash = 14695981039346656037u;
    for (const float value : _tape)
    {
        uint32_t bits;
        std::memcpy(&bits, &value, sizeof(bits));
        hash = (hash ^ bits) * 1099511628211u;
        hash ^= hash >> 32;
    }
    return hash;
}

/// Walks the tape; the canvas decides what filling and stroking does.
template <typename Canvas>
void VectorPainter::Replay(const Canvas& canvas) const
{
    cairo_t* to = canvas.To;
    for (size_t i = 0; i < _tape.size();)
    {
        const float* v = &_tape[i + 1];
        switch (static_cast<Step>(_tape[i]))
        {
        case Step::Begin: cairo_new_path(to); i += 1; break;
        case Step::Move: cairo_move_to(to, v[0], v[1]); i += 3; break;
        case Step::Line: cairo_line_to(to, v[0], v[1]); i += 3; break;
        case Step::Clockwise: cairo_arc(to, v[0], v[1], v[2], v[3], v[4]); i += 6; break;
        case Step::CounterClockwise: cairo_arc_negative(to, v[0], v[1], v[2], v[3], v[4]); i += 6; break;
        case Step::Corner: RoundCorner(to, {v[0], v[1]}, {v[2], v[3]}, v[4]); i += 6; break;
        case Step::Quadratic:
        {
            double x = v[0], y = v[1];
            if (cairo_has_current_point(to))
                cairo_get_current_point(to, &x, &y);
            cairo_curve_to(to, x + (v[0] - x) * 2.0 / 3.0, y + (v[1] - y) * 2.0 / 3.0, v[2] + (v[0] - v[2]) * 2.0 / 3.0,
                           v[3] + (v[1] - v[3]) * 2.0 / 3.0, v[2], v[3]);
            i += 5;
            break;
        }
        case Step::Cubic: cairo_curve_to(to, v[0], v[1], v[2], v[3], v[4], v[5]); i += 7; break;
        case Step::Close: cairo_close_path(to); i += 1; break;
        case Step::Fill:
            cairo_set_source_rgba(to, v[0], v[1], v[2], v[3]);
            cairo_set_fill_rule(to, static_cast<FillRule>(v[4]) == FillRule::EvenOdd ? CAIRO_FILL_RULE_EVEN_ODD
                                                                                     : CAIRO_FILL_RULE_WINDING);
            canvas.Fill();
            i += 6;
            break;
        case Step::Stroke:
            cairo_set_source_rgba(to, v[0], v[1], v[2], v[3]);
            cairo_set_line_width(to, v[4]);
            cairo_set_line_cap(to, static_cast<LineCap>(v[5]) == LineCap::Round ? CAIRO_LINE_CAP_ROUND : CAIRO_LINE_CAP_BUTT);
            cairo_set_line_join(to, static_cast<LineJoin>(v[6]) == LineJoin::Round ? CAIRO_LINE_JOIN_ROUND : CAIRO_LINE_JOIN_MITER);
            canvas.Stroke();
            i += 8;
            break;
        }
    }
}

VectorImage VectorPainter::Render(float pixelsPerUnit) const
{
    // First without pixels, to see how far the ink reaches.
    struct Ruler
    {
        cairo_t* To;
        Vec2& Min;
        Vec2& Max;

        void Fill() const { Grow(cairo_fill_extents); }
        void Stroke() const { Grow(cairo_stroke_extents); }
        void Grow(void (*extents)(cairo_t*, double*, double*, double*, double*)) const
        {
            double x0, y0, x1, y1;
            extents(To, &x0, &y0, &x1, &y1);
            if (x0 == x1 && y0 == y1)
                return;
            Min = glm::min(Min, Vec2(x0, y0));
            Max = glm::max(Max, Vec2(x1, y1));
        }
    };
    struct Brush
    {
        cairo_t* To;

        void Fill() const { cairo_fill_preserve(To); }
        void Stroke() const { cairo_stroke_preserve(To); }
    };

    VectorImage image;
    Vec2 min(1e9f), max(-1e9f);
    {
        const Surface none(cairo_image_surface_create(CAIRO_FORMAT_A8, 0, 0), cairo_surface_destroy);
        const Context measure(cairo_create(none.get()), cairo_destroy);
        Replay(Ruler{measure.get(), min, max});
    }
    if (min.x > max.x)
        return image;
    image.Corner = Int2(glm::floor(min * pixelsPerUnit));
    const Int2 size = glm::min(Int2(glm::ceil(max * pixelsPerUnit)) - image.Corner, Int2(LargestSide));
    if (size.x <= 0 || size.y <= 0)
        return image;

    const Surface surface(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, size.x, size.y), cairo_surface_destroy);
    const Context context(cairo_create(surface.get()), cairo_destroy);
    cairo_translate(context.get(), -image.Corner.x, -image.Corner.y);
    cairo_scale(context.get(), pixelsPerUnit, pixelsPerUnit);
    Replay(Brush{context.get()});
    cairo_surface_flush(surface.get());

    image.Width = size.x;
    image.Height = size.y;
    image.Pixels.reserve(static_cast<size_t>(size.x) * static_cast<size_t>(size.y));
    const unsigned char* rows = cairo_image_surface_get_data(surface.get());
    const int stride = cairo_image_surface_get_stride(surface.get());
    for (int y = 0; y < size.y; ++y)
        for (int x = 0; x < size.x; ++x)
        {
            uint32_t pixel;
            std::memcpy(&pixel, rows + y * stride + x * 4, sizeof(pixel));
            image.Pixels.emplace_back(pixel >> 16 & 255, pixel >> 8 & 255, pixel & 255, pixel >> 24);
        }
    return image;
}

}
