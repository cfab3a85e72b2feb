#pragma once

#include <filesystem>
#include <optional>
#include <string_view>

#include "engine/web/Server.h"

namespace Zuvo::Backend
{

/// What a phone's browser finds at the backend's address: a page with one button, and behind it the app.
namespace DownloadPage
{

/// None for a path that belongs to somebody else. Without the app the page says so.
std::optional<WebAnswer> Answer(std::string_view path, const std::filesystem::path& app);

}

}
