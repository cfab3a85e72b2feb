#include "app/home/HomePage.h"

#include <map>

namespace Zuvo::Shell::HomePages
{

namespace
{

std::map<std::string, Maker, std::less<>>& Table()
{
    static std::map<std::string, Maker, std::less<>> table;
    return table;
}

}

bool Register(std::string name, Maker make)
{
    return Table().emplace(std::move(name), std::move(make)).second;
}

std::unique_ptr<HomePage> Make(std::string_view name, const PagePlace& place)
{
    const auto found = Table().find(name);
    return found == Table().end() ? nullptr : found->second(place);
}

}
