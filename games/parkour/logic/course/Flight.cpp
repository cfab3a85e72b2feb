#include "games/parkour/logic/course/Flight.h"

#include <algorithm>

#include "games/parkour/logic/course/RunnerMoves.h"

namespace Zuvo::Games::Parkour::Logic
{

namespace
{

constexpr float Deepest = 4.0f, Underfoot = 0.5f;    // metres
constexpr Vec3 Edge{0.45f, 0.0f, 0.45f};             // metres of a moving platform: runners who come down there slip off, or it slides away
constexpr float Hurry = 0.4f;                        // metres a second: legs move in steps, which sink ahead of the true arc
constexpr double Before = 0.06, After = 0.4;         // seconds around a landing in which the deck has to be there: nobody leaves at once

/// Seconds until it has sunk to that height; none if it never gets that high, or isn't going to land that deep.
std::optional<float> SinksTo(const Flight& flight, float height)
{
    const float rise = flight.Rise - Hurry, over = flight.At.y - height, left = rise * rise + 2.0f * RunnerMoves::Gravity * over;
    return over <= Deepest && left >= 0.0f ? std::optional((rise + std::sqrt(left)) / RunnerMoves::Gravity) : std::nullopt;
}

/// Asks of every deck that will be there when the flight has sunk to its top, and after how many seconds that is.
bool AnyDeck(const CourseLayout& course, const Flight& flight, const std::function<bool(const StaticBlock&, float)>& test)
{
    const auto asks = [&](const StaticBlock& deck)
    {
        const std::optional<float> after = SinksTo(flight, deck.Top());
        return after && test(deck, *after);
    };
    return std::ranges::any_of(course.Blocks, asks) ||
           std::ranges::any_of(course.Movers, [&](const MovingPlatform& mover)
           {
               const std::optional<float> after = SinksTo(flight, mover.At(flight.Time).y + mover.Size.y * 0.5f);
               return after && asks({mover.At(flight.Time + *after), mover.Size - 2.0f * Edge});
           }) ||
           std::ranges::any_of(course.Blinkers, [&](const TimedPlatform& tile)
           {
               const std::optional<float> after = SinksTo(flight, tile.Center.y + tile.Size.y * 0.5f);
               const double then = flight.Time + after.value_or(0.0f);
               return after && tile.Solid(then - Before) && tile.Solid(then + After) && asks({tile.Center, tile.Size});
           });
}

}

bool Flight::Lands(const CourseLayout& course) const
{
    return AnyDeck(course, *this, [this](const StaticBlock& deck, float after) { return deck.IsUnder(At + Speed * after); });
}

bool Flight::PassesLanding(const CourseLayout& course) const
{
    constexpr float Piece = 0.05f;    // seconds: runners who are above the deck for less can't stop there
    const float top = std::max(0.0f, Rise / RunnerMoves::Gravity);
    return AnyDeck(course, *this, [&](const StaticBlock& deck, float after)
    {
        if (deck.IsUnder(At + Speed * after))
            return true;
        if (std::abs(deck.Top() - At.y) < Underfoot && deck.IsUnder(At))
            return false;    // stopping above the deck that one jumps off leads nowhere
        for (float t = top; t < after; t += Piece)
            if (deck.IsUnder(At + Speed * t) && deck.IsUnder(At + Speed * (t + Piece)))
                return true;
        return false;
    });
}

}
