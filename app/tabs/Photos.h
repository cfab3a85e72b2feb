#pragma once

#include <filesystem>
#include <optional>

/// What players photograph in games, on this device.
namespace Zuvo::Shell::Photos
{

std::optional<std::filesystem::path> Newest();
/// Taken since the last `SetAside`.
bool IsNew(const std::filesystem::path& photo);
/// They are posted, or belong to somebody who signs out: none of them goes with the next post by itself.
void SetAside();

}
