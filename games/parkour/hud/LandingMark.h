#pragma once

#include "engine/world/Object.h"

namespace Zuvo::Games::Parkour
{

class RunnerAgent;

/// In the air a runner looks farther along than they are, and the sun puts their shadow elsewhere: a disc shows what is straight below.
class LandingMark
{
public:
    /// The disc hangs on that object.
    explicit LandingMark(Object& root);

    /// Each frame.
    void Follow(const RunnerAgent& runner);

private:
    Ref<Object> _disc;
};

}
