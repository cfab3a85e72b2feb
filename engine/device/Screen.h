#pragma once

#include <string_view>

#include "base/Math.h"

namespace Zuvo
{

/// The window, or the picture that stands for it when there is no display.
namespace Screen
{

int Width();
int Height();
/// Dots per inch; 96 where the device does not know.
float Dpi();

struct Area
{
    float X = 0.0f, Y = 0.0f, Width = 0.0f, Height = 0.0f;
};
/// The part no notch or rounded corner covers: pixels, y from the bottom edge.
Area SafeArea();
/// By name, for probes: Portrait, PortraitUpsideDown, LandscapeLeft, LandscapeRight or Unknown.
std::string_view Orientation();

/// For windows as they resize, and for tests and tools that stand in for another device.
void SetSize(int width, int height);
void SetDpi(float dpi);
void SetSafeArea(const Area& area);
/// What notch and rounded corners take from each edge, in pixels. A phone tells on a thread of its own.
void Cover(int left, int top, int right, int bottom);

}

}
