#pragma once

#include <vector>

#include "base/Color.h"
#include "engine/ui/Rect.h"

namespace Zuvo
{

enum class LineCap : uint8_t { Butt, Round };
enum class LineJoin : uint8_t { Miter, Round };
enum class FillRule : uint8_t { NonZero, EvenOdd };
enum class ArcWay : uint8_t { Clockwise, CounterClockwise };

/// Pixels with premultiplied alpha, row 0 at the top.
struct VectorImage
{
    Int2 Corner{0, 0};    ///< From the element's top left corner; what is drawn outside the element counts too.
    int Width = 0;
    int Height = 0;
    std::vector<Color32> Pixels;
};

/// What an element draws itself: shapes in its own space, x right and y down. Degrees grow clockwise from the right. It only
/// writes down what to draw; the same drawing at the same size is turned into pixels once.
class VectorPainter
{
public:
    VectorPainter(const Rect& content, const Color& textColor)
        : FillColor(textColor), StrokeColor(textColor), Content(content), TextColor(textColor)
    {
    }

    // Hold until changed, for this drawing
    Color FillColor;
    Color StrokeColor;
    float LineWidth = 1.0f;
    LineCap Cap = LineCap::Butt;
    LineJoin Join = LineJoin::Miter;

    const Rect Content;       ///< The element's box, inside border and padding.
    const Color TextColor;

    void BeginPath() { Add(Step::Begin); }
    void MoveTo(const Vec2& p) { Add(Step::Move, {p.x, p.y}); }
    void LineTo(const Vec2& p) { Add(Step::Line, {p.x, p.y}); }
    /// A straight line leads to its start.
    void Arc(const Vec2& center, float radius, float from, float to, ArcWay way = ArcWay::Clockwise);
    /// Toward the corner, round it, and on toward the next point.
    void ArcTo(const Vec2& corner, const Vec2& next, float radius)
    {
        Add(Step::Corner, {corner.x, corner.y, next.x, next.y, radius});
    }
    void QuadraticCurveTo(const Vec2& control, const Vec2& p) { Add(Step::Quadratic, {control.x, control.y, p.x, p.y}); }
    void CurveTo(const Vec2& a, const Vec2& b, const Vec2& p) { Add(Step::Cubic, {a.x, a.y, b.x, b.y, p.x, p.y}); }
    void ClosePath() { Add(Step::Close); }
    void Fill(FillRule rule = FillRule::NonZero);
    void Stroke();

    bool IsEmpty() const { return _tape.empty(); }
    /// The same for the same drawing.
    uint64_t Fingerprint() const;
    VectorImage Render(float pixelsPerUnit) const;

private:
    enum class Step : uint8_t
    {
        Begin,
        Move,
        Line,
        Clockwise,
        CounterClockwise,
        Corner,
        Quadratic,
        Cubic,
        Close,
        Fill,
        Stroke
    };

    void Add(Step step, std::initializer_list<float> values = {});
    template <typename Canvas>
    void Replay(const Canvas& canvas) const;

    std::vector<float> _tape;    // each step, followed by its numbers
};

}
