#include "engine/device/KeyboardKind.h"

#include "engine/device/Java.h"

namespace Zuvo
{

void ChooseKeyboard([[maybe_unused]] KeyboardKind kind)
{
#ifdef __ANDROID__
    constexpr const char* Names[] = {"text", "password", "email", "web address"};
    CallJava("org/libsdl/app/ZuvoKeyboard", "choose", {Names[static_cast<int>(kind)]});
#endif
}

}
