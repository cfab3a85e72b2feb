#include "engine/ui/UiDocument.h"

#include "engine/graphics/GraphicsDevice.h"
#include "engine/input/Controls.h"
#include "engine/world/World.h"

namespace Zuvo
{

void UiDocument::Created()
{
    // What a click looks up in the controls is this frame's state already.
    Controls::Listen();
    _events = DeviceEvents::Advanced().Subscribe([this] { Panel.Receive(DeviceEvents::ThisFrame()); });
    _drawing = GraphicsDevice::DrawingOverlay.Subscribe([this] { Panel.Draw(); });
}

void UiDocument::LateUpdate()
{
    Panel.Update(InWorld().Time());
}

void UiDocument::Paused(bool paused)
{
    if (paused)
        Panel.CancelPointers();
}

}
