#include "engine/world/Guarded.h"

#include <boost/core/demangle.hpp>

#include "engine/world/Object.h"

namespace Zuvo
{

std::string TypeName(const std::type_info& type)
{
    const std::string name = boost::core::demangle(type.name());
    return name.substr(name.rfind(':') + 1);
}

std::string Describe(const Component& component)
{
    return TypeName(typeid(component)) + " of \"" + component.Owner().Name + "\"";
}

}
