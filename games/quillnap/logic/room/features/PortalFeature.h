#pragma once

#include "games/quillnap/logic/room/RoomFeature.h"

namespace Zuvo::Games::Quillnap::Logic
{

/// The portals between valley, dimension and hollow, and who is beyond them.
class PortalFeature final : public RoomFeature
{
public:
    using RoomFeature::RoomFeature;

    void Tick();
    void Count();
    /// The farthest biome of the dimension to fill with pumpkins and heads.
    int OpenFor() const;

    int PeopleBeyond = 0;     ///< in the dimension
    int PlayersBeyond = 0;    ///< bots as well

private:
    void Pass(SimPlayer& p);
};

}
