#pragma once

#include <cstdint>
#include <vector>

struct hb_font_t;

namespace Zuvo
{

/// The UI's typeface, and others for the letters it lacks. One set for the process, loaded at first use.
namespace Fonts
{

/// In shares of the font size: what Vazirmatn asks for, because the theme is drawn for it. Other faces stand on the same line.
inline constexpr float LineHeight = 1.5625f;
inline constexpr float Ascent = 1.0254f;

/// Faces are numbers, the main one first. A face of its own draws bold text.
using FaceId = uint8_t;

/// The first face that has the letter; when none has it, one that draws a box in its place.
FaceId FaceFor(char32_t letter, bool bold);
bool Has(FaceId face, char32_t letter);
/// For HarfBuzz, in units of its design grid; none when the face is missing.
hb_font_t* Shaper(FaceId face);
/// Design units to shares of the font size.
float UnitScale(FaceId face);

/// A letter drawn at a size: how much ink each pixel holds, row 0 at the top.
struct GlyphImage
{
    int Left = 0;      ///< From the pen to the first column.
    int Top = 0;       ///< From the baseline up to the first row.
    int Width = 0;
    int Height = 0;
    std::vector<uint8_t> Ink;
};
/// `shift` moves it right by that part of a pixel.
GlyphImage Draw(FaceId face, uint32_t glyph, float pixels, float shift);

}

}
