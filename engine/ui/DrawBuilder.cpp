/*
 * Walks the element tree depth first and turns boxes, borders, images, drawings and texts into
 * quads, grouped in batches that share a texture and masks. Build sets the clip and the scale and
 * starts Draw, which leaves the element's place and opacity in members for the painting helpers
 * and then visits the children. A helper first calls Use to open or continue a batch, then Quad,
 * which clips and passes vertices to Emit or EmitCut. Regions hold for one age of the atlas only,
 * so cached texts and drawings note theirs, and Build begins again when it changes on the way.
 */
#include "engine/ui/DrawBuilder.h"

#include <cmath>

namespace Zuvo
{

/// What an element's own drawing came to.
struct Element::Painted
{
    // Read only while `Own` is null, and void as soon as `Age` differs from the atlas's.
    Atlas::Drawing Shared;
    std::shared_ptr<Texture> Own;    ///< The texture of a picture that changes all the time: the atlas would fill up with it.
    Int2 OwnCorner{0, 0};
    // Zero until the first painting, so that a new record differs from the place's scale and gets
    // painted.
    float Scale = 0.0f;
    uint32_t Age = 0;
    // Counts paintings for whatever reason: a repaint, another scale or a new atlas. It never goes
    // down, so an element that has moved to its own texture stays there.
    int Times = 0;
};

namespace
{

/// Drawings repainted more often get a texture of their own.
constexpr int SharedPaintings = 12;
/// Below this nothing can be seen.
constexpr float LeastOpacity = 0.002f;
/// Texts and drawings may reach beyond their element: they are skipped only when it is this far out of sight, in units.
constexpr float InkReach = 24.0f;

// Halves go up on both sides of zero: -2.5 becomes -2, where std::round would give -3. So
// distances stay the same when something slides across the origin.
Vec2 Rounded(const Vec2& v) { return {std::floor(v.x + 0.5f), std::floor(v.y + 0.5f)}; }

/// Whole pixels, and never none.
float BorderPixels(float units, float scale) { return units <= 0.0f ? 0.0f : std::max(1.0f, std::floor(units * scale + 0.01f)); }

struct Borders
{
    float Left, Top, Right, Bottom;

    // Each side is rounded down by itself: 1 unit at a scale of 1.5 gives 1 pixel, and 0.3 units
    // at a scale of 1 still give 1. The added 0.01 keeps a product that came out as 2.9999 at 3.
    Borders(const ResolvedStyle& s, float scale)
        : Left(BorderPixels(s.BorderLeft, scale)), Top(BorderPixels(s.BorderTop, scale)), Right(BorderPixels(s.BorderRight, scale)),
          Bottom(BorderPixels(s.BorderBottom, scale))
    {
    }
};

/// In pixels, made smaller together until they fit the box.
Vec4 RadiiOf(const ResolvedStyle& s, const Rect& box, float scale)
{
    Vec4 r = Vec4(s.RadiusTopLeft, s.RadiusTopRight, s.RadiusBottomRight, s.RadiusBottomLeft) * scale;
    // Each side is paired with the two radii that lie on it. With four radii of 30 in a box of 100
    // by 40, the upright sides want 60 of 40, so all four shrink by 2/3 to 20. A side of zero
    // takes every radius to zero.
    const float sides[4][2] = {{box.Width, r.x + r.y}, {box.Height, r.y + r.z}, {box.Width, r.z + r.w}, {box.Height, r.w + r.x}};
    float fit = 1.0f;
    for (const auto& [side, wanted] : sides)
        if (wanted > side)
            fit = std::min(fit, side / wanted);
    r *= fit;
    // Done after shrinking. Callers compare the result with zero to take the plain way for square
    // boxes, and half a pixel of rounding would not be worth a mask.
    for (int i = 0; i < 4; ++i)
        if (r[i] < 0.5f)
            r[i] = 0.0f;
    return r;
}

/// The corners' sizes in whole pixels, from the top left, clockwise. In round boxes of an odd size the second of two gives way.
struct Cells
{
    Vec2 Size[4];

    // `least` is the smallest size of each cell: the border widths for a border, zero for a
    // background.
    Cells(const Rect& box, const Vec4& radii, const Vec2 (&least)[4])
    {
        for (int i = 0; i < 4; ++i)
            Size[i] = glm::max(Vec2(std::ceil(radii[i])), least[i]);
        // Two radii of 10.5 in a box 21 wide round up to 11 each, one too many, so the second gets
        // 10. Were the cells to overlap, a translucent colour would show twice there.
        Size[1].x = std::min(Size[1].x, box.Width - Size[0].x);
        Size[2].x = std::min(Size[2].x, box.Width - Size[3].x);
        Size[2].y = std::min(Size[2].y, box.Height - Size[1].y);
        Size[3].y = std::min(Size[3].y, box.Height - Size[0].y);
    }
    Rect Of(const Rect& box, int i) const
    {
        return {i == 1 || i == 2 ? box.Right() - Size[i].x : box.X, i >= 2 ? box.Bottom() - Size[i].y : box.Y, Size[i].x,
                Size[i].y};
    }
};

/// Some of the rectangle lies where the mask is round.
bool MeetsCorner(const RoundMask& mask, const Rect& r)
{
    // The whole square around each round corner counts, even its part inside the curve, so the
    // answer may be yes too often but not no by mistake. Radii of zero are passed over, so a
    // default mask is never met.
    const Vec4& q = mask.Radii;
    const Rect& b = mask.Box;
    return (q.x > 0.0f && r.Intersects({b.X, b.Y, q.x, q.x})) || (q.y > 0.0f && r.Intersects({b.Right() - q.y, b.Y, q.y, q.y})) ||
           (q.z > 0.0f && r.Intersects({b.Right() - q.z, b.Bottom() - q.z, q.z, q.z})) ||
           (q.w > 0.0f && r.Intersects({b.X, b.Bottom() - q.w, q.w, q.w}));
}

}

void DrawBuilder::Build(Element& root, const Vec2& pixels, float scale)
{
    // When the atlas starts anew on the way, what was built so far points to nothing.
    for (int tries = 0; tries < 3; ++tries)
    {
        // Taken before anything is drawn: if it is still the same after the walk, every texture
        // place in the vertices belongs to the present atlas.
        const uint32_t age = _atlas.Age();
        _vertices.clear();
        _batches.clear();
        _clip = {0.0f, 0.0f, pixels.x, pixels.y};
        _roundClip = {};
        _scale = scale;
        // The root's transform only turns units into pixels: at a scale of 2 the point (10, 5)
        // lands on (20, 10).
        Draw(root, {{scale, 0.0f}, {0.0f, scale}, {0.0f, 0.0f}}, 1.0f);
        if (_atlas.Age() == age)
            return;
    }
}

DrawBuilder::Place DrawBuilder::PlaceOf(const Element& element, const Transform2D& toPixels) const
{
    Place place;
    const Vec2 size = element.Layout().Size();
    const auto same = [&](float scale) { return std::abs(scale - _scale) < 0.001f * _scale; };
    // Both axes must have the panel's own scale, within a thousandth. A mirrored element has a
    // negative one and so is not straight.
    place.Straight = toPixels.IsStraight() && same(toPixels.X.x) && same(toPixels.Y.y);
    place.Scale = _scale;
    if (place.Straight)
    {
        // The corners are rounded, not the size: 10.4 to 20.8 becomes 10 to 21. Neighbours that
        // share an edge round it to the same pixel and leave neither gap nor overlap. `ToScreen`
        // stays the identity.
        place.Box = Rect::FromCorners(Rounded(toPixels.Origin), Rounded(toPixels * size));
        return place;
    }
    // Letters and corners are drawn at a few sizes only and stretched to the one wanted: something that grows would fill the
    // atlas with its every size.
    const float stretch = std::sqrt(std::abs(toPixels.X.x * toPixels.Y.y - toPixels.X.y * toPixels.Y.x)) / _scale;
    // The steps are powers of the root of two, rounded up so that pictures are shrunk rather than
    // enlarged. A stretch of 1.3 has a log2 of 0.38, doubled 0.76, up to 1, halved 0.5: letters
    // are drawn at 1.41 times the scale. Elements that are only turned keep the panel's scale.
    if (!same(stretch * _scale))
        place.Scale = _scale * std::exp2(std::ceil(std::log2(stretch) * 2.0f) * 0.5f);
    // The box is already in pixels of `place.Scale`, so the axes are divided by it and the origin
    // is not. With an axis of 6 and a scale of 8, 10 units are 80 pixels of the element's own and
    // 60 on the screen.
    place.ToScreen = {toPixels.X / place.Scale, toPixels.Y / place.Scale, toPixels.Origin};
    place.Box = {0.0f, 0.0f, size.x * place.Scale, size.y * place.Scale};
    return place;
}

void DrawBuilder::Draw(Element& element, const Transform2D& parent, float opacity)
{
    const ResolvedStyle& s = element._style;
    opacity *= element._shownOpacity;
    // Ends the whole subtree: children multiply their opacity with this one.
    if (s.Display == Display::None || opacity < LeastOpacity)
        return;
    const Transform2D toPixels = parent * element.ToParent();
    // An axis scaled to zero leaves nothing to see, and PlaceOf would take the logarithm of zero.
    if (toPixels.IsFlat())
        return;
    const Place place = PlaceOf(element, toPixels);
    const Rect covered = place.ToScreen.Around(place.Box);
    const bool clips = s.Overflow == Overflow::Hidden;
    // Only a clipping element may be dropped together with its children. Those of others can lie
    // far outside its box and still be in sight.
    if (clips && !covered.Intersects(_clip))
        return;

    // The helpers and Clip read these members, so they must be set before painting and before the
    // children, whose own calls overwrite them. Nothing below the loop may rely on them.
    _place = place;
    _opacity = opacity;
    // Hides only what the element paints itself. The children are visited all the same and answer
    // to their own style.
    if (s.Visibility == Visibility::Visible)
    {
        if (!element.IsPanelRoot() && covered.Intersects(_clip))
            DrawBox(element);
        // Only the distance above and below is tested. At a scale of 2 the reach is 48 pixels.
        const float reach = InkReach * place.Scale;
        if (covered.Y - reach < _clip.Bottom() && covered.Bottom() + reach > _clip.Y)
            DrawOwn(element);
    }

    // Put back after the children, so that a clip narrows this subtree and leaves the siblings
    // alone.
    const Rect clip = _clip;
    const RoundMask roundClip = _roundClip;
    if (clips)
        Clip(s);
    // Later children are drawn over earlier ones, so the order in the list is the order in depth.
    for (const auto& child : element._children)
        Draw(*child, toPixels, opacity);
    _clip = clip;
    _roundClip = roundClip;
}

void DrawBuilder::Clip(const ResolvedStyle& s)
{
    const Borders b(s, _place.Scale);
    // Children are clipped inside the border, not at the outer edge.
    const Rect inner = Rect::FromCorners(_place.Box.Min() + Vec2(b.Left, b.Top), _place.Box.Max() - Vec2(b.Right, b.Bottom));
    if (_place.Straight)
    {
        const Vec4 r = RadiiOf(s, _place.Box, _place.Scale);
        // The inner curve is the outer one less the wider of the two borders that meet there: a
        // radius of 12 with borders of 2 and 4 leaves 8.
        const Vec4 radii = glm::max(
            r - Vec4(std::max(b.Left, b.Top), std::max(b.Right, b.Top), std::max(b.Right, b.Bottom), std::max(b.Left, b.Bottom)),
            Vec4(0.0f));
        // With square corners an outer element's round mask stays in force. Otherwise this one
        // takes its place, as a batch carries a single clip mask.
        if (radii != Vec4(0.0f))
            _roundClip = {inner, radii};
    }
    // For a turned element this is the upright rectangle around it, and the clip can only get
    // smaller from one level to the next.
    _clip = _clip.Intersection(_place.ToScreen.Around(inner));
}

// Boxes

void DrawBuilder::DrawBox(const Element& element)
{
    const ResolvedStyle& s = element.Resolved();
    const Vec4 radii = RadiiOf(s, _place.Box, _place.Scale);
    const Rect covered = _place.ToScreen.Around(_place.Box);
    if (s.Background.A > 0.0f)
    {
        Use(nullptr, covered);
        Round(_place.Box, radii, s.Background);
    }
    if (element.Image())
        DrawImage(element, radii);
    if (s.BorderLeft + s.BorderTop + s.BorderRight + s.BorderBottom > 0.0f)
    {
        // An image has opened a batch of its own, so the atlas must be chosen again. Without one,
        // this continues the background's batch.
        Use(nullptr, covered);
        DrawBorder(s, radii);
    }
}

/// `which` counts the corners from the top left, clockwise. The mask is a top left one: others see it in the mirror.
void DrawBuilder::Corner(const Rect& cell, const Atlas::Region& mask, const Color& color, int which)
{
    const bool right = which == 1 || which == 2, bottom = which >= 2;
    // A cell that was cut down takes as many texels from the mask's outer corner, so one texel
    // stays one pixel: 10 of 11 for the second corner of an odd box.
    Rect texels{static_cast<float>(mask.X), static_cast<float>(mask.Y), std::min(cell.Width, static_cast<float>(mask.Width)),
                std::min(cell.Height, static_cast<float>(mask.Height))};
    if (!_place.Straight)
    {
        // Up to the last texel's middle: beyond it, half of the neighbour's shows as a thin line.
        texels.Width -= 0.5f;
        texels.Height -= 0.5f;
    }
    // Mirrored by starting at the far end with a negative size: X 40 and width 8 become X 48 and
    // width -8, so the mask's outer edge falls on the cell's right.
    if (right)
        texels = {texels.X + texels.Width, texels.Y, -texels.Width, texels.Height};
    if (bottom)
        texels = {texels.X, texels.Y + texels.Height, texels.Width, -texels.Height};
    Quad(cell, texels, color);
}

void DrawBuilder::Round(const Rect& whole, const Vec4& radii, const Color& color)
{
    Rect box = whole;
    if (!_place.Straight)
    {
        // Half of the soft rim lies inside.
        box = Rect::FromCorners(whole.Min() + Vec2(0.5f), whole.Max() - Vec2(0.5f));
        Soften(box, radii, color);
    }
    if (radii == Vec4(0.0f))
        return Solid(box, color);
    // No least sizes here: a square corner gets an empty cell, and the rectangles below reach into
    // it.
    const Cells cells(box, radii, {});
    const Vec2(&c)[4] = cells.Size;
    for (int i = 0; i < 4; ++i)
        if (radii[i] > 0.0f)
            Corner(cells.Of(box, i), _atlas.GetCorner(radii[i], 0, 0), color, i);
    // Between the corners, what a smaller corner leaves beside a larger one, and the middle.
    const float x0 = box.X, y0 = box.Y, x1 = box.Right(), y1 = box.Bottom();
    // The upper row is as high as its larger corner, and the lower row gets at most what is left,
    // so the two cannot overlap. With radii of 10 and 4 at the top, the row is 10 high and a piece
    // 6 high fills the room under the smaller corner.
    const float top = std::max(c[0].y, c[1].y), bottom = std::min(std::max(c[2].y, c[3].y), box.Height - top);
    Solid({x0 + c[0].x, y0, box.Width - c[0].x - c[1].x, top}, color);
    Solid({x0, y0 + c[0].y, c[0].x, top - c[0].y}, color);
    Solid({x1 - c[1].x, y0 + c[1].y, c[1].x, top - c[1].y}, color);
    // One quad will do here, since its edges lie on whole pixels.
    if (_place.Straight)
        Solid({x0, y0 + top, box.Width, box.Height - top - bottom}, color);
    else    // in columns like the rest: where a turned edge meets another's middle, single pixels stay open
        for (const auto& [from, to] : {std::pair(x0, x0 + c[0].x), {x0 + c[0].x, x1 - c[1].x}, {x1 - c[1].x, x1}})
            Solid({from, y0 + top, to - from, box.Height - top - bottom}, color);
    Solid({x0 + c[3].x, y1 - bottom, box.Width - c[3].x - c[2].x, bottom}, color);
    Solid({x0, y1 - bottom, c[3].x, bottom - c[3].y}, color);
    Solid({x1 - c[2].x, y1 - bottom, c[2].x, bottom - c[2].y}, color);
}

/// A rim that fades over one pixel, for turned boxes; the corners' masks have theirs.
void DrawBuilder::Soften(const Rect& box, const Vec4& r, const Color& color)
{
    const float x0 = box.X, y0 = box.Y, x1 = box.Right(), y1 = box.Bottom();
    // Each edge stops where the corners' cells begin, going round the box clockwise.
    const Vec2 edges[4][2] = {{{x0 + r.x, y0}, {x1 - r.y, y0}},
                              {{x1, y0 + r.y}, {x1, y1 - r.z}},
                              {{x1 - r.z, y1}, {x0 + r.w, y1}},
                              {{x0, y1 - r.w}, {x0, y0 + r.x}}};
    const Vec2 outward[4] = {{0.0f, -1.0f}, {1.0f, 0.0f}, {0.0f, 1.0f}, {-1.0f, 0.0f}};
    // Only the alpha falls to zero; the colour stays, so the rim does not change its hue as it
    // fades.
    const Color32 full(color.WithAlpha(color.A * _opacity)), none(color.WithAlpha(0.0f));
    // One point for all vertices, in the middle of the white, so that filtering cannot bring in a
    // neighbour in the atlas.
    const Vec2 texel = TexelsOf(_atlas.White()).Center();
    for (int i = 0; i < 4; ++i)
    {
        const Vec2 a = edges[i][0], b = edges[i][1];
        // The two ends come in the same order twice, as EmitCut expects: it swaps the last two to
        // walk around the outline.
        EmitCut({{_place.ToScreen * a, texel, full},
                 {_place.ToScreen * b, texel, full},
                 {_place.ToScreen * (a + outward[i]), texel, none},
                 {_place.ToScreen * (b + outward[i]), texel, none}});
    }
}

void DrawBuilder::DrawBorder(const ResolvedStyle& s, const Vec4& radii)
{
    const Borders b(s, _place.Scale);
    const Rect& box = _place.Box;
    const Vec2 widths[4] = {{b.Left, b.Top}, {b.Right, b.Top}, {b.Right, b.Bottom}, {b.Left, b.Bottom}};
    const Color* upright[4] = {&s.BorderColorLeft, &s.BorderColorRight, &s.BorderColorRight, &s.BorderColorLeft};
    const Color* level[4] = {&s.BorderColorTop, &s.BorderColorTop, &s.BorderColorBottom, &s.BorderColorBottom};
    // The widths are the least sizes, so even a square corner has a cell where two borders cross.
    // The sides start behind the cells, and no pixel is painted twice.
    const Cells cells(box, radii, widths);
    for (int i = 0; i < 4; ++i)
    {
        const Vec2 width = widths[i];
        // A corner has one colour, that of the thicker border; at equal widths the top or bottom
        // one wins.
        const Color& color = width.y >= width.x ? *level[i] : *upright[i];
        if (width.x + width.y <= 0.0f || color.A <= 0.0f)
            continue;
        if (radii[i] > 0.0f)
            Corner(cells.Of(box, i), _atlas.GetCorner(radii[i], static_cast<int>(width.x), static_cast<int>(width.y)), color, i);
        else if (width.x > 0.0f && width.y > 0.0f)
            Solid(cells.Of(box, i), color);
    }
    const Vec2(&c)[4] = cells.Size;
    // Sides without width need no test here, as Quad drops empty boxes.
    const auto side = [&](const Rect& r, const Color& color)
    {
        if (color.A > 0.0f)
            Solid(r, color);
    };
    side({box.X + c[0].x, box.Y, box.Width - c[0].x - c[1].x, b.Top}, s.BorderColorTop);
    side({box.X + c[3].x, box.Bottom() - b.Bottom, box.Width - c[3].x - c[2].x, b.Bottom}, s.BorderColorBottom);
    side({box.X, box.Y + c[0].y, b.Left, box.Height - c[0].y - c[3].y}, s.BorderColorLeft);
    side({box.Right() - b.Right, box.Y + c[1].y, b.Right, box.Height - c[1].y - c[2].y}, s.BorderColorRight);
}

void DrawBuilder::DrawImage(const Element& element, const Vec4& radii)
{
    const ResolvedStyle& s = element.Resolved();
    const Rect& box = _place.Box;
    const auto& image = element.Image();
    const Vec2 size(image->Width(), image->Height());
    Vec2 part(1.0f);
    // The larger ratio makes the image fill the box both ways, and the rest is cut off evenly. An
    // image of 200 by 100 in a box of 100 by 100 is drawn at full size, so `part` is (0.5, 1) and
    // the middle half shows. Otherwise the whole image is stretched to the box.
    if (s.Fit == ImageFit::Cover && size.x > 0.0f && size.y > 0.0f && !box.IsEmpty())
        part = box.Size() / (size * std::max(box.Width / size.x, box.Height / size.y));
    // A picture is a single quad, so its round corners come from the batch's mask instead of the
    // atlas. The mask is upright and so is given to straight elements only.
    Use(image, _place.ToScreen.Around(box), radii == Vec4(0.0f) || !_place.Straight ? RoundMask{} : RoundMask{box, radii});
    // Rows of textures run bottom up.
    Quad(box, {0.5f - part.x * 0.5f, 0.5f + part.y * 0.5f, part.x, -part.y}, s.ImageTint);
}

void DrawBuilder::Fill(const Rect& local, const Color& color)
{
    const Vec2 from = _place.Box.Min() + local.Min() * _place.Scale, to = _place.Box.Min() + local.Max() * _place.Scale;
    // A straight box keeps at least one pixel each way: 10.1 to 10.4 would round to nothing and
    // becomes 10 to 11. In a turned element the pixels are not the screen's, and rounding would
    // gain nothing.
    const Rect box = _place.Straight ? Rect::FromCorners(Rounded(from), glm::max(Rounded(to), Rounded(from) + Vec2(1.0f)))
                                     : Rect::FromCorners(from, to);
    Use(nullptr, _place.ToScreen.Around(box));
    Solid(box, color);
}

// Drawings and texts

void DrawBuilder::DrawOwn(Element& element)
{
    // Comes first, so the drawing lies over it, and runs whether there is a drawing or not.
    element.DrawContent(*this);
    if (!element._drawing || element.ContentRect().IsEmpty())
        return;

    if (!element._painted)
        element._painted = std::make_shared<Element::Painted>();
    Element::Painted& painted = *element._painted;
    // The flag is read first so that it is cleared in any case; behind another condition it could
    // stay set and cause a second painting. The atlas's age does not matter to a drawing with its
    // own texture.
    if (std::exchange(element._repaints, false) || painted.Scale != _place.Scale || (!painted.Own && painted.Age != _atlas.Age()))
    {
        VectorPainter painter(element.ContentRect(), element._style.TextColor);
        element._drawing(painter);
        painted.Scale = _place.Scale;
        // Paintings 1 to 12 go to the atlas, the 13th and later ones to the texture.
        if (++painted.Times <= SharedPaintings)
            painted.Shared = _atlas.GetDrawing(painter, _place.Scale);
        else
        {
            VectorImage image = painter.Render(_place.Scale);
            // Made once and then filled again at each painting, whatever its new size.
            if (!painted.Own)
                painted.Own = MakeTexture("UI drawing", {}, {.Wrap = TextureWrap::Clamp});
            Picture& picture = painted.Own->Edit();
            picture.Width = image.Width;
            picture.Height = image.Height;
            picture.Pixels = std::move(image.Pixels);
            painted.OwnCorner = image.Corner;
        }
        // Read after GetDrawing, which may itself have made the atlas start anew.
        painted.Age = _atlas.Age();
    }

    const Vec2 corner = _place.Box.Min() + Vec2(painted.Own ? painted.OwnCorner : painted.Shared.Corner);
    const Vec2 size = painted.Own ? Vec2(painted.Own->Pixels().Width, painted.Own->Pixels().Height)
                                  : Vec2(painted.Shared.Where.Width, painted.Shared.Where.Height);
    const Rect box{corner.x, corner.y, size.x, size.y};
    if (box.IsEmpty())
        return;
    Use(painted.Own, _place.ToScreen.Around(box), {}, true);
    // Tinted white: the drawing has its colours already, and only the opacity is still to be
    // applied.
    Quad(box, painted.Own ? Rect{0.0f, 0.0f, 1.0f, 1.0f} : TexelsOf(painted.Shared.Where), White);
}

void DrawBuilder::LayText(TextElement& element, TextQuads& into)
{
    const ResolvedStyle& s = element.Resolved();
    const ShapedText& shape = element.Shape();
    const Rect content = element.ContentRect();
    // Kept between calls to save allocations, so two calls must not overlap.
    static std::vector<ShapedText::Line> lines;
    // The shape measures in font sizes: 200 units at a size of 20 are a width of 10. Line widths
    // are multiplied back below.
    if (s.WhiteSpace == WhiteSpace::Normal)
        shape.Wrap(content.Width / s.FontSize, lines);
    else
        shape.Lines(lines);
    if (s.WhiteSpace == WhiteSpace::NoWrap && s.Overflow == Overflow::Hidden && s.TextOverflow == TextOverflow::Ellipsis)
        shape.Shorten(content.Width / s.FontSize, lines);

    into.Quads.clear();
    into.Scale = _place.Scale;
    into.Size = element.Layout().Size();
    // Noted before the letters are fetched. Should the atlas start anew among them, the ages
    // differ and DrawText lays the text again.
    into.Age = _atlas.Age();
    const float pixels = s.FontSize * _place.Scale, lineHeight = Fonts::LineHeight * s.FontSize;
    float y = content.Y + element.Lead(content.Height - lineHeight * static_cast<float>(lines.size()));
    // Turned inside out, so that the first letter sets both.
    Vec2 min(1e9f), max(-1e9f);
    for (const ShapedText::Line& line : lines)
    {
        const float left = (content.X + element.Indent(content.Width - line.Width * s.FontSize)) * _place.Scale;
        // On a whole pixel, so that all letters of a line stand level and sharp.
        const float baseline = std::floor((y + Fonts::Ascent * s.FontSize) * _place.Scale + 0.5f);
        shape.ForEachGlyph(line, [&](const ShapedText::Glyph& glyph, float pen)
        {
            const float x = left + (pen + glyph.Offset.x) * pixels;
            // Four places within a pixel: letters keep their distances without getting blurred.
            const int quarters = static_cast<int>(std::floor(x * 4.0f + 0.5f)),
                      whole = quarters >= 0 ? quarters / 4 : -((3 - quarters) / 4);
            // For x = 10.3 there are 41 quarters: whole 10 and shift 1. For x = -0.3 there is -1
            // quarter: whole -1 and shift 3. Plain division would round towards zero and give a
            // negative shift, hence the second formula.
            const Atlas::Letter& letter =
                _atlas.GetLetter(glyph.Face, glyph.Index, pixels, static_cast<uint8_t>(quarters - whole * 4));
            // A glyph without a picture needs no quad; the pen's advance comes from the shape and
            // is not affected.
            if (letter.Where.Width == 0 || letter.Where.Height == 0)
                return;
            // `Top` and the glyph's offset count upwards while pixels count downwards, so both are
            // subtracted.
            const Vec2 corner(static_cast<float>(whole + letter.Left),
                              baseline - std::floor(glyph.Offset.y * pixels + 0.5f) - static_cast<float>(letter.Top));
            into.Quads.push_back({corner, letter.Where});
            min = glm::min(min, corner);
            max = glm::max(max, corner + Vec2(letter.Where.Width, letter.Where.Height));
        });
        y += lineHeight;
    }
    into.Bounds = into.Quads.empty() ? Rect{} : Rect::FromCorners(min, max);
}

void DrawBuilder::DrawText(TextElement& element)
{
    if (!element._quads)
        element._quads = std::make_unique<TextQuads>();
    TextQuads& text = *element._quads;
    // Quads are relative to the element's corner, so moving it does not lay the text again.
    if (text.Scale != _place.Scale || text.Size != element.Layout().Size() || text.Age != _atlas.Age())
        LayText(element, text);
    if (text.Quads.empty())
        return;

    const Vec2 corner = _place.Box.Min();
    const Rect covered =
        _place.ToScreen.Around({corner.x + text.Bounds.X, corner.y + text.Bounds.Y, text.Bounds.Width, text.Bounds.Height});
    // Tested before Use, so that a text out of sight does not break up the batches.
    if (!covered.Intersects(_clip))
        return;
    Use(nullptr, covered);
    const Color color = element.Resolved().TextColor;
    // The colour is applied here and not stored with the quads, so a new colour or a fade costs no
    // layout.
    for (const TextQuads::Quad& quad : text.Quads)
        Quad({corner.x + quad.Corner.x, corner.y + quad.Corner.y, static_cast<float>(quad.Source.Width),
              static_cast<float>(quad.Source.Height)},
             TexelsOf(quad.Source), color);
}

// Quads

void DrawBuilder::Use(const std::shared_ptr<Texture>& image, const Rect& covered, const RoundMask& shape, bool premultiplied)
{
    static const RoundMask none;
    // The round clip is attached only where it can cut something. Elsewhere batches with and
    // without it would look the same but could not be joined.
    const RoundMask& clip = MeetsCorner(_roundClip, covered) ? _roundClip : none;
    if (!_batches.empty())
    {
        const DrawBatch& last = _batches.back();
        if (last.Image == image && last.Shape == shape && last.Clip == clip)
            return;
        // Everything since the last call was clipped away, so an empty draw is not kept.
        if (last.QuadCount == 0)
            _batches.pop_back();
    }
    // Dividing by four holds because Emit adds vertices only in fours.
    _batches.push_back({image, premultiplied, shape, clip, static_cast<uint32_t>(_vertices.size() / 4), 0});
}

void DrawBuilder::Quad(const Rect& box, const Rect& t, const Color& color)
{
    // Also keeps the divisions below from meeting a zero width or height.
    if (box.IsEmpty())
        return;
    const Color32 tint(color.WithAlpha(color.A * _opacity));
    if (!_place.Straight)
    {
        const Transform2D& m = _place.ToScreen;
        return EmitCut({{m * box.Min(), {t.X, t.Y}, tint},
                        {m * Vec2(box.Right(), box.Y), {t.X + t.Width, t.Y}, tint},
                        {m * Vec2(box.X, box.Bottom()), {t.X, t.Y + t.Height}, tint},
                        {m * box.Max(), {t.X + t.Width, t.Y + t.Height}, tint}});
    }

    const Rect seen = box.Intersection(_clip);
    if (seen.IsEmpty())
        return;
    // Texture per pixel, so a clipped quad shows the right part: a box of 100 pixels over 0 to 1,
    // cut at 25, starts at 0.25. Negative sizes work the same and run backwards.
    const float u = t.Width / box.Width, v = t.Height / box.Height;
    const float u0 = t.X + (seen.X - box.X) * u, v0 = t.Y + (seen.Y - box.Y) * v, u1 = u0 + seen.Width * u,
                v1 = v0 + seen.Height * v;
    Emit({{seen.Min(), {u0, v0}, tint},
          {{seen.Right(), seen.Y}, {u1, v0}, tint},
          {{seen.X, seen.Bottom()}, {u0, v1}, tint},
          {seen.Max(), {u1, v1}, tint}});
}

void DrawBuilder::Emit(const DrawVertex (&corners)[4])
{
    _vertices.insert(_vertices.end(), corners, corners + 4);
    // Needs an open batch, so Use must have been called before.
    ++_batches.back().QuadCount;
}

/// Turned quads are cut at the clip's four edges, one after the other.
void DrawBuilder::EmitCut(const DrawVertex (&corners)[4])
{
    // The last two are swapped to go around the outline. Cutting a convex shape at one edge adds
    // at most one corner, so four cuts make at most eight.
    DrawVertex shape[12] = {corners[0], corners[1], corners[3], corners[2]};
    size_t count = 4;
    // The right and bottom limits are negated along with the positions, so that inside is zero or
    // more for every edge: x = 790 with a limit at 800 gives 10.
    const float limits[4] = {_clip.X, _clip.Y, -_clip.Right(), -_clip.Bottom()};
    for (int edge = 0; edge < 4; ++edge)
    {
        const auto inside = [&](const DrawVertex& v) { return v.Position[edge % 2] * (edge < 2 ? 1.0f : -1.0f) - limits[edge]; };
        DrawVertex cut[12];
        size_t kept = 0;
        for (size_t i = 0; i < count; ++i)
        {
            const DrawVertex &a = shape[i], &b = shape[(i + 1) % count];
            const float da = inside(a), db = inside(b);
            if (da >= 0.0f)
                cut[kept++] = a;
            // The edge crosses the limit, so the two distances differ and the division is sound: 6
            // and -2 give 0.75 of the way. Tints are blended too, since a soft rim has two alphas.
            if ((da < 0.0f) != (db < 0.0f))
            {
                const float f = da / (da - db);
                cut[kept++] = {a.Position + (b.Position - a.Position) * f, a.Texture + (b.Texture - a.Texture) * f,
                               Color32(Lerp(a.Tint.ToColor(), b.Tint.ToColor(), f))};
            }
        }
        std::copy(cut, cut + kept, shape);
        count = kept;
    }
    // A fan from the first corner, two triangles to a quad. Five corners give (0, 1, 3, 2) and (0,
    // 3, 4, 4), the last a single triangle with a corner repeated. With fewer than three left
    // nothing is emitted.
    for (size_t i = 1; i + 1 < count; i += 2)
        Emit({shape[0], shape[i], shape[std::min(i + 2, count - 1)], shape[i + 1]});
}

}
