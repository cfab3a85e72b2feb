#include "platform/ui/session/Spectator.h"

#include <algorithm>

namespace Zuvo::Platform
{

void Spectator::Watch(ThirdPersonCamera& camera, std::span<Object* const> others, bool next, Object& place)
{
    if (!std::exchange(_isWatching, true))
        _own = camera.Target;
    const auto watched = std::ranges::find(others, camera.Target.Get());
    if (others.empty())
        camera.Target = place;
    else if (watched == others.end())
        camera.Target = *others.front();
    else if (next)
        camera.Target = *others[static_cast<size_t>(watched - others.begin() + 1) % others.size()];
}

void Spectator::Rest(ThirdPersonCamera& camera)
{
    if (std::exchange(_isWatching, false) && _own)
        camera.Target = _own;
}

}
