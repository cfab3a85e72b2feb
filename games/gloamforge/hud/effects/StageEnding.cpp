#include "games/gloamforge/hud/effects/StageEnding.h"

#include "platform/audio/AudioDirector.h"
#include "platform/ui/UiRoot.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Platform;

void StageEnding::Begin(double now)
{
    if (now - _since < Once)
        return;
    _since = now;
    _chimes = true;
    AudioDirector::Stinger("beacon.chime", 0.0f);    // only makes the music step back
}

void StageEnding::WaitForPoem(double now)
{
    Begin(now);
    _poemWaits = true;
}

void StageEnding::Update(const CraftWords& say, double now)
{
    if (_chimes && now - _since >= ChimeAfter)
    {
        _chimes = false;
        AudioDirector::Stinger("beacon.chime", 1.0f);
    }
    if (_poemWaits && now - _since >= PoemAfter)
    {
        _poemWaits = false;
        ShowPoem(say);
    }
}

void StageEnding::ShowPoem(const CraftWords& say)
{
    Element& dialog = UiRoot::Instance()->Modal(say.T("gloamforge.endpoem.title"), say.T("gloamforge.endpoem.text"),
                                                {{say.T("gloamforge.endpoem.close"), nullptr, true}});
    if (Label* poem = dialog.Find<Label>("muted"))
    {
        poem->RemoveClass("muted");
        poem->Style().TextAlign(TextAlign::Center);
    }
}

}
