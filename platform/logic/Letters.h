#pragma once

namespace Zuvo::Platform::Logic
{

/// Letters and digits of any script; half a surrogate pair doesn't count.
bool IsLetterOrDigit(char16_t unit);
/// Vowel signs and accents that stand on a letter, whether they take room or not.
bool IsCombiningMark(char16_t unit);

}
