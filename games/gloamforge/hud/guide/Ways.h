#pragma once

#include "games/gloamforge/hud/guide/Footpath.h"
#include "games/gloamforge/hud/guide/NextCrystal.h"
#include "games/gloamforge/views/CraftWorldView.h"

namespace Zuvo::Games::Gloamforge
{

/// Where newcomers are led: which crystal to go for, and the ways to it, home, and out of caves.
class Ways
{
public:
    std::optional<CrystalSpot> Crystal;    ///< The one to go for.
    int Awake = 0;                         ///< Crystals around the player that are awake.
    bool InCave = false;                   ///< Or in a hole: trees and tables are up there.
    // Where to go next, once there is a way
    std::optional<Lead> Home;              ///< With a crystal, and out of caves without one.
    std::optional<Lead> ToCrystal;
    bool Asks(Lead::Step step) const { return (ToCrystal && ToCrystal->Next == step) || (Home && Home->Next == step); }
    /// The crystal to go for is lit but sleeps until night: no reason to go there yet.
    bool IsCrystalDone(const CraftMoment& m) const;

    /// Five times a second: chooses the crystal, then looks for the ways. `view` is none until the island is shown.
    void Look(const CraftMoment& m, const CraftWorldView* view);
    /// To the crystal that is chosen.
    void Find(const CraftMoment& m);

private:
    void Choose(const CraftMoment& m, const CraftWorldView& view);

    Footpath _home, _toCrystal;
    std::optional<Logic::Cell> _crystal;    ///< The one that `_toCrystal` leads to.
    Logic::Cell _besideCrystal;             ///< Where that way ends.
};

}
