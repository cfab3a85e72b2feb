#include "engine/device/DeviceEvents.h"

namespace Zuvo::DeviceEvents
{

namespace
{

std::vector<DeviceEvent> Current;
std::vector<DeviceEvent> Incoming;

}

const std::vector<DeviceEvent>& ThisFrame()
{
    return Current;
}

void Push(DeviceEvent event)
{
    Incoming.push_back(std::move(event));
}

void Advance()
{
    Current.clear();
    Current.swap(Incoming);
    Advanced().Raise();
}

Event<>& Advanced()
{
    static Event<> event;
    return event;
}

}
