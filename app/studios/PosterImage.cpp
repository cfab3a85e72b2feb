#include "app/studios/PosterImage.h"

#include <array>
#include <vector>

#include "base/Random.h"
#include "engine/world/Object.h"

namespace Zuvo::Shell
{

namespace
{

constexpr float Far = 1000.0f;    ///< Metres: as good as endless.

/// 0 below the first edge, 1 above the second.
float Smooth(float edge0, float edge1, float x)
{
    return SmoothStep(0.0f, 1.0f, (x - edge0) / (edge1 - edge0));
}

uint8_t Add(uint8_t channel, float light)
{
    return static_cast<uint8_t>(std::min(static_cast<float>(channel) + light * 255.0f, 255.0f));
}

struct MoonSeen
{
    bool Visible = false;
    float X = 0.0f, Y = 0.0f;      ///< Pixels from the lower left.
    float Radius = 2.0f;           ///< Pixels.

    float Distance(float x, float y) const { return std::hypot(x - X, y - Y) / Radius; }
};

struct CloudSeen
{
    float X, Y, Width, Height;     ///< Middle and half-axes, in pixels.
};

/// Paints one sky. The order of its random draws is fixed: a seed means one sky.
class SkyPainter
{
public:
    SkyPainter(const PosterSky& sky, const Camera& camera, int width, int height)
        : _sky(sky), _width(static_cast<float>(width)), _height(static_cast<float>(height)), _random(static_cast<uint64_t>(sky.Seed))
    {
        const Vec3 eye = camera.Owner().Position(), ahead = camera.Owner().ForwardAxis();
        const Vec3 level = ahead.x * ahead.x + ahead.z * ahead.z < 1e-6f ? Forward : Normalize(Vec3(ahead.x, 0, ahead.z));
        _horizon = camera.WorldToViewport(eye + level * Far).y;
        _span = std::max(1.0f - _horizon, 0.05f);
        if (sky.MoonRadius <= 0.0f)
            return;
        const Vec3 moon = camera.WorldToViewport(eye + Normalize(sky.MoonDirection) * Far);
        _moon = {moon.z > 0.0f, moon.x * _width, moon.y * _height, std::max(sky.MoonRadius * _height, 2.0f)};
        for (int i = 0; _moon.Visible && i < sky.Clouds; ++i)
        {
            const float x = Draw(-1.3f, 1.3f), y = Draw(-0.8f, 0.4f), halfWidth = Draw(2.2f, 4.0f), halfHeight = Draw(0.09f, 0.18f);
            _clouds.push_back({_moon.X + _moon.Radius * x, _moon.Y + _moon.Radius * y, _moon.Radius * halfWidth, _moon.Radius * halfHeight});
        }
    }

    Color At(float x, float y) const
    {
        const float up = Clamp01((y / _height - _horizon) / _span);
        Color color = Lerp(_sky.Horizon, _sky.Zenith, std::pow(up, 0.6f));
        if (up > 0.0f && _sky.AuroraLow.A > 0.0f)
            color = color + Aurora(x / _width, up);
        if (!_moon.Visible)
            return color;
        const float away = _moon.Distance(x, y);
        const float halo = away <= 1.0f ? 1.0f : 0.5f * std::exp(-1.5f * (away - 1)) + 0.32f * std::exp(-0.25f * (away - 1));
        color = color + _sky.Halo * halo;
        if (const float cover = Clamp01(_moon.Radius * (1 - away) / 1.5f + 0.5f); cover > 0.0f)
            color = Lerp(color, Disc((x - _moon.X) / _moon.Radius, (y - _moon.Y) / _moon.Radius, away), cover);
        for (size_t i = 0; i < _clouds.size(); ++i)
        {
            const CloudSeen& cloud = _clouds[i];
            const float across = (x - cloud.X) / cloud.Width, along = (y - cloud.Y) / cloud.Height, q = across * across + along * along;
            if (q >= 2.2f)
                continue;
            const float index = static_cast<float>(i);
            const float wisps = Noise(x / (0.8f * _moon.Radius) + 17.3f * index, y / (0.3f * _moon.Radius) + 5.1f * index);
            color = Lerp(color, _sky.Cloud + _sky.Halo * (0.25f * halo), 0.9f * Clamp01(1.3f * (1 - q) + 1.6f * (wisps - 0.5f)));
        }
        return color;
    }

    void AddStars(Picture& picture)
    {
        for (int i = 0; i < _sky.Stars; ++i)
        {
            const float x = _width * Draw(0, 1), y = _height * (_horizon + 0.04f + (_span - 0.04f) * std::pow(Draw(0, 1), 0.7f));
            const float brightness = std::pow(Draw(0, 1), 2.2f), tint = Draw(0, 1);
            const float moonX = x - _moon.X, moonY = y - _moon.Y;
            if (y < 0.0f || (_moon.Visible && moonX * moonX + moonY * moonY < 7.8f * _moon.Radius * _moon.Radius))
                continue;
            const float shine = (0.7f * brightness + 0.3f) * Clamp01((y / _height - _horizon) / 0.15f);
            const Color light = Color(0.75f + 0.25f * tint, 0.82f + 0.12f * tint, 1 - 0.18f * tint) * shine;
            const int size = shine > 0.75f ? 3 : 2, left = static_cast<int>(x), low = static_cast<int>(y);
            for (int row = low; row < std::min(low + size, picture.Height); ++row)
                for (int column = left; column < std::min(left + size, picture.Width); ++column)
                    picture.At(column, row) = picture.At(column, row).ToColor() + light;
        }
    }

private:
    float Draw(float min, float max) { return min + (max - min) * static_cast<float>(_random.NextDouble()); }

    /// The moon's face, in its own radii from the middle.
    Color Disc(float x, float y, float away) const
    {
        const float seas = Noise(1.6f * x + 3.1f, 1.6f * y + 7.3f), craters = Noise(4.1f * x + 11.7f, 4.1f * y + 5.2f);
        const float shade = 0.45f * std::pow(Clamp01(away), 5.0f) + 0.7f * Clamp01(3 * (seas - 0.45f)) + 0.3f * Clamp01(2.5f * (craters - 0.55f));
        return Lerp(_sky.Moon, _sky.MoonShade, Clamp01(shade));
    }

    /// Two curtains of light.
    Color Aurora(float u, float up) const
    {
        Color sum = Clear;
        for (const float k : {0.0f, 1.0f})
        {
            const float base = _sky.AuroraFrom + 0.17f * k + 0.07f * std::sin(5.3f * u + 2.1f * k) + 0.03f * std::sin(13.1f * u + 0.7f * k);
            const float z = (up - base) / (0.2f + 0.05f * std::sin(3.7f * u + k));
            const float shape = z < 0.0f ? std::exp(16 * z) : std::exp(-2.4f * z) * (1 - Smooth(0.8f, 1.5f, z));
            if (shape < 0.004f)
                continue;
            const float rays = 0.45f + 0.55f * Noise(48 * u + 13 * k, k + 0.37f);
            const float folds = std::max(0.0f, 0.55f + 0.45f * std::sin(6.7f * u + 1.9f * k + 0.6f));
            sum = sum + Lerp(_sky.AuroraLow, _sky.AuroraHigh, z) * (folds * shape * rays * _sky.AuroraLow.A);
        }
        return sum;
    }

    const PosterSky& _sky;
    const float _width, _height;
    Random _random;
    float _horizon = 0.0f;    ///< Share of the picture's height…
    float _span = 1.0f;       ///< …and what is above it.
    MoonSeen _moon;
    std::vector<CloudSeen> _clouds;
};

/// A quarter of the picture's size on each side, for one colour.
struct LightGrid
{
    int Width, Height;
    std::vector<float> Values = std::vector<float>(static_cast<size_t>(Width) * static_cast<size_t>(Height));

    float& At(int x, int y) { return Values[static_cast<size_t>(y) * static_cast<size_t>(Width) + static_cast<size_t>(x)]; }
    float At(int x, int y) const { return const_cast<LightGrid&>(*this).At(x, y); }

    /// Three boxes in a row are as soft as a bell curve, and cost the same for any radius.
    void Blur(int radius)
    {
        for (int pass = 0; pass < 3; ++pass)
        {
            for (int y = 0; y < Height; ++y)
                BoxPass(&At(0, y), Width, 1, radius);
            for (int x = 0; x < Width; ++x)
                BoxPass(&At(x, 0), Height, Width, radius);
        }
    }

private:
    static void BoxPass(float* line, int count, int stride, int radius)
    {
        std::vector<float> source(static_cast<size_t>(count));
        for (int i = 0; i < count; ++i)
            source[static_cast<size_t>(i)] = line[i * stride];
        const auto read = [&](int i) { return source[static_cast<size_t>(std::clamp(i, 0, count - 1))]; };
        float sum = 0.0f;
        for (int i = -radius; i <= radius; ++i)
            sum += read(i);
        for (int i = 0; i < count; ++i)
        {
            line[i * stride] = sum / static_cast<float>(2 * radius + 1);
            sum += read(i + radius + 1) - read(i - radius);
        }
    }
};

using LightGrids = std::array<LightGrid, 3>;

/// What is brighter than the threshold.
LightGrids FindBright(const Picture& picture, float threshold)
{
    const int width = picture.Width / 4, height = picture.Height / 4;
    LightGrids grids{LightGrid{width, height}, LightGrid{width, height}, LightGrid{width, height}};
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
        {
            int sums[3] = {};
            for (int row = 4 * y; row < 4 * y + 4; ++row)
                for (int column = 4 * x; column < 4 * x + 4; ++column)
                {
                    const Color32& pixel = picture.At(column, row);
                    sums[0] += pixel.R;
                    sums[1] += pixel.G;
                    sums[2] += pixel.B;
                }
            constexpr float All = 16 * 255;
            const float bright = (0.2126f * sums[0] + 0.7152f * sums[1] + 0.0722f * sums[2]) / All;
            const float keep = Clamp01((bright - threshold) / (1 - threshold));
            for (size_t channel = 0; channel < 3; ++channel)
                grids[channel].At(x, y) = sums[channel] / All * keep;
        }
    return grids;
}

}

Picture PosterImage::PaintSky(const PosterSky& sky, const Camera& camera, int width, int height)
{
    SkyPainter painter(sky, camera, width, height);
    Picture picture(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            picture.At(x, y) = painter.At(static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f);
    painter.AddStars(picture);
    return picture;
}

Picture PosterImage::Behind(const Picture& onBlack, const Picture& onWhite, const Picture& sky)
{
    Picture picture = onBlack;
    for (size_t i = 0; i < picture.Pixels.size(); ++i)
    {
        Color32& pixel = picture.Pixels[i];
        const Color32 &white = onWhite.Pixels[i], &behind = sky.Pixels[i];
        const int difference = white.R + white.G + white.B - pixel.R - pixel.G - pixel.B, clear = difference / 3;
        const auto add = [&](int front, int back) { return static_cast<uint8_t>(std::min(front + clear * back / 255, 255)); };
        if (difference > 5)
            pixel = {add(pixel.R, behind.R), add(pixel.G, behind.G), add(pixel.B, behind.B)};
        pixel.A = 255;
    }
    return picture;
}

void PosterImage::Glow(Picture& picture, float strength, float threshold)
{
    LightGrids narrow = FindBright(picture, threshold), wide = narrow;
    for (size_t channel = 0; channel < 3; ++channel)
    {
        narrow[channel].Blur(std::max(1, picture.Width / 880));
        wide[channel].Blur(std::max(2, picture.Width / 180));
        for (size_t i = 0; i < narrow[channel].Values.size(); ++i)
            narrow[channel].Values[i] = 0.7f * narrow[channel].Values[i] + 0.55f * wide[channel].Values[i];
    }
    const int width = narrow[0].Width, height = narrow[0].Height;
    for (int y = 0; y < picture.Height; ++y)
        for (int x = 0; x < picture.Width; ++x)
        {
            const float fromLow = std::clamp((static_cast<float>(y) + 0.5f) * 0.25f - 0.5f, 0.0f, static_cast<float>(height) - 1.001f);
            const float fromLeft = std::clamp((static_cast<float>(x) + 0.5f) * 0.25f - 0.5f, 0.0f, static_cast<float>(width) - 1.001f);
            const int low = static_cast<int>(fromLow), left = static_cast<int>(fromLeft);
            const float up = fromLow - static_cast<float>(low), right = fromLeft - static_cast<float>(left);
            const auto light = [&](const LightGrid& grid)
            {
                return strength * Lerp(Lerp(grid.At(left, low), grid.At(left + 1, low), right),
                                       Lerp(grid.At(left, low + 1), grid.At(left + 1, low + 1), right), up);
            };
            Color32& pixel = picture.At(x, y);
            pixel = {Add(pixel.R, light(narrow[0])), Add(pixel.G, light(narrow[1])), Add(pixel.B, light(narrow[2]))};
        }
}

void PosterImage::Vignette(Picture& picture, float strength)
{
    for (int y = 0; y < picture.Height; ++y)
        for (int x = 0; x < picture.Width; ++x)
        {
            const float across = 2 * (static_cast<float>(x) + 0.5f) / static_cast<float>(picture.Width) - 1;
            const float up = 2 * (static_cast<float>(y) + 0.5f) / static_cast<float>(picture.Height) - 1;
            const float left = 1 - strength * Smooth(0.35f, 1.0f, 0.7071f * std::hypot(across, up));
            const auto dim = [left](uint8_t channel) { return static_cast<uint8_t>(static_cast<float>(channel) * left); };
            Color32& pixel = picture.At(x, y);
            pixel = {dim(pixel.R), dim(pixel.G), dim(pixel.B)};
        }
}

Picture PosterImage::Middle(const Picture& whole, float width, float height)
{
    Picture part(RoundToInt(static_cast<float>(whole.Width) * width), RoundToInt(static_cast<float>(whole.Height) * height));
    const int left = (whole.Width - part.Width) / 2, low = (whole.Height - part.Height) / 2;
    for (int y = 0; y < part.Height; ++y)
        for (int x = 0; x < part.Width; ++x)
            part.At(x, y) = whole.At(left + x, low + y);
    return part;
}

void PosterImage::Paste(Picture& onto, const Picture& part, int left, int low)
{
    for (int y = 0; y < std::min(part.Height, onto.Height - low); ++y)
        for (int x = 0; x < std::min(part.Width, onto.Width - left); ++x)
            onto.At(left + x, low + y) = part.At(x, y);
}

}
