#pragma once

#include <cstdint>
#include <string_view>

namespace Zuvo
{

/// Keys that the program asks for, by their place on the keyboard: a Persian layout leaves W A S D where they were.
enum class Key : uint8_t
{
    None,
    A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
    Digit0, Digit1, Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9,
    Space, Enter, NumpadEnter, Escape, Tab, Backspace, Delete, Home, End, PageUp, PageDown,
    Left, Right, Up, Down,
    LeftShift, RightShift, LeftCtrl, RightCtrl, LeftAlt, RightAlt,
    Minus, Equals, Comma, Period, Slash, Semicolon, Quote, Backquote, LeftBracket, RightBracket, Backslash,
    F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,
    Count
};

/// The part of a binding path behind "<Keyboard>/": "w", "7", "leftShift". Saved bindings hold it: never change one.
std::string_view NameOf(Key key);

}
