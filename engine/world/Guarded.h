#pragma once

#include <exception>
#include <string>
#include <typeinfo>

#include "base/LogOutput.h"
#include "engine/world/Ref.h"

namespace Zuvo
{

class Component;

/// A type's name without its namespaces.
std::string TypeName(const std::type_info& type);

/// For errors: the component's type and its object, as in `RaceHud of "Race"`. Other layers add theirs.
std::string Describe(const Component& component);
inline std::string Describe(const char* what) { return what; }
template <typename T>
std::string Describe(const Ref<T>& target)
{
    return target ? Describe(*target) : "Something that is gone";
}

/// Runs a piece of the game's code. Its failure ends that call only, and is logged with the place: what `Describe` says of `where`, which
/// is asked only then, since most of these calls run each frame.
template <typename Call, typename Where>
void Guarded(const Call& call, const Where& where)
{
    try
    {
        call();
    }
    catch (const std::exception& failure)
    {
        LogLine(LogLevel::Error, Describe(where) + ": " + failure.what());
    }
}

}
