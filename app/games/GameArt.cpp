#include "app/games/GameArt.h"

#include <deque>
#include <map>

#include "base/Random.h"
#include "engine/graphics/Texture.h"
#include "engine/ui/VectorPainter.h"
#include "engine/world/Files.h"
#include "engine/world/Tasks.h"
#include "engine/world/World.h"
#include "platform/core/Log.h"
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

/// A hill in the night with the game's sign before the moon. The upper corners stay calm, for badges.
Picture Draw(std::string_view gameId, const Color& accent)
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

/// Pages that open again find their pictures ready. Keeping every picture would fill a phone's memory.
void Keep(const std::shared_ptr<Texture>& texture)
{
    constexpr size_t Most = 24;
    static std::deque<std::shared_ptr<Texture>> recent;
    std::erase(recent, texture);
    recent.push_back(texture);
    if (recent.size() > Most)
        recent.pop_front();
}

/// A page's pictures are ready at the same moment, and the graphics chip takes its time for each: one a frame holds nothing up. Where
/// frames are slow anyway, up to three share one.
bool MayShow()
{
    static int frame = -1, left = 0;
    if (std::exchange(frame, Clock::Frame()) != Clock::Frame())
        left = std::min(1 + static_cast<int>(Clock::Delta() * 30.0f), 3);
    return left-- > 0;
}

/// Off the main thread, which has frames to draw. Nobody keeps the texture before it is read: the world may end first.
Task<> Read(std::shared_ptr<Texture> texture, std::filesystem::path file)
{
    const auto read = [file] { return DecodePicture(ReadFile(file).value_or("")); };
    std::optional<Picture> picture = co_await OnWorker(read);
    if (!picture)
    {
        Platform::Log::Warn("This is no picture: " + texture->Name);
        co_return;
    }
    while (!MayShow())
        co_await NextFrame();
    texture->Edit() = std::move(*picture);
    texture->Release();
    Keep(texture);
}

}

std::shared_ptr<Texture> LoadArt(const std::string& name, Int2 shape)
{
    static std::map<std::string, std::weak_ptr<Texture>> made;
    std::weak_ptr<Texture>& known = made[name];
    std::shared_ptr<Texture> texture = known.lock();
    if (texture && texture->Width() > shape.x)
        Keep(texture);
    if (texture)
        return texture;
    const auto file = Resources::Find(name);
    if (!file)
        return nullptr;
    known = texture = MakeTexture(name, Picture(shape.x, shape.y), {.Wrap = TextureWrap::Clamp, .Mips = true});
    Start(Read(texture, *file));
    return texture;
}

const bool Lent = (Platform::GameFacts::PictureOf = [](std::string_view gameId) { return GameArt::For(gameId); }, true);

std::shared_ptr<Texture> GameArt::For(std::string_view gameId, std::string_view accent)
{
    if (gameId.empty())
        return nullptr;
    const std::string id(gameId);
    if (auto made = LoadArt("Zuvo/GameArt/" + id, {16, 9}))
        return made;
    static std::map<std::string, std::shared_ptr<Texture>> drawn;
    auto& texture = drawn[id];
    if (!texture)
        texture = MakeTexture("Sign of " + id, Draw(gameId, Color::Parse(accent).value_or(Color::Hex(0x6D5BD0))),
                              {.Wrap = TextureWrap::Clamp, .Mips = true});
    return texture;
}

}
