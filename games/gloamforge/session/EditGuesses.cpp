#include "games/gloamforge/session/EditGuesses.h"

#include <algorithm>

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;

EditGuesses::Place EditGuesses::Find(Place from, const Cell& cell)
{
    return std::find_if(from, _waiting.end(), [&](const Waiting& guess) { return guess.Cell == cell; });
}

bool EditGuesses::Guess(VoxelGrid& world, const Cell& cell, Block block, uint32_t request, float now)
{
    const Block before = world.Get(cell);
    if (!world.Set(cell, block))
        return false;
    _waiting.push_back({cell, block, before, request, now});
    return true;
}

void EditGuesses::Apply(VoxelGrid& world, const Cell& cell, Block block)
{
    const Place first = Find(_waiting.begin(), cell);
    const bool asGuessed = first != _waiting.end() && first->Block == block;
    if (asGuessed && Find(first + 1, cell) != _waiting.end())
    {
        _waiting.erase(first);    // and what came after it still shows
        return;
    }
    std::erase_if(_waiting, [&](const Waiting& guess) { return guess.Cell == cell; });
    world.Set(cell, block);
}

void EditGuesses::Refused(VoxelGrid& world, uint32_t request)
{
    const Place guess = std::ranges::find(_waiting, request, &Waiting::Request);
    if (guess != _waiting.end())
        TakeBack(world, guess);
}

void EditGuesses::Expire(VoxelGrid& world, float now)
{
    while (!_waiting.empty() && now - _waiting.front().At >= SilenceSeconds)
        TakeBack(world, _waiting.begin());
}

void EditGuesses::TakeBack(VoxelGrid& world, Place guess)
{
    const Waiting wrong = *guess;
    const Place later = Find(_waiting.erase(guess), wrong.Cell);
    if (later != _waiting.end())
    {
        later->Before = wrong.Before;
        return;
    }
    _restoring = true;
    world.Set(wrong.Cell, wrong.Before);
    _restoring = false;
}

}
