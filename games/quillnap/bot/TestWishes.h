#pragma once

#include <array>

namespace Zuvo::Games::Quillnap
{

class EggBotBrain;

/// These only note what a tester wished for, such as a rich bot or a rift now. No room answers: each wish is a line in the log, and the
/// bot plays on as if there were none.
class TestWishes
{
public:
    explicit TestWishes(EggBotBrain& brain) : _brain(brain) {}

    /// With each plan. A wish is noted every four seconds.
    void Note();

    static constexpr int MaxNumber = 25;

private:
    EggBotBrain& _brain;
    double _nextAt = 0.0;
    std::array<double, MaxNumber + 1> _notBefore{};    ///< By the wish's number.
};

}
