#include <cstdlib>
#include <filesystem>
#include <set>

#include <gtest/gtest.h>

#include "base/EnumNames.h"
#include "engine/graphics/GraphicsDevice.h"
#include "engine/ui/Label.h"
#include "engine/ui/Panel.h"
#include "engine/world/Files.h"
#include "engine/world/World.h"
#include "games/scp/site/looks/SiteAtlas.h"
#include "games/scp/site/looks/ZoneLook.h"

using namespace Zuvo;
using namespace Zuvo::Games::Scp;

namespace
{

constexpr int Px = SiteAtlas::Px;

Picture PictureOf(const Picture& atlas, int surface)
{
    Picture picture(Px, Px);
    for (int y = 0; y < Px; ++y)
        for (int x = 0; x < Px; ++x)
            picture.At(x, y) = atlas.At(surface % SiteAtlas::Tiles * Px + x, surface / SiteAtlas::Tiles * Px + y);
    return picture;
}

}

/// A surface that somebody forgot would look like another of its group.
TEST(SiteAtlas, EverySurfaceHasAPictureOfItsOwn)
{
    const Picture atlas = SiteAtlas::Paint();
    std::set<std::string> known;
    for (int surface = 0; surface < SurfaceCount; ++surface)
    {
        std::string pixels;
        for (const Color32& pixel : PictureOf(atlas, surface).Pixels)
        {
            EXPECT_EQ(pixel.A, 255);
            pixels += std::to_string(pixel.Packed()) + " ";
        }
        EXPECT_TRUE(known.insert(pixels).second) << surface;
    }
    EXPECT_EQ(atlas.Pixels.back(), Color32(255, 0, 255)) << "no surface, but easily noticed";
}

/// All of them large, with their names. ZUVO_PICTURES names the folder the sheet goes to.
TEST(SiteAtlas, Sheet)
{
    const char* folder = std::getenv("ZUVO_PICTURES");
    if (!folder)
        GTEST_SKIP() << "nobody looks";
    constexpr int Columns = 15, Wide = 128, High = 150;
    World world;
    GraphicsDevice device(world);
    Panel panel;
    panel.Settings.Target = MakeRenderTexture("Sheet", Columns * Wide, (SurfaceCount / Columns + 1) * High, 1);
    panel.Settings.ReferenceSize = {Columns * Wide, (SurfaceCount / Columns + 1) * High};
    panel.Settings.ClearTarget = true;
    panel.Settings.ClearColor = Color::Hex(0x14161C);
    const Picture atlas = SiteAtlas::Paint();
    constexpr auto Names = NamesOf<SiteSurface, SurfaceCount>();
    for (int i = 0; i < SurfaceCount; ++i)
    {
        Element& tile = panel.Root().Add(std::make_shared<Element>());
        tile.Style()
            .Position(Placement::Absolute)
            .Left(i % Columns * Wide + 4)
            .Top(i / Columns * High + 4)
            .Width(Wide - 8)
            .Height(Wide - 8);
        tile.SetImage(MakeTexture("Surface", PictureOf(atlas, i), {.Filter = TextureFilter::Point}));
        Label& name = panel.Root().Add(std::make_shared<Label>(Names[static_cast<size_t>(i)]));
        name.Style()
            .Position(Placement::Absolute)
            .Left(i % Columns * Wide + 4)
            .Top(i / Columns * High + Wide - 2)
            .FontSize(15)
            .TextColor(White);
    }
    panel.Update(1);
    panel.Draw();
    WriteFile(std::filesystem::path(folder) / "site-atlas.png", EncodePng(panel.Settings.Target->Read()));
}

TEST(ZoneLooks, AnswerForEveryZoneAndVisit)
{
    using namespace Logic;
    const ZoneLook& offices = SiteLooks::For(ZoneKind::Offices);
    EXPECT_EQ(SiteLooks::Tint(offices, 0), White);
    EXPECT_EQ(SiteLooks::Tint(offices, 3), White);
    EXPECT_EQ(SiteLooks::Tint(offices, 1), Color::Hex(0xFFF0DC));
    EXPECT_TRUE(SiteLooks::For(static_cast<ZoneKind>(200)).TallQuad) << "no zone looks like the first";
    EXPECT_EQ(SiteLooks::For(ZoneKind::VillageRain).Ambience, "amb.rain");
    EXPECT_EQ(SiteLooks::Swap(ZoneKind::VillageWinter, SiteSurface::Hay), SiteSurface::Snow);
    EXPECT_EQ(SiteLooks::Swap(ZoneKind::VillageSummer, SiteSurface::Hay), SiteSurface::Hay);
}
