/*
 * Keeps up to eight bats fluttering in dark air around the local player. Update works out the
 * centre first, because Wanted, Spot, Decide and Fly all measure from it. Every 0.6 seconds
 * Balance compares the bats that are staying with the number Wanted finds by sampling the
 * surroundings, then wakes one or sends one away. Fly moves and poses the awake bats, and puts a
 * bat to sleep once it has faded out or is too far off. Its body is kept for the next waking.
 */
#include "games/gloamforge/views/effects/CraftBats.h"

#include "games/gloamforge/session/CraftAgent.h"
#include "games/gloamforge/views/CraftSounds.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Gloamforge
{

using Platform::Logic::Flat::LengthXZ;
using namespace Logic;

namespace
{

bool IsNatural(Block block)
{
    switch (block)
    {
    case Block::Grass:
    case Block::Dirt:
    case Block::Stone:
    case Block::CoalOre:
    case Block::CrystalOre:
    case Block::Bedrock:
    case Block::IronOre:
    case Block::DiamondOre:
    case Block::MossyCobblestone: return true;
    default: return false;
    }
}

float Chance(float least, float most)
{
    return Random::Shared().Range(least, most);
}

}

int CraftBats::Count() const
{
    // Bats that are on their way out still count here, while Balance leaves them out.
    return static_cast<int>(std::ranges::count(_bats, true, &Bat::Awake));
}

bool CraftBats::IsCaveAir(const VoxelGrid& world, const Cell& cell)
{
    constexpr int Ceiling = 6;
    if (!world.In(cell) || world.Get(cell) != Block::Air || world.LitCell(cell))
        return false;
    // The first block that isn't air decides. Rock six cells up makes this cave air, but rock
    // seven cells up doesn't, nor does a ceiling of blocks that IsNatural doesn't list.
    for (int up = 1; up <= Ceiling; ++up)
        if (const Block block = world.Get(cell.Offset(0, up, 0)); block != Block::Air)
            return IsNatural(block);
    return false;
}

int CraftBats::EarthAbove(const VoxelGrid& world, const Cell& cell)
{
    int earth = 0;
    // Gaps don't end the count, so a thin roof, a cavity and more rock add up.
    for (int up = 1; up <= 24; ++up)
        earth += IsNatural(world.Get(cell.Offset(0, up, 0)));
    return earth;
}

Vec3 CraftBats::Center() const
{
    const CraftAgent* const agent = View.Runner ? View.Runner->LocalAgent() : nullptr;
    return agent ? agent->Owner().Position() + Up * 1.6f : View.Focus;
}

void CraftBats::Update()
{
    if (!View.Camera)
        return;
    _center = Center();
    if (_count.Due(View.Now, 0.6f))
        Balance();
    for (Bat& bat : _bats)
        if (bat.Awake)
            Fly(bat);
}

/// The more cave air around, the more.
int CraftBats::Wanted() const
{
    constexpr int Samples = 24, Few = 5;
    const Cell middle = Cell::Of(_center);
    const bool isOpen = EarthAbove(View.World, middle) <= 1;
    if (isOpen && View.Look.Darkness < 0.5f)
        return 0;
    Random& random = Random::Shared();
    int cave = 0;
    for (int i = 0; i < Samples; ++i)
        cave += IsCaveAir(View.World, middle.Offset(random.Range(-7, 8), random.Range(-2, 5), random.Range(-7, 8)));
    const int more = cave - Few;
    if (more < 0)
        return 0;
    // In the open it takes nine hits for the first bat, and three is the most. Underground five
    // hits already give three, and twenty give 3 + 15 / 3 = 8, which is the size of _bats.
    return isOpen ? std::min(more / 4, 3) : 3 + std::min(more / 3, 5);
}

/// One comes or goes at a time.
void CraftBats::Balance()
{
    // A leaving bat no longer counts, or the next round would send off another in its place.
    const auto stays = [](const Bat& bat) { return bat.Awake && !bat.Leaving; };
    const int wanted = Wanted(), here = static_cast<int>(std::ranges::count_if(_bats, stays));
    if (here < wanted)
    {
        if (const std::optional<Vec3> spot = Spot(6.0f, 12.0f, true))
            Wake(*spot);
    }
    else if (here > wanted)
    {
        // Wanted is never negative, so at least one bat stays when this branch runs and the search
        // always finds it.
        Bat& last = *std::find_if(_bats.rbegin(), _bats.rend(), stays);
        last.Leaving = true;
        last.Turn.Now();
    }
}

/// Cave air around the player, and out of their sight if that can be had.
std::optional<Vec3> CraftBats::Spot(float least, float most, bool behind) const
{
    constexpr int Tries = 12, Choosy = 8;
    const Vec3 ahead = View.Camera->Owner().ForwardAxis();
    for (int i = 0; i < Tries; ++i)
    {
        const Vec3 way = HeadingVector(Chance(0.0f, 360.0f)) * Chance(least, most) + Up * Chance(-1.0f, 3.0f);
        // A positive dot product means the spot lies ahead of the camera. The first eight tries
        // refuse such spots, the last four take them, so a bat can still come when there's no cave
        // air behind.
        if (behind && i < Choosy && way.x * ahead.x + way.z * ahead.z > 0.0f)
            continue;
        if (const Cell cell = Cell::Of(_center + way); IsCaveAir(View.World, cell))
            return cell.Center();
    }
    return std::nullopt;
}

void CraftBats::Wake(const Vec3& at)
{
    const auto asleep = std::ranges::find(_bats, false, &Bat::Awake);
    if (asleep == _bats.end())
        return;
    Bat& bat = *asleep;
    // The body is built once for each slot. The assignment below replaces the whole Bat, so the
    // old body has to be carried over.
    const CreatureModels::Parts body = bat.Body.Root ? bat.Body : CreatureModels::Build(View.Root, CreatureModels::Shape::Bat);
    // Shown goes back to zero, so the bat grows into view. Goal equals At, which Fly takes as
    // having arrived, so a first real goal is chosen at once.
    bat = {.Body = body, .At = at, .Velocity = Random::Shared().InsideUnitBall(), .Goal = at, .Phase = Chance(0.0f, 2.0f * Pi),
           .Rate = Chance(10.0f, 14.0f), .Seed = Chance(0.0f, 100.0f), .Awake = true};
    // The result is dropped on purpose: the call only starts the timer for the first squeak.
    bat.Squeak.Due(View.Now, {1.0f, 6.0f});
    bat.Body.Root->SetActive(true);
    Pose(bat);
}

void CraftBats::Decide(Bat& bat) const
{
    if (bat.Leaving)
    {
        const Vec3 away(bat.At.x - _center.x, 0.0f, bat.At.z - _center.z);
        // Right above or below the centre there's no horizontal direction to flee in, so Forward
        // stands in.
        bat.Goal = bat.At + (glm::length(away) > 0.1f ? Normalize(away) : Forward) * 12.0f + Up * Chance(-1.0f, 2.0f);
        return;
    }
    // A goal must be in a straight line of sight, or the bat would fly against rock. After six
    // failures it makes a short hop from where it is.
    for (int i = 0; i < 6; ++i)
        if (const std::optional<Vec3> spot = Spot(2.5f, 9.0f, false); spot && View.World.LineOfSight(bat.At, *spot))
        {
            bat.Goal = *spot;
            return;
        }
    bat.Goal = bat.At + Vec3(Chance(-1.5f, 1.5f), Chance(-0.6f, 0.8f), Chance(-1.5f, 1.5f));
}

void CraftBats::Fly(Bat& bat)
{
    constexpr float Arrived = 0.63f, TooFar = 30.0f;
    if (glm::distance(bat.At, bat.Goal) < Arrived)
        bat.Turn.Now();
    if (bat.Turn.Due(View.Now, {0.6f, 1.8f}))
        Decide(bat);

    const Vec3 way = bat.Goal - bat.At;
    const auto flutter = [&](float rate, float seed) { return View.Flicker(rate, bat.Seed + seed) - 0.5f; };
    // Speed grows with the distance from 1.2 and reaches its cap of 4.2 two metres from the goal.
    // Each axis flutters at its own rate and seed, so the path doesn't repeat in step.
    const Vec3 wish = Normalize(way) * std::min(1.2f + 1.5f * glm::length(way), 4.2f) +
                      Vec3(5.0f * flutter(2.3f, 0.0f), 4.0f * flutter(2.9f, 3.0f), 5.0f * flutter(2.1f, 7.0f));
    bat.Velocity = Approach(bat.Velocity, wish, 4.0f, View.Dt);
    const Vec3 next = bat.At + bat.Velocity * View.Dt;
    // The bat stays where it was, bounces back at half speed and picks a new goal, so it never
    // enters a solid cell.
    if (View.World.IsSolid(Cell::Of(next)))
    {
        bat.Velocity *= -0.5f;
        bat.Turn.Now();
    }
    else
        bat.At = next;

    // Growing in or fading out takes 0.4 seconds in full.
    bat.Shown = MoveTowards(bat.Shown, bat.Leaving ? 0.0f : 1.0f, 2.5f * View.Dt);
    bat.Phase = Wrap(bat.Phase + bat.Rate * 2.0f * Pi * View.Dt, 2.0f * Pi);
    Pose(bat);
    // The order matters: the timer shared by all bats is asked last, so only a bat that is due and
    // near uses it up, and two squeaks are at least 0.7 seconds apart.
    if (bat.Squeak.Due(View.Now, {3.0f, 10.0f}) && glm::distance(bat.At, _center) < 16.0f && _squeak.Due(View.Now, 0.7f))
        CraftSounds::At("bat.squeak", bat.At, 0.35f, {0.9f, 1.35f});
    // Bats left far behind go to sleep without fading, which frees their slots for Balance to fill
    // near the player.
    if ((bat.Leaving && bat.Shown <= 0.0f) || glm::distance(bat.At, _center) > TooFar)
    {
        bat.Awake = bat.Leaving = false;
        bat.Body.Root->SetActive(false);
    }
}

void CraftBats::Pose(Bat& bat) const
{
    Object& root = *bat.Body.Root;
    root.SetLocalPosition(bat.At);
    root.SetLocalScale(Vec3(std::max(bat.Shown, 0.01f)));
    // At a near standstill or in a steep climb the heading means little, so the last rotation
    // stays.
    if (const Vec3& v = bat.Velocity; LengthXZ(v) > 0.2f)
    {
        const Quat course = Euler(std::clamp(-8.0f * v.y, -40.0f, 40.0f), HeadingOf(v), 0.0f);
        // The exponential makes the turn equally quick at any frame rate; at 60 frames a second it
        // closes about an eighth of the gap each frame.
        root.SetLocalRotation(Slerp(root.LocalRotation(), course, 1.0f - std::exp(-8.0f * View.Dt)));
    }
    // The wings swing between -40 and 70 degrees, mirrored left and right.
    const float flap = 55.0f * std::sin(bat.Phase) + 15.0f;
    bat.Body.WingL->SetLocalRotation(AngleAxis(-flap, Forward));
    bat.Body.WingR->SetLocalRotation(AngleAxis(flap, Forward));
}

}
