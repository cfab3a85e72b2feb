#pragma once

#include "games/quillnap/logic/economy/HillForms.h"
#include "games/quillnap/logic/room/RoomFeature.h"

namespace Zuvo::Games::Quillnap::Logic
{

/// The hill looks and lays differently each night.
class HillFeature final : public RoomFeature
{
public:
    using RoomFeature::RoomFeature;

    void Tick();
    void DebugForm(HillForm form);

    HillForm Form = HillForm::Light;
    int Night = 0;
    bool Forced = false;    ///< by a test, until the next night
};

}
