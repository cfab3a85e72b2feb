#include "engine/device/Keys.h"

#include <iterator>

namespace Zuvo
{

namespace
{

constexpr std::string_view Names[] = {
    "", "a", "b", "c", "d", "e", "f", "g", "h", "i", "j", "k", "l", "m", "n", "o", "p", "q", "r", "s", "t", "u", "v", "w",
    "x", "y", "z", "0", "1", "2", "3", "4", "5", "6", "7", "8", "9",
    "space", "enter", "numpadEnter", "escape", "tab", "backspace", "delete", "home", "end", "pageUp", "pageDown",
    "leftArrow", "rightArrow", "upArrow", "downArrow",
    "leftShift", "rightShift", "leftCtrl", "rightCtrl", "leftAlt", "rightAlt",
    "minus", "equals", "comma", "period", "slash", "semicolon", "quote", "backquote", "leftBracket", "rightBracket",
    "backslash",
    "f1", "f2", "f3", "f4", "f5", "f6", "f7", "f8", "f9", "f10", "f11", "f12"};
static_assert(std::size(Names) == static_cast<size_t>(Key::Count));

}

std::string_view NameOf(Key key)
{
    return Names[static_cast<size_t>(key)];
}

}
