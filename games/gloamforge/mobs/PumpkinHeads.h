#pragma once

#include <vector>

#include "engine/world/Object.h"

namespace Zuvo::Games::Gloamforge
{

class CraftAgent;
class CraftRunner;

/// The carved pumpkins that players wear.
class PumpkinHeads
{
public:
    /// Puts them on, takes them off, and moves them to figures that were built anew.
    void Update(const CraftRunner& runner);

private:
    struct Worn
    {
        Ref<CraftAgent> Agent;
        Ref<Object> Head, Box;
    };

    std::vector<Worn> _worn;
};

}
