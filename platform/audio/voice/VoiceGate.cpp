#include "platform/audio/voice/VoiceGate.h"

#include "platform/audio/voice/VoiceCodec.h"

namespace Zuvo::Platform
{

bool VoiceGate::Feed(std::span<const int16_t> frame)
{
    if (frame.empty())
        return _open;
    _lastLevel = VoiceLevel(frame);
    if (_lastLevel >= OpenLevel)
        _open = true;
    if (!_open)
        return false;
    _quiet = _lastLevel >= CloseLevel ? 0 : _quiet + 1;
    if (_quiet >= HangoverFrames)
    {
        _open = false;
        _quiet = 0;
    }
    return _open;
}

void VoiceGate::Reset()
{
    _open = false;
    _quiet = 0;
    _lastLevel = 0.0f;
}

}
