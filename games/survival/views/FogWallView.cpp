#include "games/survival/views/FogWallView.h"

#include "base/Random.h"
#include "games/survival/forest/SurvivalLayout.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Survival
{

using namespace Platform;

namespace
{

constexpr Color WallDay = Color::Hex(0xC4CCCA), WallNight = Color::Hex(0x2A3344);
constexpr int Sides = 160;
constexpr float Height = 14;        // metres
constexpr float Repeats = 24;       // of the picture, once around
constexpr float DriftPerSecond = 0.012f;

/// Thick below, and torn above.
std::shared_ptr<Texture> PaintFog()
{
    constexpr int Columns = 128, Rows = 64;
    Picture picture(Columns, Rows);
    for (int row = 0; row < Rows; ++row)
        for (int column = 0; column < Columns; ++column)
        {
            const auto x = static_cast<float>(column), y = static_cast<float>(row);
            const float billow = 0.6f * Zuvo::Noise(0.09f * x, 0.06f * y) + 0.4f * Zuvo::Noise(0.025f * x + 7, 0.02f * y);
            const float left = std::pow(1 - y / (Rows - 1), 1.3f);
            picture.At(column, row) = Color32(White.WithAlpha(Clamp01(left * (0.55f + 0.45f * Clamp01(billow)))));
        }
    return MakeTexture("FogWall", std::move(picture), {.Filter = TextureFilter::Trilinear, .Mips = true, .Anisotropy = 2});
}

}

FogWallView::FogWallView(const SurvivalRunner& runner, Object& root) : _runner(runner)
{
    auto fog = ZuvoMaterials::NewFade(PaintFog(), WallDay);
    fog->Hidden = HiddenFaces::None;
    fog->Queue = QueueFade - 1;    // Behind all that shines this side of it.
    _wall = root.AddChild("FogWall").Add<MeshRenderer>(MakeMesh("FogWall"), std::move(fog));
    _wall->Casting = ShadowCasting::Off;
}

void FogWallView::Show(const Moment& now)
{
    SetFogWall(SurvivalLayout::FogWall(_runner.FireLevel), now.Time);
    RollFogWall(now.Time);
    Material& fog = *_wall->Materials[0];
    fog.BaseColor = Lerp(WallDay, WallNight, now.Darkness).WithAlpha(0.92f);
    fog.MapOffset.x = Wrap(now.Time * DriftPerSecond, 1);
}

/// The first one stands at once.
void FogWallView::SetFogWall(float radius, float time)
{
    if (radius == _target)
        return;
    _target = radius;
    _from = _radius < 0 ? radius : _radius;
    _rollStart = time;
}

void FogWallView::RollFogWall(float time)
{
    if (_radius != _target)
        DrawFogWall(SmoothStep(_from, _target, (time - _rollStart) / FogRollSeconds));
}

/// Two upright rings, and a skirt that hides where they meet the ground.
void FogWallView::DrawFogWall(float radius)
{
    _radius = radius;
    const bool stands = radius < SurvivalLayout::HalfSize - 1.5f;
    _wall->SetEnabled(stands);
    if (!stands)
        return;
    MeshData& data = _wall->Mesh->Edit();
    data.Clear();
    struct Rim
    {
        float Radius, Height, V;
    };
    const auto band = [&](const Rim& low, const Rim& high, float shift)
    {
        const auto first = static_cast<uint32_t>(data.Positions.size());
        for (int i = 0; i <= Sides; ++i)
            for (const Rim& rim : {low, high})
            {
                data.Positions.push_back(HeadingVector(360.0f * static_cast<float>(i) / Sides) * rim.Radius + Up * rim.Height);
                data.Normals.push_back(Up);
                data.Uvs.push_back({shift + Repeats * static_cast<float>(i) / Sides, rim.V});
            }
        for (uint32_t at = first; at < first + 2 * Sides; at += 2)
            data.Triangles[0].insert(data.Triangles[0].end(), {at, at + 1, at + 2, at + 2, at + 1, at + 3});
    };
    for (const float ring : {0.0f, 1.0f})
        band({radius + 0.6f + 2.6f * ring, -0.2f, 0}, {radius + 0.6f + 2.6f * ring, Height, 1}, 0.37f * ring);
    band({radius + 0.6f, 0.09f, 0.02f}, {radius - 9, 0.09f, 0.98f}, 0);
}

}
