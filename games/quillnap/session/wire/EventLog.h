#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace Zuvo::Games::Quillnap
{

namespace Logic
{
class EggSim;
struct SimEvent;
}

/// What an event says in the server's log, right after the step that brought it; empty for most.
std::string EventLine(const Logic::EggSim& room, const Logic::SimEvent& event);

/// Something that the app pays coins for.
struct PaidActivity
{
    std::string_view Kind;
    double Seconds;    ///< It took.
};
/// `secondsHere`: since the player came.
std::optional<PaidActivity> ActivityOf(const Logic::EggSim& room, const Logic::SimEvent& event, double secondsHere);

}
