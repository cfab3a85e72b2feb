#pragma once

#include <vector>

#include "games/vantorbel/logic/ClashArena.h"

namespace Zuvo::Games::Vantorbel::Logic
{

/// Ways through an arena for bots: straight where nothing stands, else around the corners of cover and cores. Barriers come and go:
/// they are not in here.
class ArenaWays
{
public:
    static constexpr float Room = 0.6f;    ///< Metres to what stands there: a fighter's width, and some to spare.

    explicit ArenaWays(const ClashArena& arena);

    /// The shortest way, from its first turn to its goal; straight where there is none. A goal inside a core leads to its edge.
    std::vector<Vec3> Find(const Vec3& from, const Vec3& to) const;
    /// Neither cover nor a core stands between the two.
    bool IsSeen(const Vec3& from, const Vec3& to) const;

private:
    bool IsFree(const Vec3& from, const Vec3& to) const;

    std::vector<ArenaBox> _solid;      ///< Cover and cores.
    std::vector<Vec3> _corners;
    std::vector<float> _lengths;       ///< From corner to corner, row by row; infinite where something stands between.
};

}
