#pragma once

#include "games/quillnap/logic/room/RoomFeature.h"

namespace Zuvo::Games::Quillnap::Logic
{

/// The blood moon over the dimension.
class MoonFeature final : public RoomFeature
{
public:
    using RoomFeature::RoomFeature;

    void Tick();
    void Debug(bool on);

    bool Up = false;
    int Cycle = -1;    ///< day of the last one

private:
    struct ForcedMoon
    {
        bool On;
        int Cycle;    ///< it lapses with this day
    };
    std::optional<ForcedMoon> _forced;
};

}
