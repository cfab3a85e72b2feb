#pragma once

#include <optional>
#include <string>

#include "engine/web/Json.h"
#include "engine/world/Files.h"
#include "engine/world/World.h"

namespace Zuvo::Shell
{

/// What a player has built and not saved, by the id of the backend's record that it changes. Phones close apps that are out of sight:
/// it outlives that, and is still unsaved when its page opens again.
namespace UnsavedWork
{

inline std::string KeyOf(const std::string& id)
{
    return "zuvo.unsaved." + id;
}

/// It is written to the disk when the app is put away, and once a minute while one builds, for a power cut gives no notice.
template <typename Work>
void Keep(const std::string& id, const Work& work)
{
    static double next = 0.0;
    Preferences::Set(KeyOf(id), ToJson(work));
    if (Clock::Real() < next)
        return;
    next = Clock::Real() + 60.0;
    Preferences::Save();
}

/// For what was saved or thrown away. Gone from the disk at once, or it would be back after a crash.
inline void Drop(const std::string& id)
{
    if (Preferences::Get(KeyOf(id)).empty())
        return;
    Preferences::Delete(KeyOf(id));
    Preferences::Save();
}

/// Also none when it can't be read.
template <typename Work>
std::optional<Work> Read(const std::string& id)
{
    try
    {
        return FromJson<Work>(Preferences::Get(KeyOf(id)));
    }
    catch (const JsonError&)
    {
        return std::nullopt;
    }
}

}

}
