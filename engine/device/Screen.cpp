#include "engine/device/Screen.h"

#include <optional>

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
