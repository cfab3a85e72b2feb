#pragma once

#include <string>
#include <string_view>
#include <vector>

/// The options a debug build was started with, all beginning "-zuvo-". A release build has none.
namespace Zuvo::Platform::LaunchArgs
{

const std::vector<std::string>& All();
bool Has(std::string_view name);
/// Whatever follows the option, or the fallback when it is missing or last.
std::string Get(std::string_view name, std::string_view fallback = {});
/// At blanks; double quotes group and vanish.
std::vector<std::string> Split(std::string_view line);
/// For tests, and for the program's main function.
void Set(std::vector<std::string> options);

}
