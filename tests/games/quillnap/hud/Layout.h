#pragma once

#include <string>
#include <vector>

namespace Zuvo::Platform
{
class UiRoot;
}

namespace Zuvo::Games::Quillnap::Testing
{

/// What is cut off, and what lies over something else. In a file of its own: the app and its namespace have one name.
std::vector<std::string> FaultsOf(const Platform::UiRoot& ui);

}
