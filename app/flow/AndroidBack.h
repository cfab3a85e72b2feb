#pragma once

#include "base/Event.h"

namespace Zuvo::Shell
{

/// A phone's back key. Android 13 and later hand it only to apps that ask for it; before that it arrives as the Escape key,
/// and nothing here happens.
class AndroidBack
{
public:
    /// On the main thread, once for each press.
    static inline Event<> Pressed;

    /// Takes the key over where that is needed. Call it as often as you like: if one try fails, the next may work.
    static void Ensure();
    /// Presses come through Pressed.
    static bool Hooked() { return _hooked; }

private:
    static inline bool _hooked = false;
};

}
