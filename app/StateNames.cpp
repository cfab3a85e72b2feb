#include "app/StateNames.h"

#include <boost/describe/enum.hpp>
#include <boost/describe/enum_to_string.hpp>

namespace Zuvo::Platform
{

BOOST_DESCRIBE_ENUM(RealtimeState, Disconnected, Connecting, Online)
BOOST_DESCRIBE_ENUM(VoiceState, Off, NoDevice, NoPermission, Starting, Live, Error)

}

namespace Zuvo::Shell
{

std::string_view NameOf(RealtimeState state)
{
    return boost::describe::enum_to_string(state, "?");
}

std::string_view NameOf(VoiceState state)
{
    return boost::describe::enum_to_string(state, "?");
}

}
