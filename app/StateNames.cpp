#include "app/StateNames.h"

#include <array>

namespace Zuvo::Shell
{

std::string_view NameOf(RealtimeState state)
{
    constexpr std::array<std::string_view, 3> names{"Disconnected", "Connecting", "Online"};
    return names[static_cast<size_t>(state)];
}

std::string_view NameOf(VoiceState state)
{
    constexpr std::array<std::string_view, 6> names{"Off", "NoDevice", "NoPermission", "Starting", "Live", "Error"};
    return names[static_cast<size_t>(state)];
}

}
