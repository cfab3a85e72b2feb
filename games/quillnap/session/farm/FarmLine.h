#pragma once

#include <string>

namespace Zuvo::Games::Quillnap
{

namespace Logic
{
struct FarmState;
}

/// All that a farm holds, in one line for the log.
std::string FarmLine(const std::string& userId, const Logic::FarmState& farm, bool kept);

}
