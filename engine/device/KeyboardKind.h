#pragma once

namespace Zuvo
{

/// What a phone's keyboard is told that it types. It corrects only Text, and neither shows nor learns a Password.
enum class KeyboardKind { Text, Password, Email, WebAddress };

/// For the next time that the keyboard on the screen opens. Does nothing on a desktop.
void ChooseKeyboard(KeyboardKind kind);

}
