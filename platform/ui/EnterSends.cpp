#include "platform/ui/EnterSends.h"

#include "platform/ui/TypingBar.h"

namespace Zuvo::Platform
{

void EnterSends(std::initializer_list<TextField*> fields, const std::function<void()>& send)
{
    for (TextField* field : fields)
        field->On(UiEventKind::KeyDown, [send](UiEvent& event)
        {
            if ((event.Which != Key::Enter && event.Which != Key::NumpadEnter) || TypingBar::IsNeeded())
                return;
            event.Stop();
            const auto act = send;    // it may throw the field away, and this function with it
            act();
        }, Phase::TrickleDown);
}

}
