#pragma once

#include <cstddef>

namespace Zuvo::Games::Gloamforge
{

class Surroundings;

/// Has the sounds of a realm's creatures made one after the other before they are needed, so that the first cry doesn't halt
/// the game.
class RealmSounds
{
public:
    void Prepare(const Surroundings& around);

private:
    size_t _next = 0;
    int _tries = 0;
    double _askAt = 0.0;
};

}
