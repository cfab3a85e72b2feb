#include "platform/core/ShadowOnly.h"

#include <utility>

#include "engine/world/Object.h"

namespace Zuvo::Platform
{

void ShadowOnly::Hide(Object& figure)
{
    figure.ForEach<Renderer>([this](Renderer& part)
    {
        if (part.Casting != ShadowCasting::Only)
            _parts.push_back({part, std::exchange(part.Casting, ShadowCasting::Only)});
    });
}

void ShadowOnly::Show()
{
    for (const Part& part : _parts)
        if (part.Shown)
            part.Shown->Casting = part.Before;
    _parts.clear();
}

}
