#pragma once

#include "games/gloamforge/hud/CraftMoment.h"

namespace Zuvo::Games::Gloamforge
{

/// Straight up, through any rock, on blocks of one's own: a way out that nobody can lose.
class Shaft
{
public:
    /// What lies between a player and the open.
    struct Column
    {
        int Blocks = 0;              ///< Blocks that they need under them to step out; 0 where they can't at all.
        int Gains = 0;               ///< Blocks gained by digging through its rock.
        std::optional<int> Rock;     ///< How far over their feet it begins.
    };
    static Column Over(const CraftMoment& m, const Logic::Cell& feet);
    static int BlocksOf(const PackNet& pack);

    /// What comes next: rock that is in their way, or else a block under them.
    enum class Step : uint8_t { None, Dig, Rise };
    Step Next = Step::None;
    std::optional<Logic::Cell> Rock;

    /// Five times a second. Whoever has begun goes on, however high it is; others have a better way if it takes more than `most` blocks.
    void Lead(const CraftMoment& m, const Logic::Cell& feet, int most);
    void Forget();

private:
    std::optional<Vec3> _begun;    ///< From here.
};

}
