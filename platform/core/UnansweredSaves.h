#pragma once

#include <algorithm>
#include <cstdint>
#include <vector>

#include "engine/web/Json.h"
#include "platform/logic/SimRandom.h"

namespace Zuvo::Platform
{

/// What an editor has sent since a save last went well. Answers get lost, so the backend may have stored any of it: what is there now
/// is somebody else's work only if it isn't `Known`. Hashes do, and stay small however often a save fails.
struct UnansweredSaves
{
    std::vector<uint64_t> Hashes;

    template <typename Work>
    void Add(const Work& sent)
    {
        if (!Known(sent))
            Hashes.push_back(HashOf(sent));
    }
    template <typename Work>
    bool Known(const Work& stored) const
    {
        return std::ranges::find(Hashes, HashOf(stored)) != Hashes.end();
    }

private:
    /// The same in every version of the app, for it lies on the disk.
    template <typename Work>
    static uint64_t HashOf(const Work& work)
    {
        return Logic::SimRandom::SeedFrom(ToJson(work));
    }
};
BOOST_DESCRIBE_STRUCT(UnansweredSaves, (), (Hashes))

}
