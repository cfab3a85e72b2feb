#pragma once

#include <string_view>

#include "app/Names.h"
#include "platform/audio/voice/VoiceInterfaces.h"
#include "platform/core/RealtimeClient.h"

namespace Zuvo::Shell
{

// As bots and probes report them.
std::string_view NameOf(RealtimeState state);
std::string_view NameOf(VoiceState state);

}
