/*
 * Paints the surface atlas on the CPU and keeps it as one shared texture. The first call of
 * `Texture` runs `Paint`, which asks `PixelOf` for each pixel; later calls return the same
 * pointer.
 */
#include "games/scp/site/looks/SiteAtlas.h"

#include "games/scp/site/looks/atlas/Painters.h"

namespace Zuvo::Games::Scp
{

namespace
{

Color32 PixelOf(int tile, int x, int y)
{
    if (tile >= SurfaceCount)
        return {255, 0, 255};
    const Painters::Dot at{x, y, Painters::Noise(x, y, tile + 1)};
    const auto surface = static_cast<SiteSurface>(tile);
    // The painters are picked by ranges of the enum's order, so a new surface must stand in the
    // block of the painter that knows it.
    Color32 pixel = tile <= static_cast<int>(SiteSurface::Net)            ? Painters::Basic(surface, at)
                    : surface <= SiteSurface::DarkCeiling                 ? Painters::Shell(surface, at)
                    : surface <= SiteSurface::Rug                         ? Painters::Furniture(surface, at)
                    : surface <= SiteSurface::Iron                        ? Painters::Glowing(surface, at)
                                                                          : Painters::Variant(surface, at);
    pixel.A = 255;
    return pixel;
}

}

Picture SiteAtlas::Paint()
{
    Picture picture(Tiles * Px, Tiles * Px);
    for (int y = 0; y < picture.Height; ++y)
        for (int x = 0; x < picture.Width; ++x)
            picture.At(x, y) = PixelOf(x / Px + y / Px * Tiles, x % Px, y % Px);
    return picture;
}

const std::shared_ptr<Texture>& SiteAtlas::Texture()
{
    static const auto texture =
        MakeTexture("zuvo-site-atlas", Paint(), {.Filter = TextureFilter::Point, .Wrap = TextureWrap::Clamp});
    return texture;
}

}
