#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace Zuvo::Platform::Logic::ChatText
{

inline constexpr int MaxLength = 160;    ///< The longest chat line in a match, in code points.

/// The line as others may see it: no control or direction characters, no more marks on a letter than any script needs, one blank
/// where there was white space. None when it is empty, too long or holds a link.
std::optional<std::string> Clean(std::string_view input, int maxLength);
/// A web address, or what reads like one.
bool HasLink(std::string_view text);
int CodePoints(std::string_view text);

/// What players wrote, each line in its own direction: an English question keeps its mark at the end in a Persian app.
std::string Directed(std::string_view text);
/// Who said what, as chats show it.
std::string Said(std::string_view name, std::string_view text);

}
