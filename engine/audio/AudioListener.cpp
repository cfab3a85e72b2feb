#include "engine/audio/AudioListener.h"

#include "engine/world/Object.h"

namespace Zuvo
{

namespace
{

std::vector<Ref<AudioListener>> Listeners;
AudioListener::Place Last;

}

void AudioListener::Created()
{
    std::erase_if(Listeners, [](const Ref<AudioListener>& listener) { return !listener; });
    Listeners.push_back(*this);
}

const AudioListener::Place& AudioListener::Heard()
{
    for (auto listener = Listeners.rbegin(); listener != Listeners.rend(); ++listener)
        if (*listener && (*listener)->IsLive())
        {
            const Object& head = (*listener)->Owner();
            return Last = {head.Position(), head.Rotation() * Zuvo::Right};
        }
    return Last;
}

}
