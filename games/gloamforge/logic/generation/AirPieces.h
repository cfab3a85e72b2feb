#pragma once

#include "games/gloamforge/logic/generation/Site.h"

namespace Zuvo::Games::Gloamforge::Logic::WorldGen
{

/// The caves of an island: its underground air in connected pieces, and which of them are worth leading to.
class AirPieces
{
public:
    static constexpr int RealCave = 80;    ///< Cells; smaller ones are mere holes.

    /// A piece that doesn't count while this is set.
    int Except = Worthless;

    /// Looks at the island as it is now.
    void Find(const Site& site);

    /// 3 for open air and caves open to it, 2 for large caves, 1 for caves, 0 for rock and mere holes.
    int Worth(int x, int y, int z) const;
    int Worth(const Cell& c) const { return Worth(c.X, c.Y, c.Z); }
    int PieceOf(const Cell& c) const { return _piece[_site->Grid.Index(c)]; }

    static constexpr int Worthless = 1;

private:
    void Label(int start);

    const Site* _site = nullptr;
    std::vector<uint16_t> _piece;    ///< by cell: 0 for none, then a place in `_worth`; mere holes share one
    std::vector<char> _worth;
    std::vector<int> _queue;
};

}
