/*
 * Colours growths of the deep: moss, bone-rimmed blocks, lichen and the parts of a flower. EarTop,
 * ScreamerTop and BlossomEye work from the distance to the middle, the side faces from column and
 * row with row 15 at the top, and hashes scatter specks. WhisperSide takes the rock under its moss
 * from DeepslateSide, so it follows that painter's change of look by realm.
 */
#include "games/gloamforge/blocks/atlas/Painters.h"

namespace Zuvo::Games::Gloamforge::Painters
{

using namespace Inks;

Color WhisperTop(const Pixel& at)
{
    const int x = at.X, y = at.Y;
    const Color moss = ByLevel(Clouds(x, y, 4, 181), 0.35f, 0.6f, MossTealDark, MossTeal, MossTealLight);
    // One hash serves all three kinds of speck: above 0.985 bright, above 0.945 plain, above 0.905
    // faint, so the rarer kind must be asked for first.
    const float speck = Hash(13 * x + 1, 7 * y + 9);
    if (speck > 0.945f)
        return speck > 0.985f ? MossSpeckBright : MossSpeck;
    return speck > 0.905f ? Lerp(moss, MossSpeck, 0.35f) : moss;
}

/// Hangs down over deep stone.
Color WhisperSide(const Pixel& at)
{
    const int x = at.X, y = at.Y;
    // The lowest row of moss is 9 to 12, depending on the column; a hash of 0.5 takes off 1 and
    // gives 11.
    const int edge = 12 - static_cast<int>(Hash(x, 191) * 3.99f);
    if (y < edge)
        return DeepslateSide(at);
    return Hash(5 * x + 2, 3 * y + 7) > 0.93f ? MossSpeck : at.Vary(0x16393E_rgb, 0.12f, MossTeal, 0x1F4A50_rgb, x + 3 * y);
}

Color EarSide(const Pixel& at)
{
    const int x = at.X, y = at.Y;
    if (y == 15)
        return Hash(x, 201) > 0.3f ? Bone : BoneDark;
    if (y == 14)
        return BoneDark * 0.7f;
    if (x % 4 == 0)
        return SculkDark;
    if (y <= 12 && Hash(7 * x + 3, 5 * y + 11) > 0.95f)
        return MossSpeck * 0.8f;
    return at.Vary(SculkBody, 0.1f, SculkBody * 0.8f, SculkLight, 3 * x + y);
}

/// A throat between four knobs of bone.
Color EarTop(const Pixel& at)
{
    const int x = at.X, y = at.Y;
    const Vec2 way = at.FromCenter();
    if (glm::dot(way, way) < 2.6f)
        return Throat;
    // Points from the pixel to the knob of its own quarter. Pixel (4,5) gives (0.5, -0.5), so it
    // lies up and left of the knob's center and gets the light tone.
    const Vec2 toKnob = Vec2(x < 8 ? 4.5f : 10.5f, y < 8 ? 4.5f : 10.5f) - Vec2(x, y);
    const float square = glm::dot(toKnob, toKnob);
    if (square < 2.6f)
        return square >= 1.1f ? BoneDark : toKnob.x > 0.0f && toKnob.y < 0.0f ? BoneLight : Bone;
    return at.OnBorder() ? BoneDark * 0.75f : at.Vary(SculkBody, 0.1f, SculkDark, SculkLight, x + 5 * y);
}

/// A lip of bone with teeth hanging from it.
Color ScreamerSide(const Pixel& at)
{
    const int x = at.X, y = at.Y, column = x % 4;
    if (y >= 13)
        return y == 15 ? BoneLight : y == 14 ? Bone : BoneDark;
    if (y >= 11 && (column == 1 || column == 2))
        return column == 1 ? Bone : BoneDark;
    if (y == 10 && column == 1)
        return BoneDark;
    if (y <= 9 && column == 3 && Hash(x, y / 3 + 207) > 0.6f)
        return SculkDark;
    return at.Vary(SculkBody * 0.85f, 0.1f, SculkDark, SculkBody, 5 * x + y);
}

/// A round mouth with ten teeth.
Color ScreamerTop(const Pixel& at)
{
    constexpr Color Gums = 0x0B1416_rgb;
    const Vec2 way = at.FromCenter();
    const float r = at.ToCenter(), lit = way.y - way.x;
    if (r < 3.3f)
        return r < 2.2f ? Throat : Gums;
    if (r < 4.5f)
    {
        // Ten steps go round the circle, and the first half of each is tooth. The angle from atan2
        // runs from -pi to pi, so the step count is negative for half the circle and its fraction
        // has to be wrapped.
        const bool tooth = Wrap(std::atan2(way.y, way.x) / (2.0f * Pi) * 10.0f, 1.0f) < 0.5f;
        return !tooth ? Gums : lit > 0.0f ? BoneLight : Bone;
    }
    if (r < 6.7f)
        return lit > 1.5f ? BoneLight : r > 5.9f ? BoneDark : Bone;
    return at.Vary(SculkBody, 0.1f, SculkDark, SculkLight, at.X + 5 * at.Y);
}

Color Lichen(const Pixel& at)
{
    const int x = at.X, y = at.Y;
    if (Hash(3 * x + 221, 5 * y + 223) > 0.9f)
        return LichenBright;
    return ByLevel(Clouds(x, y, 4, 227), 0.3f, 0.55f, LichenDark, LichenMid, LichenLight);
}

/// The parts of a flower side by side, for a model that cuts them out: stem, petals, outer petal.
Color Blossom(const Pixel& at)
{
    const int x = at.X, y = at.Y;
    // Columns 0 to 3 are stem, 4 to 11 petal and 12 to 15 outer petal; moving these limits would
    // shift what the model cuts out.
    if (x < 4)
        return x == 1 || x == 2 ? Stem : StemDark;
    if (x > 11)
        return y >= 12 ? Bloom : at.Vary(PetalOuter, 0.1f, 0.85f, 1.08f, x + 3 * y);
    if (x == 4 || x == 11)
        return PetalEdge;
    return (x + y) % 5 == 0 ? PetalShade : at.Vary(Petal, 0.08f, PetalShade, Petal * 1.06f, 3 * x + y);
}

Color BlossomEye(const Pixel& at)
{
    const Vec2 way = at.FromCenter();
    // The distance is left squared, so the limits 12 and 36 stand for radii of about 3.5 and 6.
    return ByLevel(glm::dot(way, way), 12.0f, 36.0f, EyeHot, EyeOrange, EyeDeep);
}

}
