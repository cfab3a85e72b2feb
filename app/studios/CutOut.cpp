/*
 * Recovers a figure's colour and coverage from two drawings over different backgrounds, and
 * prepares it as a picture with transparency. The constructor fills the pixels that all later
 * steps change in place. AddShadow belongs before Bleed, so that colour spreads from the shadow's
 * rim as well as from the figure, and Finish copies the result out.
 */
#include "app/studios/CutOut.h"

namespace Zuvo::Shell
{

// Division drops leftover rows and columns: 1001 wide with a share of 2 gives 500. The sizes are
// declared before the pixels in the class, which is why they can be used to allocate them.
CutOut::CutOut(const Picture& onBlack, const Picture& onWhite, int share)
    : _width(onBlack.Width / share), _height(onBlack.Height / share), _pixels(static_cast<size_t>(_width) * static_cast<size_t>(_height))
{
    for (int y = 0; y < _height; ++y)
        for (int x = 0; x < _width; ++x)
        {
            Vec3 sum(0.0f);
            float cover = 0.0f;
            for (int row = y * share; row < (y + 1) * share; ++row)
                for (int column = x * share; column < (x + 1) * share; ++column)
                {
                    const Color32 &black = onBlack.At(column, row), &white = onWhite.At(column, row);
                    // Where the background shows fully, white exceeds black by 255 in each
                    // channel, which gives 1. A difference of 102 in each gives 306 / 765 = 0.4,
                    // so 0.6 is covered. Values within 0.01 of either end are snapped to it.
                    const float clear = static_cast<float>(white.R + white.G + white.B - black.R - black.G - black.B) / (3 * 255);
                    cover += clear < 0.01f ? 1.0f : clear > 0.99f ? 0.0f : 1.0f - clear;
                    sum += Vec3(black.R, black.G, black.B) / 255.0f;
                }
            Pixel& pixel = _pixels[static_cast<size_t>(y * _width + x)];
            pixel.Alpha = cover / static_cast<float>(share * share);
            // Over black a colour arrives already darkened by its coverage, so dividing by the
            // coverage restores it: 0.3 at a cover of 0.6 was 0.5.
            pixel.Tint = cover > 0.0f ? sum / cover : Vec3(0.0f);
        }
}

void CutOut::AddShadow(const Vec2& middle, const Vec2& reach)
{
    constexpr Vec3 Night(0.06f, 0.07f, 0.12f);
    constexpr float Darkest = 0.34f, FadesFrom = 0.35f;
    for (int y = 0; y < _height; ++y)
        for (int x = 0; x < _width; ++x)
        {
            // Measured from the pixel's centre in units of the half-axes, so 1 is the oval's rim.
            // Neither half-axis may be 0.
            const float away = glm::length((Vec2(x, y) + 0.5f - middle) / reach);
            if (away >= 1.0f)
                continue;
            Pixel& pixel = _pixels[static_cast<size_t>(y * _width + x)];
            // The shadow fills only what the figure leaves open: a half covered pixel takes half
            // of it, and a solid one none. The colours are then averaged by their shares of the
            // new alpha.
            const float shadow = SmoothStep(Darkest, 0.0f, (away - FadesFrom) / (1 - FadesFrom)) * (1 - pixel.Alpha), alpha = pixel.Alpha + shadow;
            if (alpha > 0.0f)
                pixel = {(Night * shadow + pixel.Tint * pixel.Alpha) / alpha, alpha};
        }
}

void CutOut::Bleed()
{
    constexpr int Reach = 12;
    std::vector<char> known(_pixels.size());
    Vec3 mean(0.0f);
    float count = 0.0f;
    for (size_t i = 0; i < _pixels.size(); ++i)
        if (_pixels[i].Alpha > 0.0f)
        {
            known[i] = true;
            mean += _pixels[i].Tint;
            ++count;
        }
    // With nothing drawn the count is 0, and the divisor of 1 leaves the mean black.
    mean /= std::max(count, 1.0f);

    for (int pass = 0; pass < Reach; ++pass)
    {
        // Pixels filled in this pass count only from the next one. Otherwise colour would run
        // along the scan direction; this way it grows by one pixel to every side, 12 in all.
        std::vector<char> next = known;
        for (int y = 0; y < _height; ++y)
            for (int x = 0; x < _width; ++x)
            {
                const size_t here = static_cast<size_t>(y * _width + x);
                Vec3 sum(0.0f);
                float neighbours = 0.0f;
                // A known pixel skips the search, finds no neighbours and so keeps its own colour.
                for (int row = std::max(y - 1, 0); !known[here] && row <= std::min(y + 1, _height - 1); ++row)
                    for (int column = std::max(x - 1, 0); column <= std::min(x + 1, _width - 1); ++column)
                        if (const size_t there = static_cast<size_t>(row * _width + column); known[there])
                        {
                            sum += _pixels[there].Tint;
                            ++neighbours;
                        }
                if (neighbours == 0.0f)
                    continue;
                _pixels[here].Tint = sum / neighbours;
                next[here] = true;
            }
        known = std::move(next);
    }
    // What lies beyond the reach of the passes gets the mean colour. Alpha is left alone
    // throughout, so these pixels stay invisible.
    for (size_t i = 0; i < _pixels.size(); ++i)
        if (!known[i])
            _pixels[i].Tint = mean;
}

Picture CutOut::Finish() const
{
    Picture picture(_width, _height);
    for (size_t i = 0; i < _pixels.size(); ++i)
        picture.Pixels[i] = Color(_pixels[i].Tint.x, _pixels[i].Tint.y, _pixels[i].Tint.z, _pixels[i].Alpha);
    return picture;
}

}
