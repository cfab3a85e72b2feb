#include "platform/core/FirstTime.h"

#include "base/Text.h"
#include "engine/world/Files.h"

namespace Zuvo::Platform
{

bool FirstTime(std::string_view what)
{
    const std::string key = "zuvo.told_" + std::string(what);
    if (!Preferences::Get(key).empty())
        return false;
    Preferences::Set(key, "1");
    Preferences::Save();
    return true;
}

}
