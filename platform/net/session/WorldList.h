#pragma once

#include <algorithm>
#include <map>
#include <vector>

#include "engine/world/World.h"

namespace Zuvo::Platform
{

/// Answers "who is here?": every `T` of a world, in the order in which they came. A process may hold several worlds, such as a
/// server and its clients in a test, and each knows its own.
///
///     static const std::vector<DashAgent*>& All() { return WorldList<DashAgent>::Here(); }
///     void Spawned() override { WorldList<DashAgent>::Add(*this); }
///     void Despawned() override { WorldList<DashAgent>::Remove(*this); }
template <typename T>
class WorldList
{
public:
    /// Those of the world whose frame is running.
    static const std::vector<T*>& Here() { return _lists[&World::Current()]; }

    /// Once, however often it is called.
    static void Add(T& one)
    {
        if (std::vector<T*>& list = _lists[&one.InWorld()]; std::ranges::find(list, &one) == list.end())
            list.push_back(&one);
    }
    static void Remove(T& one) { std::erase(_lists[&one.InWorld()], &one); }

private:
    inline static std::map<const World*, std::vector<T*>> _lists;
};

}
