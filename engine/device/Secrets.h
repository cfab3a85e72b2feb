#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace Zuvo
{

/// Texts that only this app may read, such as the saved sign-in: on a phone encrypted with a key of Android's keystore, elsewhere
/// each in a file of its own in the data folder, readable by its owner alone. Failures throw: a sign-in that was not saved must
/// not pass for one that was.
namespace Secrets
{

void Put(std::string_view key, std::string_view text);
/// Exactly what was put; none for a key never put or removed.
std::optional<std::string> Get(std::string_view key);
void Remove(std::string_view key);

}

}
