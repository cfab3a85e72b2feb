#include "platform/records/Localized.h"

namespace Zuvo::Platform
{

const std::string& Localized::Get(std::string_view language) const
{
    const bool english = language == "en";
    const std::string& wanted = english ? En : Fa;
    return !wanted.empty() ? wanted : english ? Fa : En;
}

}
