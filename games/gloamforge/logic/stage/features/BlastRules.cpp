/*
 * Carries an explosion through to blocks, beds, players and creatures. Burst announces it, clears
 * a ragged ball of blocks, drops what lost its support and then deals damage, so sight lines are
 * tested in the world as the blast left it. Tnt caught inside isn't removed but relit through
 * Stage.Hands with a short fuse, which brings it back to Burst later. The support and bed checks
 * are shared with digging in HandRules.
 */
#include "games/gloamforge/logic/stage/features/BlastRules.h"

#include "games/gloamforge/logic/stage/CraftStage.h"

namespace Zuvo::Games::Gloamforge::Logic
{

void BlastRules::Burst(const Vec3& centre, const Blast& blast, CraftPlayer* by, int mob)
{
    constexpr float RaggedIn = 0.8f, RaggedOut = 1.15f, HurtsAt = 1.5f;
    if (blast.Radius <= 0.0f)
        return;
    const Cell cc = Cell::Of(centre);
    Stage.Emit(CraftEventKind::Exploded,
               {.Player = by, .Cell = cc, .Value = RoundToInt(blast.Radius * 10.0f), .Mob = mob, .At = centre});
    if (by)
        ++by->Blasts;

    // With a radius of 3.5 the limit is 4.025, so the loops search 5 cells each way. Blocks within
    // 2.8 go without a draw, those between 2.8 and 4.025 depend on one.
    const float outer = blast.Radius * RaggedOut;
    const int reach = static_cast<int>(std::ceil(outer));
    for (int y = cc.Y - reach; y <= cc.Y + reach; ++y)
        for (int z = cc.Z - reach; z <= cc.Z + reach; ++z)
            for (int x = cc.X - reach; x <= cc.X + reach; ++x)
            {
                const Cell c{x, y, z};
                if (!World().In(c) || !Takes(World().Get(c)))
                    continue;
                const float distance = glm::distance(c.Center(), centre);
                if (distance > outer)
                    continue;
                // The edge is ragged: there each block has its own luck.
                if (distance > blast.Radius * RaggedIn && distance > blast.Radius * Stage.Rng.Range(RaggedIn, RaggedOut))
                    continue;
                if (!Keeps(c) && !IslesKeeps(c, centre))
                    BlowAway(c, by);
            }
    // One cell further than the blast itself, since a torch just outside may have hung on a block
    // at the edge.
    DropLoose(cc, reach + 1);
    HurtAround(centre, blast.Radius * HurtsAt, blast.Damage, by, mob);
}

bool BlastRules::Takes(Block b) const
{
    // Tnt that already burns is left out, so it keeps its fuse and isn't lit a second time. A
    // heart gives way only in the dark.
    return b != Block::Air && b != Block::TntLit && !Blocks::ResistsBlast(b) && !Blocks::IsLava(b) &&
           (b != Block::Heart || Stage.Now.IsDark());
}

void BlastRules::BlowAway(const Cell& c, CraftPlayer* by)
{
    const Block b = World().Get(c);
    // A fuse of half a second to one second instead of an immediate Burst keeps a pile of tnt from
    // recursing through this loop.
    if (b == Block::Tnt)
        return Stage.Hands.LightTnt(c, by, Stage.Rng.Range(0.5f, 1.0f));
    if (b == Block::Bed)
        LoseBed(c);
    World().Set(c, Block::Air);
}

bool BlastRules::Keeps(const Cell& c) const
{
    // Around the beacon the ground below plateau height stays, while whatever stands at that
    // height or above can be blown away.
    return Placing::IsSpawnCell(Gen, c) || (InClearing(c) && c.Y < Gen.Plateau);
}

bool BlastRules::InClearing(const Cell& c) const
{
    // A square of 9 by 9 columns with the beacon in the middle; height plays no part.
    return std::abs(c.X - Gen.Beacon.X) <= 4 && std::abs(c.Z - Gen.Beacon.Z) <= 4;
}

/// Over the void a blast never opens the floor beneath it.
bool BlastRules::IslesKeeps(const Cell& c, const Vec3& centre)
{
    if (Placing::IsGateArrival(Gen, c))
        return true;
    const Cell cc = Cell::Of(centre);
    return Gen.World.VoidBelow && c.Y < cc.Y && c.Y < Stage.Isles.FloorUnder(cc);
}

void BlastRules::LoseBed(const Cell& bed)
{
    for (CraftPlayer& p : Stage.Players)
        if (p.HasBed && p.Bed == bed)
            p.HasBed = false;
}

bool BlastRules::Loose(const Cell& c, Block b) const
{
    // Each kind has its own hold: the group from bed to light rod stands on the cell below, an
    // icicle hangs from the one above, and lichen needs a solid neighbour.
    switch (b)
    {
    case Block::Torch: return !Placing::TorchHolds(World(), c);
    case Block::Bed:
    case Block::Eyeblossom:
    case Block::SoulFlame:
    case Block::LightRod: return !Gen.World.IsSolid(c.Offset(0, -1, 0));
    case Block::Icicle: return !Gen.World.IsSolid(c.Offset(0, 1, 0));
    case Block::GlowLichen: return !Placing::TouchesSolid(World(), c);
    default: return false;
    }
}

void BlastRules::DropLoose(const Cell& around, int reach)
{
    VoxelGrid& world = World();
    // Layers are visited from the bottom up, so a block that stood on one just removed is met
    // later in the same pass. Nothing dropped here goes to a player.
    for (int y = std::max(0, around.Y - reach); y <= std::min(world.SizeY() - 1, around.Y + reach); ++y)
        for (int z = std::max(0, around.Z - reach); z <= std::min(world.SizeZ() - 1, around.Z + reach); ++z)
            for (int x = std::max(0, around.X - reach); x <= std::min(world.SizeX() - 1, around.X + reach); ++x)
            {
                const Cell c{x, y, z};
                const Block b = world.Get(c);
                if (!Loose(c, b))
                    continue;
                if (b == Block::Bed)
                    LoseBed(c);
                world.Set(c, Block::Air);
            }
}

void BlastRules::HurtAround(const Vec3& centre, float reach, float damage, CraftPlayer* by, int mob)
{
    constexpr float Chest = 0.9f;
    if (reach <= 0.0f || damage <= 0.0f)
        return;
    // Damage falls in a straight line to zero at the reach: tnt with radius 3.5 and damage 80
    // reaches 5.25, and a chest 2.625 away takes 40. Seeing either chest or eyes is enough, and
    // whoever set off the blast isn't spared.
    for (CraftPlayer& p : Stage.Players)
    {
        const Vec3 chest = p.Position + Up * Chest;
        const float distance = glm::distance(chest, centre);
        if (p.Alive() && distance < reach && (World().LineOfSight(centre, chest) || World().LineOfSight(centre, p.Eye())))
            Stage.Harm.Hurt(p, (1.0f - distance / reach) * damage, mob);
    }
    // Walls shield players, not creatures.
    for (Mob& m : Stage.Mobs)
    {
        const float distance = glm::distance(Stage.MiddleOf(m), centre);
        if (distance >= reach || !MobKinds::IsStrikeable(m.Kind) || m.Leaving())
            continue;
        const float hurt = (1.0f - distance / reach) * damage;
        // Animals get the unscaled damage along with the centre and the player, and skip the
        // health and Fell steps below.
        if (MobKinds::IsAnimal(m.Kind))
        {
            Stage.Animals.Blasted(m, hurt, centre, by);
            continue;
        }
        m.Health -= hurt * Stage.Harm.HurtScale(m);
        if (m.Health <= 0.0f)
            Stage.Harm.Fell(m, by);
    }
}

}
