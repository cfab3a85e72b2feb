#pragma once

#include "engine/graphics/Camera.h"
#include "engine/graphics/Picture.h"

namespace Zuvo::Shell
{

/// A painted sky, for posters whose world has none of its own.
struct PosterSky
{
    Color Zenith = Clear;              ///< At the top.
    Color Horizon = Clear;
    Vec3 MoonDirection{0.0f};          ///< From the camera.
    float MoonRadius = 0.0f;           ///< Share of the picture's height; 0 for no moon.
    Color Moon = Clear;
    Color MoonShade = Clear;           ///< The colour of the moon's dark markings.
    Color Halo = Clear;                ///< Around the moon, and a little on the clouds.
    int Stars = 0;
    int Clouds = 0;                    ///< Near the moon, and only with it.
    Color Cloud = Clear;
    Color AuroraLow = Clear;           ///< At its lower edge. Alpha is how strong it shines.
    Color AuroraHigh = Clear;
    float AuroraFrom = 0.2f;           ///< Where it begins, as a share of the way from the horizon to the top.
    int Seed = 1;
};

/// What posters get after they were drawn. Pictures are of any size; row 0 is the lowest.
namespace PosterImage
{

/// What the camera would see of that sky. Its field of view and aspect must be the poster's.
Picture PaintSky(const PosterSky& sky, const Camera& camera, int width, int height);
/// A scene before a sky: the scene was drawn twice, over clear black and over white, which tells how much of each pixel it covers.
Picture Behind(const Picture& onBlack, const Picture& onWhite, const Picture& sky);
/// Light spills out of what is brighter than the threshold, 0 to 1.
void Glow(Picture& picture, float strength, float threshold);
/// Darkens toward the corners, with strength 1 to black.
void Vignette(Picture& picture, float strength);

/// The middle of a picture, as shares of its width and height.
Picture Middle(const Picture& whole, float width, float height);
/// Lays a picture onto another, from that pixel on to the right and up. What doesn't fit is left out.
void Paste(Picture& onto, const Picture& part, int left, int low = 0);

}

}
