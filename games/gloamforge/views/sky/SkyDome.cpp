/*
 * Builds the sky out of a coloured dome, a mesh of stars and, where there is a sun, two discs, all
 * at construction. After that only colours, alphas, rotations and whether a disc is active change,
 * as the owner asks. The stars are generated from the seed, so the same seed, star field and
 * picture quality give the same sky.
 */
#include "games/gloamforge/views/sky/SkyDome.h"

#include "base/Random.h"
#include "games/gloamforge/blocks/SquareLayer.h"
#include "platform/core/App.h"
#include "platform/core/DeviceSettings.h"
#include "platform/scenery/Build.h"
#include "platform/scenery/Halo.h"
#include "platform/scenery/Sky.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Platform;

namespace
{

// StarLevels has one texel for each class and ClassOf returns 0 to 3, so the three change
// together.
constexpr int Classes = 4;    // of stars, from small and dim to large and bright

struct StarField
{
    int Counts[3];               ///< By the quality of the picture.
    float Smallest, Larger;      ///< Half the side of a star of the first class, and what each further class adds.

    int Count() const
    {
        const App* app = App::Instance();
        return Counts[app ? static_cast<int>(app->Settings.Quality) : 1];
    }
};
constexpr StarField BesideTheMoon{{600, 1000, 1500}, 0.011f, 0.005f}, OverTheFarIsles{{220, 360, 520}, 0.009f, 0.0035f};

const std::shared_ptr<Texture>& StarLevels()
{
    static const std::shared_ptr<Texture> texture = []
    {
        Picture picture(Classes, 1);
        picture.Pixels = {{196, 190, 232, 110}, {222, 220, 246, 165}, {240, 240, 255, 215}, {255, 255, 255, 255}};
        return MakeTexture("gloamforge-stars", std::move(picture), {.Filter = TextureFilter::Point, .Wrap = TextureWrap::Clamp});
    }();
    return texture;
}

// For an even roll from 0 to 1, about 55, 27, 14 and 4 stars in a hundred fall into the classes.
int ClassOf(float roll)
{
    return roll < 0.55f ? 0 : roll < 0.82f ? 1 : roll < 0.96f ? 2 : 3;
}

MeshData Stars(uint64_t seed, const StarField& field)
{
    const Vec3 band = Euler(64.0f, 30.0f, 0.0f) * Up;
    Random random(seed);
    MeshData mesh;
    mesh.Clear();
    for (int i = 0, count = field.Count(); i < count; ++i)
    {
        // Equal steps in height cut equal areas from a sphere, so an even y spreads the stars
        // evenly instead of crowding them at the poles. The max keeps rounding from handing sqrt a
        // negative number.
        const float y = 2.0f * random.NextFloat() - 1.0f, r = std::sqrt(std::max(0.0f, 1.0f - y * y)), turn = 360.0f * random.NextFloat();
        Vec3 way = HeadingVector(turn) * r + Up * y;
        // Two stars in five lose 85% of their offset along the band's axis, which gathers them
        // near the plane across it: an offset of 0.6 shrinks to 0.09 before normalizing.
        if (i % 5 < 2)
            way = Normalize(way - band * (0.85f * glm::dot(way, band)));
        const int size = ClassOf(random.NextFloat());
        const Vec3 above = std::abs(way.y) >= 0.95f ? Right : Up;
        const Vec2 texel((static_cast<float>(size) + 0.5f) / Classes, 0.5f);
        const float half = field.Smallest + field.Larger * static_cast<float>(size);
        AddQuad(mesh, way * Sky::Radius, -way, Normalize(above - way * glm::dot(above, way)), half, half, texel, texel);
    }
    return mesh;
}

}

SkyDome::SkyDome(Object& root, uint64_t seed, bool hasSun)
    : _sky(root.AddChild("Sky")), _stars(ZuvoMaterials::NewFade(StarLevels(), Color(0.93f, 0.91f, 1.0f, 0.0f)))
{
    _sky.Add<Sky>().AddDome(White);
    _dome = _sky.Child(0).Get<MeshRenderer>();
    _stars->Queue = QueueSky + 1;
    _starObject = &Build::Part(_sky, "Stars", MakeMesh("Stars", Stars(seed, hasSun ? BesideTheMoon : OverTheFarIsles)), _stars, Zero);
    // The discs stay without an object then, so SetSun and SetMoon are only for a dome with a sun.
    if (!hasSun)
        return;
    _sun.Make(root, 0.6f, Color::Hex(0xFFF6DC), Color::Hex(0xFFE6A8, 0.55f));
    _moon.Make(root, 0.42f, Color::Hex(0xE9EEFF), Color::Hex(0x8FA4DC, 0.5f));
}

void SkyDome::Disc::Make(Object& root, float size, const Color& tint, const Color& shine)
{
    Place = &root.AddChild("Disc");
    Place->Add<Sky>().AddMoon(Forward, size, tint, shine);
    Place->ForEach<MeshRenderer>([this](MeshRenderer& part)
    {
        part.Materials[0]->Queue += 2;    // before the dome and the stars
        Parts.emplace_back(&part, part.ColorOf(0));
    });
}

void SkyDome::Disc::Show(const Vec3& way, float alpha)
{
    Place->SetActive(alpha > 0.0f);
    Place->SetRotation(LookRotation(way));
    // Scaled from the colour kept by Make, not from the current one, or repeated fading would add
    // up. A shine of 0.55 at half alpha comes to 0.275.
    for (const auto& [part, color] : Parts)
        part->SetColor(color.WithAlpha(color.A * alpha));
}

}
