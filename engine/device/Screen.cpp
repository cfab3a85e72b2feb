#include "engine/device/Screen.h"

#include <optional>

#include <SDL_video.h>

namespace Zuvo::Screen
{

namespace
{

int PixelWidth = 1600;
int PixelHeight = 900;
float DotsPerInch = 96.0f;
std::optional<Area> Safe;

}

int Width() { return PixelWidth; }
int Height() { return PixelHeight; }
float Dpi() { return DotsPerInch; }

Area SafeArea()
{
    return Safe.value_or(Area{0.0f, 0.0f, static_cast<float>(PixelWidth), static_cast<float>(PixelHeight)});
}

std::string_view Orientation()
{
    // A desktop's screen says nothing; its shape does.
    constexpr std::string_view names[] = {"Unknown", "LandscapeLeft", "LandscapeRight", "Portrait", "PortraitUpsideDown"};
    const SDL_DisplayOrientation turned = SDL_GetDisplayOrientation(0);
    return turned != SDL_ORIENTATION_UNKNOWN ? names[turned] : PixelWidth >= PixelHeight ? "LandscapeLeft" : "Portrait";
}

void SetSize(int width, int height)
{
    PixelWidth = width;
    PixelHeight = height;
    Safe.reset();
}

void SetDpi(float dpi)
{
    DotsPerInch = dpi <= 1.0f ? 96.0f : dpi;
}

void SetSafeArea(const Area& area)
{
    Safe = area;
}

}
