#include "engine/device/Screen.h"

#include <atomic>
#include <optional>

#include <SDL_video.h>
#ifdef __ANDROID__
#include <jni.h>
#endif

namespace Zuvo::Screen
{

namespace
{

int PixelWidth = 1600;
int PixelHeight = 900;
float DotsPerInch = 96.0f;
std::optional<Area> Safe;

struct Edges
{
    int16_t Left = 0, Top = 0, Right = 0, Bottom = 0;
};
std::atomic<Edges> Covered;

}

int Width() { return PixelWidth; }
int Height() { return PixelHeight; }
float Dpi() { return DotsPerInch; }

Area SafeArea()
{
    const Edges covered = Covered;
    return Safe.value_or(Area{static_cast<float>(covered.Left), static_cast<float>(covered.Bottom),
                              static_cast<float>(PixelWidth - covered.Left - covered.Right),
                              static_cast<float>(PixelHeight - covered.Top - covered.Bottom)});
}

std::string_view Orientation()
{
    // A desktop's screen says nothing; its shape does.
    constexpr std::string_view Names[] = {"Unknown", "LandscapeLeft", "LandscapeRight", "Portrait", "PortraitUpsideDown"};
    const SDL_DisplayOrientation turned = SDL_GetDisplayOrientation(0);
    return turned != SDL_ORIENTATION_UNKNOWN ? Names[turned] : PixelWidth >= PixelHeight ? "LandscapeLeft" : "Portrait";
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

void Cover(int left, int top, int right, int bottom)
{
    Covered = Edges{static_cast<int16_t>(left), static_cast<int16_t>(top), static_cast<int16_t>(right), static_cast<int16_t>(bottom)};
}

}

#ifdef __ANDROID__
extern "C" JNIEXPORT void JNICALL Java_com_zuvo_platform_ZuvoActivity_cover(JNIEnv*, jclass, jint left, jint top, jint right, jint bottom)
{
    Zuvo::Screen::Cover(left, top, right, bottom);
}
#endif
