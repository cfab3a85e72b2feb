/*
 * Draws short texts into a mesh as pixel glyphs and formats the numbers and gate labels that such
 * texts show. Text measures the string with TextWidth, starts half that width left of the centre
 * and then walks glyph by glyph, laying down quads. Both look characters up with Find and skip
 * those it does not know, so measuring and drawing agree on what takes up space. Number and
 * GateLabel only return UTF-8 strings; a character they emit needs an entry in Glyphs to be
 * visible.
 */
#include <array>
#include <cmath>

#include "base/Text.h"
#include "games/quillnap/art/EggModels.h"

// Numbers and signs that are part of the world: drawn as pixels, each run of a row one quad.
namespace Zuvo::Games::Quillnap::EggModels
{

namespace
{

constexpr int Rows = 7;

struct Glyph
{
    char32_t Character;
    std::array<std::string_view, Rows> Pixels;    ///< From the top.

    // Measured on the top row alone, so the rows of a glyph must all be equally long.
    int Width() const { return static_cast<int>(Pixels[0].size()); }
};

// Each glyph has seven rows, where '#' is a filled pixel and '.' an empty one. Widths may differ:
// digits are 5 wide, separators 3 and the space 2. Text searches for exactly these two signs, so
// no other may be used for an empty pixel.
constexpr Glyph Glyphs[] = {
    {U'0', {".###.", "#...#", "#..##", "#.#.#", "##..#", "#...#", ".###."}},
    {U'1', {"..#..", ".##..", "..#..", "..#..", "..#..", "..#..", ".###."}},
    {U'2', {".###.", "#...#", "....#", "...#.", "..#..", ".#...", "#####"}},
    {U'3', {"#####", "...#.", "..#..", "...#.", "....#", "#...#", ".###."}},
    {U'4', {"...#.", "..##.", ".#.#.", "#..#.", "#####", "...#.", "...#."}},
    {U'5', {"#####", "#....", "####.", "....#", "....#", "#...#", ".###."}},
    {U'6', {"..##.", ".#...", "#....", "####.", "#...#", "#...#", ".###."}},
    {U'7', {"#####", "....#", "...#.", "..#..", ".#...", ".#...", ".#..."}},
    {U'8', {".###.", "#...#", "#...#", ".###.", "#...#", "#...#", ".###."}},
    {U'9', {".###.", "#...#", "#...#", ".####", "....#", "...#.", ".##.."}},
    {U',', {"...", "...", "...", "...", "...", ".#.", "#.."}},
    {U'\u06F0', {".....", ".....", "..#..", ".#.#.", "..#..", ".....", "....."}},    // Persian digit 0
    {U'\u06F1', {".#...", "..#..", "..#..", "..#..", "..#..", "..#..", "..#.."}},    // Persian digit 1
    {U'\u06F2', {"#..##", "#.#..", "##...", "#....", "#....", "#....", "#...."}},    // Persian digit 2
    {U'\u06F3', {"#.#.#", "#.#.#", "####.", "#....", "#....", "#....", "#...."}},    // Persian digit 3
    {U'\u06F4', {"#..##", "#.#..", "#.#..", "#####", "#....", "#....", "#...."}},    // Persian digit 4
    {U'\u06F5', {"..#..", ".#.#.", "#...#", "#...#", "#...#", "#.#.#", ".#.#."}},    // Persian digit 5
    {U'\u06F6', {"..##.", ".#...", ".#..#", "..##.", "..#..", ".#...", "#...."}},    // Persian digit 6
    {U'\u06F7', {"#...#", "#...#", ".#.#.", ".#.#.", "..#..", "..#..", "....."}},    // Persian digit 7
    {U'\u06F8', {".....", "..#..", "..#..", ".#.#.", ".#.#.", "#...#", "#...#"}},    // Persian digit 8
    {U'\u06F9', {".###.", "#...#", ".####", "....#", "....#", "....#", "....#"}},    // Persian digit 9
    {U'\u066C', {"...", "...", "...", "...", ".#.", "#..", "..."}},    // Arabic thousands separator
    {U'\u26A1', {"...##", "..##.", ".##..", "#####", "..##.", ".##..", "##..."}},    // bolt
    {U'\u25EF', {"..#..", ".###.", ".###.", "#####", "#####", "#####", ".###."}},    // egg
    {U'\u2605', {"..#..", "..#..", "#####", ".###.", ".###.", "##.##", "#...#"}},    // star
    {U'\u16C9', {"#.#.#", ".###.", "..#..", "#.#.#", ".###.", "..#..", "..#.."}},    // rune
    {U'\u263E', {"..###", ".##..", "##...", "##...", "##...", ".##..", "..###"}},    // moon
    {U'\u25B2', {"..#..", "..#..", ".###.", ".....", "#####", "#####", "#####"}},    // candy
    {U' ', {"..", "..", "..", "..", "..", "..", ".."}},
};

// Returns null for a character without a glyph, which callers must check. The pointer leads into
// the constant table and stays valid.
const Glyph* Find(char32_t character)
{
    const auto found = std::find_if(std::begin(Glyphs), std::end(Glyphs), [=](const Glyph& glyph) { return glyph.Character == character; });
    return found != std::end(Glyphs) ? found : nullptr;
}

}

int TextWidth(std::string_view text)
{
    const std::u32string characters = ToUtf32(text);
    int width = 0;
    // Counts one empty column after each known glyph except at the end of the string. "12" is 5 +
    // 1 + 5 = 11 pixels wide, and "1,000" is 27.
    for (size_t i = 0; i < characters.size(); ++i)
        if (const Glyph* glyph = Find(characters[i]))
            width += glyph->Width() + (i + 1 < characters.size());
    return width;
}

void Text(PaletteMesh& mesh, std::string_view text, const Vec3& centre, const Vec3& right, const Vec3& up, float pixel, Paint colour, int slot)
{
    const Vec3 across = Normalize(right) * pixel, upward = Normalize(up) * pixel;
    // The pen counts in pixels, not world units; across and upward carry the pixel size.
    float pen = TextWidth(text) * -0.5f;
    for (const char32_t character : ToUtf32(text))
    {
        const Glyph* glyph = Find(character);
        if (!glyph)
            continue;
        for (int row = 0; row < Rows; ++row)
        {
            const std::string_view pixels = glyph->Pixels[row];
            for (size_t from = pixels.find('#'); from != pixels.npos;)
            {
                // A run that touches the right edge has no '.' after it, so find returns npos and
                // the min cuts it to the row's length. In "#..##" the runs are 0 to 1 and 3 to 5.
                const size_t to = std::min(pixels.find('.', from), pixels.size());
                const float half = (to - from) * 0.5f;
                // Quad takes its centre and half extents. For the run 3 to 5, half is 1 and the
                // middle is pen + 4. Rows / 2 - row goes from 3 at the top to -3 at the bottom, so
                // the middle row lies on the centre.
                mesh.Quad(centre + across * (pen + from + half) + upward * static_cast<float>(Rows / 2 - row), across * half, upward * 0.5f, colour,
                          slot);
                from = pixels.find('#', to);
            }
        }
        pen += glyph->Width() + 1;
    }
}

// Takes n of zero or more, as each character of the decimal string is treated as a digit.
std::string Number(int64_t n, bool persian)
{
    const std::string digits = std::to_string(n);
    std::string text;
    for (size_t i = 0; i < digits.size(); ++i)
    {
        // Puts a separator wherever a multiple of three digits remains, but never in front. For
        // 1234567 that is at i = 1, with six left, and at i = 4, with three left: 1,234,567.
        if (i > 0 && (digits.size() - i) % 3 == 0)
            AppendUtf8(text, persian ? U'\u066C' : U',');
        // The ten Persian digits follow each other in Unicode, so adding the digit's value to the
        // zero is enough.
        AppendUtf8(text, persian ? U'\u06F0' + (digits[i] - '0') : digits[i]);
    }
    return text;
}

std::string GateLabel(double gate, bool persian)
{
    // Must come first: it catches NaN, which no comparison below would, and values too big for the
    // cast to int64_t, which would be undefined. The limit of 2^62 still fits.
    if (!std::isfinite(gate) || gate > std::ldexp(1.0, 62))
        return std::string(Rune);
    if (gate <= 0.0)
        return std::string(EggGlyph);
    // The cast drops the fraction, so 1234.9 is shown as 1,234 and 0.5 as 0.
    return std::string(Bolt) + " " + Number(static_cast<int64_t>(gate), persian);
}

}
