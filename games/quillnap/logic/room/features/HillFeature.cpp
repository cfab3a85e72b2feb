/*
 * Compares the current night with the stored one and, when they differ, takes the form for the
 * room's seed and elapsed time and announces it, which also ends a form set by DebugForm.
 */
#include "games/quillnap/logic/room/features/HillFeature.h"

#include "games/quillnap/logic/room/EggSim.h"

namespace Zuvo::Games::Quillnap::Logic
{

void HillFeature::Tick()
{
    const int night = HillForms::NightAt(Room.Elapsed());
    if (night == Night)
        return;
    Night = night;
    Forced = false;
    Form = HillForms::InForce(Room.Seed, Room.Elapsed());
    ++Room.Totals.HillNights;
    Room.Emit<SimEventKind::HillForm>({.Form = Form, .Night = Night, .At = ValleyLayout::HillBiome});
}

void HillFeature::DebugForm(Logic::HillForm form)
{
    Form = form;
    Forced = true;
    Room.Emit<SimEventKind::HillForm>({.Form = Form, .Night = Night, .At = ValleyLayout::HillBiome});
}

}
