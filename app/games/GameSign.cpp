#include "app/games/GameSign.h"

#include "base/Random.h"
#include "engine/ui/VectorPainter.h"
#include "platform/ui/GameFacts.h"

namespace Zuvo::Shell
{

namespace
{

constexpr float Width = 512.0f, Height = 288.0f;
constexpr Color Night = Color::Hex(0x12162C), Moonlight = Color::Hex(0xF6ECC9);

void Disc(VectorPainter& painter, const Vec2& center, float radius, const Color& color)
{
    painter.FillColor = color;
    painter.BeginPath();
    painter.Arc(center, radius, 0, 360);
    painter.ClosePath();
    painter.Fill();
}

void Box(VectorPainter& painter, float top, float height, const Color& color)
{
    painter.FillColor = color;
    painter.BeginPath();
    painter.MoveTo({0, top});
    painter.LineTo({Width, top});
    painter.LineTo({Width, top + height});
    painter.LineTo({0, top + height});
    painter.ClosePath();
    painter.Fill();
}

void Hill(VectorPainter& painter, float left, float middle, float right, const Color& color)
{
    painter.FillColor = color;
    painter.BeginPath();
    painter.MoveTo({0, Height});
    painter.LineTo({0, left});
    painter.CurveTo({Width * 0.25f, middle}, {Width * 0.7f, middle}, {Width, right});
    painter.LineTo({Width, Height});
    painter.ClosePath();
    painter.Fill();
}

}

Picture PaintGameSign(std::string_view gameId, const Color& accent)
{
    VectorPainter painter({0, 0, Width, Height}, Moonlight);
    constexpr int Bands = 5;
    for (int i = 0; i < Bands; ++i)
        Box(painter, Height * i / Bands, Height / Bands + 1, Lerp(Night, accent, 0.18f + 0.1f * i));
    uint32_t seed = 7;
    for (const char letter : gameId)
        seed = seed * 31 + static_cast<uint8_t>(letter);
    Random random(seed);
    for (int i = 0; i < 26; ++i)
    {
        const Vec2 star(random.Range(0.0f, Width), random.Range(0.0f, Height * 0.6f));
        Disc(painter, star, random.Range(0.7f, 1.9f), Moonlight.WithAlpha(0.8f));
    }

    const Vec2 center(Width * 0.5f, Height * 0.48f);
    Disc(painter, center, 108, Moonlight.WithAlpha(0.06f));
    Disc(painter, center, 88, Moonlight.WithAlpha(0.1f));
    Disc(painter, center, 70, Moonlight);
    Hill(painter, 236, 186, 250, Lerp(Night, accent, 0.55f));
    Hill(painter, 262, 244, 224, Lerp(Night, accent, 0.3f));
    const GameFacts* facts = GameFacts::Of(gameId);
    Icons::Draw(painter, facts ? facts->Sign : IconId::Blink, {center.x - 46, center.y - 46, 92, 92}, Lerp(Night, accent, 0.25f));

    const VectorImage drawn = painter.Render(1.0f);
    Picture picture(static_cast<int>(Width), static_cast<int>(Height), Color32(Night));
    for (int y = 0; y < picture.Height; ++y)
        for (int x = 0; x < picture.Width; ++x)
        {
            const Int2 from = Int2(x, y) - drawn.Corner;
            if (from.x < 0 || from.y < 0 || from.x >= drawn.Width || from.y >= drawn.Height)
                continue;
            Color32& pixel = picture.At(x, picture.Height - 1 - y);
            pixel = drawn.Pixels[static_cast<size_t>(from.y) * drawn.Width + from.x];
            pixel.A = 255;
        }
    return picture;
}

}
