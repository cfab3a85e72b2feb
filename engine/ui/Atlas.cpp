/*
 * Packs letters, rounded box corners and vector drawings into one texture and hands out their
 * places. Each is drawn when first asked for, copied in by Store and found again by its key.
 * Reserve fills the texture in shelves, rows of pictures of similar height, and makes it taller as
 * needed. When the greatest height is used up, Clear throws everything out and raises _age: places
 * and references obtained before are void from then on and must be asked for again.
 */
#include "engine/ui/Atlas.h"

#include <cmath>
#include <cstring>

#include <cairo.h>

namespace Zuvo
{

namespace
{

constexpr int Width = 2048;
constexpr int FirstHeight = 512;
constexpr int LastHeight = 4096;
/// Empty texels between neighbours, so that a picture drawn at half pixels takes nothing from the next one.
constexpr int Gap = 1;

uint64_t Bits(float value)
{
    // Keys compare the exact bits, so sizes that differ by the least amount get separate pictures.
    uint32_t bits;
    std::memcpy(&bits, &value, sizeof(bits));
    return bits;
}

// White at this coverage, with the colour already multiplied by its alpha.
Color32 Ink(uint8_t coverage) { return {coverage, coverage, coverage, coverage}; }

/// The part of a box's corner that lies inside it, as a path: rounded by an ellipse, to the cell's far sides.
void AddCorner(cairo_t* to, double left, double top, double radiusX, double radiusY, double width, double height)
{
    // Starts a separate outline, so that a second corner isn't joined to the first by a line.
    cairo_new_sub_path(to);
    cairo_move_to(to, width, top);
    if (radiusX > 0.0 && radiusY > 0.0)
    {
        // The scaling applies only while the arc is added, turning a circle into an ellipse; the
        // points already in the path keep their places when it is undone.
        cairo_save(to);
        cairo_translate(to, left + radiusX, top + radiusY);
        cairo_scale(to, radiusX, radiusY);
        cairo_arc_negative(to, 0.0, 0.0, 1.0, -Pi * 0.5, -Pi);
        cairo_restore(to);
    }
    else
        cairo_line_to(to, left, top);
    cairo_line_to(to, left, height);
    cairo_line_to(to, width, height);
    cairo_close_path(to);
}

}

Atlas::Atlas() : _texture(MakeTexture("UI atlas", Zuvo::Picture(Width, FirstHeight), {.Wrap = TextureWrap::Clamp}))
{
    Clear();
}

void Atlas::Clear()
{
    _shelves.clear();
    _letters.clear();
    _corners.clear();
    _drawings.clear();
    ++_age;
    const Region white = Store(4, 4, [](int, int) { return Ink(255); });
    // Without its rim: stretched over a whole panel it must not fade at the edges.
    _white = {static_cast<uint16_t>(white.X + 1), static_cast<uint16_t>(white.Y + 1), 2, 2};
}

Atlas::Region Atlas::Reserve(int width, int height)
{
    width = std::min(width, Width - Gap);
    height = std::min(height, LastHeight - Gap);
    while (true)
    {
        int bottom = 0;
        for (Shelf& shelf : _shelves)
        {
            // A shelf takes pictures from three quarters of its height up to all of it: one of 20
            // rows takes 15 to 20, while 14 would waste too much and goes elsewhere.
            if (shelf.Used + width + Gap <= Width && height <= shelf.Height && height * 4 >= shelf.Height * 3)
            {
                const Region region{static_cast<uint16_t>(shelf.Used), static_cast<uint16_t>(shelf.Y),
                                    static_cast<uint16_t>(width), static_cast<uint16_t>(height)};
                shelf.Used += width + Gap;
                return region;
            }
            bottom = shelf.Y + shelf.Height + Gap;
        }
        if (bottom + height > LastHeight)
        {
            // Clear stores the white patch through this same method, so one shelf exists again
            // when the search restarts.
            Clear();
            continue;
        }
        if (const int rows = _texture->Pixels().Height; bottom + height > rows)
        {
            Zuvo::Picture& picture = _texture->Edit();
            // Doubles until it fits: for 1100 rows, 512 becomes 2048. The width stays the same, so
            // the texels in front keep their places and earlier regions remain right.
            while (picture.Height < bottom + height)
                picture.Height *= 2;
            picture.Pixels.resize(static_cast<size_t>(picture.Width) * static_cast<size_t>(picture.Height), Ink(0));
        }
        // The new shelf is empty and exactly high enough, so the next round finds room in it.
        _shelves.push_back({bottom, height, 0});
    }
}

template <typename TexelAt>
Atlas::Region Atlas::Store(int width, int height, const TexelAt& texelAt)
{
    const Region region = Reserve(width, height);
    if (region.Width == 0 || region.Height == 0)
        return region;
    // The gap is written too: after a new start it may hold something old.
    Zuvo::Picture& picture = _texture->EditRows(region.Y, region.Height + Gap);
    // The gap is cut off at the picture's edges, since the last shelf may end right at the bottom.
    for (int y = 0; y < region.Height + Gap && region.Y + y < picture.Height; ++y)
        for (int x = 0; x < region.Width + Gap && region.X + x < picture.Width; ++x)
            picture.At(region.X + x, region.Y + y) = x < region.Width && y < region.Height ? texelAt(x, y) : Ink(0);
    return region;
}

const Atlas::Letter& Atlas::GetLetter(Fonts::FaceId face, uint32_t glyph, float pixels, uint8_t quarterShift)
{
    // The glyph has the lower 32 bits, the face the eight above and the shift those from 40 on. A
    // face above 255 would run into the shift.
    const Key key{uint64_t(glyph) | uint64_t(face) << 32 | uint64_t(quarterShift) << 40, Bits(pixels)};
    if (const auto found = _letters.find(key); found != _letters.end())
        return found->second;
    const Fonts::GlyphImage image = Fonts::Draw(face, glyph, pixels, static_cast<float>(quarterShift) * 0.25f);
    const Region where =
        Store(image.Width, image.Height, [&](int x, int y) { return Ink(image.Ink[static_cast<size_t>(y * image.Width + x)]); });
    // Entered only after Store, which may empty the map on the way.
    return _letters[key] = {where, static_cast<int16_t>(image.Left), static_cast<int16_t>(image.Top)};
}

const Atlas::Region& Atlas::GetCorner(float radius, int borderLeft, int borderTop)
{
    // Rounding to eighths limits how many pictures there can be: 4.3 becomes 4.25.
    radius = std::round(radius * 8.0f) / 8.0f;
    const Key key{uint64_t(borderLeft) << 32 | uint64_t(borderTop), Bits(radius)};
    if (const auto found = _corners.find(key); found != _corners.end())
        return found->second;

    const int whole = static_cast<int>(std::ceil(radius));
    // Large enough for the curve and for a border wider than the radius.
    const int width = std::max(whole, borderLeft), height = std::max(whole, borderTop);
    cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_A8, width, height);
    cairo_t* to = cairo_create(surface);
    // With this rule the area covered by both outlines stays empty, which leaves just the border.
    // Without borders there is one outline, and the corner is filled.
    cairo_set_fill_rule(to, CAIRO_FILL_RULE_EVEN_ODD);
    AddCorner(to, 0.0, 0.0, radius, radius, width, height);
    if (borderLeft > 0 || borderTop > 0)
        AddCorner(to, borderLeft, borderTop, std::max(0.0f, radius - static_cast<float>(borderLeft)),
                  std::max(0.0f, radius - static_cast<float>(borderTop)), width, height);
    cairo_fill(to);
    // Cairo must finish its drawing before the pixels are read directly.
    cairo_surface_flush(surface);
    const unsigned char* rows = cairo_image_surface_get_data(surface);
    // Rows may be padded beyond the width, so they are stepped through by the stride.
    const int stride = cairo_image_surface_get_stride(surface);
    const Region where = Store(width, height, [&](int x, int y) { return Ink(rows[y * stride + x]); });
    // Only now, because Store reads from the surface's memory.
    cairo_destroy(to);
    cairo_surface_destroy(surface);
    return _corners[key] = where;
}

const Atlas::Drawing& Atlas::GetDrawing(const VectorPainter& painter, float pixelsPerUnit)
{
    // Drawings with equal fingerprints and scales share one picture. Their texels are stored as
    // rendered, in colour, unlike the plain coverage of letters and corners.
    const Key key{painter.Fingerprint(), Bits(pixelsPerUnit)};
    if (const auto found = _drawings.find(key); found != _drawings.end())
        return found->second;
    const VectorImage image = painter.Render(pixelsPerUnit);
    const Region where =
        Store(image.Width, image.Height, [&](int x, int y) { return image.Pixels[static_cast<size_t>(y) * image.Width + x]; });
    return _drawings[key] = {where, image.Corner};
}

}
