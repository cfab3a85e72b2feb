/*
 * Runs the void, the gateways, echo blinks and the throwing of eyes. Each tick the void first
 * takes players and creatures that are too deep, where the world has one, and then the gates move
 * whoever touches them. EchoBlink and Throw stand outside the tick and act on a single player.
 * Gates and blinks share the same idea of a good spot: room for two cells, with no gate and no
 * lava in them. A thrown eye is only launched here; ShotRules flies it and lands its thrower.
 */
#include "games/gloamforge/logic/stage/features/IslesRules.h"

#include "games/gloamforge/logic/stage/CraftStage.h"

namespace Zuvo::Games::Gloamforge::Logic
{

using enum ActionResult;

namespace
{

/// Cells around one, the nearest first; of equally near ones the level, then the higher, then by z and x.
const std::vector<Cell>& ArrivalNear()
{
    // Built and sorted once, 124 offsets in all. At distance 1 the four level neighbours come
    // first, then the cell above, then the one below. No two keys are equal, so the order is the
    // same on every run.
    static const std::vector<Cell> Offsets = [] {
        constexpr int Reach = 2;
        std::vector<Cell> offsets;
        for (int y = -Reach; y <= Reach; ++y)
            for (int z = -Reach; z <= Reach; ++z)
                for (int x = -Reach; x <= Reach; ++x)
                    if (x != 0 || y != 0 || z != 0)
                        offsets.push_back({x, y, z});
        const auto key = [](const Cell& c) {
            return std::tuple(c.X * c.X + c.Y * c.Y + c.Z * c.Z, std::abs(c.Y), -c.Y, c.Z, c.X);
        };
        std::sort(offsets.begin(), offsets.end(), [&](const Cell& a, const Cell& b) { return key(a) < key(b); });
        return offsets;
    }();
    return Offsets;
}

}

void IslesRules::Tick(float dt)
{
    if (World().VoidBelow)
    {
        VoidTakesPlayers();
        VoidTakesCreatures();
    }
    TickGates(dt);
}

// The void

void IslesRules::VoidTakesPlayers()
{
    constexpr int VoidCrystalLoss = 2;
    for (CraftPlayer& p : Stage.Players)
    {
        // Those already down are skipped, or one fall would count again on every tick.
        if (!p.Alive() || p.Position.y >= EyeThrow::VoidDepth)
            continue;
        // Being invulnerable saves the crystals but not the player. Others lose 2, or whatever
        // they have if that is less.
        const int crystals = p.Invulnerable ? 0 : std::min(VoidCrystalLoss, p.Items.Count(Item::Crystal));
        p.GoDown(HarmRules::RespawnSeconds);
        p.Taken = false;
        ++p.Downs;
        ++p.VoidFalls;
        Stage.EmitPlayer(CraftEventKind::VoidTook, p, crystals);
        Stage.Crystals.Lose(p, crystals);
    }
}

void IslesRules::VoidTakesCreatures()
{
    // Creatures on their way out are left to TickCrumbling. The event goes out from inside the
    // test, while the creature is still there to be described; erase_if tests each one once, so
    // there is one event per loss.
    std::erase_if(Stage.Mobs, [&](const Mob& m) {
        if (m.Position.y >= EyeThrow::VoidDepth || m.Leaving())
            return false;
        Stage.EmitMob(CraftEventKind::MobFell, m, nullptr, static_cast<int>(m.Kind));
        return true;
    });
}

// Looks at a square, not a circle: reach 2 means 5 by 5 columns, the middle one included.
bool IslesRules::NearTheVoid(int x, int z, int reach) const
{
    for (int dz = -reach; dz <= reach; ++dz)
        for (int dx = -reach; dx <= reach; ++dx)
            if (Gen.World.OverVoid(x + dx, z + dz, Gen.World.SizeY()))
                return true;
    return false;
}

int IslesRules::SolidInColumn(int x, int z) const
{
    int solid = 0;
    for (int y = 0; y < Gen.World.SizeY(); ++y)
        solid += Gen.World.IsSolid(x, y, z) ? 1 : 0;
    return solid;
}

// The cell itself counts as a floor if it is solid. With nothing solid below, the given height
// comes back, so the result alone doesn't tell the two apart.
int IslesRules::FloorUnder(const Cell& c) const
{
    for (int y = std::min(c.Y, Gen.World.SizeY() - 1); y >= 0; --y)
        if (Gen.World.IsSolid(c.X, y, c.Z))
            return y;
    return c.Y;
}

// Gateways

void IslesRules::TickGates(float dt)
{
    constexpr float GateRearm = 0.5f, MostAway = 100.0f;
    if (Gen.Gateways.empty())
        return;
    for (CraftPlayer& p : Stage.Players)
    {
        if (!p.Alive())
            continue;
        const std::optional<Cell> gate = Bodies::Touching(World(), p.Position, [](Block b) { return b == Block::Gateway; });
        if (!gate)
        {
            // Time counts only while no gate is touched. Arrival sets it to 0, so with steps of
            // 0.1 s it takes five outside before a gate works again; standing in one neither adds
            // nor resets.
            p.OutOfGatesFor = std::min(MostAway, p.OutOfGatesFor + dt);
            continue;
        }
        // Whoever arrives in a gate has to leave it first.
        const std::optional<Cell> arrival = p.OutOfGatesFor + TimerSlack < GateRearm ? std::nullopt : GateArrival(*gate);
        if (!arrival)
            continue;
        p.PutAt(*arrival);
        p.OutOfGatesFor = 0.0f;
        ++p.Gates;
        // Cell is the gate that was entered, At the place of arrival, since PutAt has already
        // moved the player.
        Stage.Emit(CraftEventKind::GatewayUsed, {.Player = &p, .Cell = *gate, .At = p.Position});
    }
}

std::optional<Cell> IslesRules::GateArrival(Cell gate) const
{
    // Pairs are compared by the lower cell of a gate, so a touch on the upper one is moved down
    // first.
    if (Gen.World.Get(gate.Offset(0, -1, 0)) == Block::Gateway)
        --gate.Y;
    const auto stands = [&](const Cell& c) {
        return Gen.World.CanStand(c, 2) && !Bodies::GateIn(Gen.World, c, 2) && !Bodies::LavaIn(Gen.World, c, 2);
    };
    for (const GatewayPair& pair : Gen.Gateways)
    {
        if (pair.A != gate && pair.B != gate)
            continue;
        // The exits are crossed: entering A leads out at B, and the other way round.
        const Cell& out = pair.A == gate ? pair.OutB : pair.OutA;
        if (stands(out))
            return out;
        for (const Cell& off : ArrivalNear())
            if (const Cell c = out.Offset(off.X, off.Y, off.Z); stands(c))
                return c;
        // The first pair that matches decides. If its exit and all cells near it are blocked, the
        // player stays where they are.
        return std::nullopt;
    }
    return std::nullopt;
}

bool IslesRules::UnderGateway(const Cell& c) const
{
    // Covers the whole column from one above the given cell downwards: for a gate cell at height
    // 10, everything up to 11.
    const auto under = [&](const Cell& top) { return c.X == top.X && c.Z == top.Z && c.Y <= top.Y + 1; };
    return std::any_of(Gen.Gateways.begin(), Gen.Gateways.end(), [&](const GatewayPair& pair) {
        return under(pair.A) || under(pair.B) || under(pair.OutA) || under(pair.OutB);
    });
}

// Echo fruit and Watcher's eyes

void IslesRules::EchoBlink(CraftPlayer& p)
{
    const std::optional<Cell> spot = EchoSpot(p);
    if (!spot)
        return;
    // Kept before the move, because the event tells both ends: Cell is the new spot, At the old
    // position.
    const Vec3 old = p.Position;
    p.PutAt(*spot);
    ++p.Blinks;
    Stage.Emit(CraftEventKind::EchoBlink, {.Player = &p, .Cell = *spot, .At = old});
}

/// Never to the brink, and out of the light only for those who are in the dark already.
std::optional<Cell> IslesRules::EchoSpot(const CraftPlayer& p)
{
    constexpr int EchoBlinkTries = 24, EchoVoidGap = 2;
    constexpr float EchoBlinkNear = 3.0f, EchoBlinkFar = 8.0f;
    const int level = Bodies::StandCellOf(p.Position).Y;
    const bool lit = Stage.LitAt(p.Position);
    const auto fits = [&](const Cell& c) {
        return c.Y > 0 && World().CanStand(c, 2) && !Bodies::GateIn(World(), c, 2) && !Bodies::LavaIn(World(), c, 2) &&
               (!lit || Stage.LitAt(c.Feet()));
    };
    for (int i = 0; i < EchoBlinkTries; ++i)
    {
        const Cell column = Cell::Of(Stage.Walking.Around(p.Position, Stage.IslesRng, EchoBlinkNear, EchoBlinkFar));
        const float distance = Flat::DistanceXZ(column.Center(), p.Position);
        // Rounding to the middle of a cell can push a point out of the ring of 3 to 8 m, so the
        // distance is measured again.
        if (distance < EchoBlinkNear || distance > EchoBlinkFar)
            continue;
        for (int y : {level, level - 1, level + 1})
            if (const Cell c{column.X, y, column.Z}; fits(c))
            {
                // Nearness to the void depends on the column alone, so other heights in it aren't
                // tried and the next try draws a new column.
                if (!NearTheVoid(c.X, c.Z, EchoVoidGap))
                    return c;
                break;
            }
    }
    return std::nullopt;
}

ActionResult IslesRules::Throw(std::string_view id, const Cell& c)
{
    constexpr float ThrowCooldown = 1.0f;
    CraftPlayer* p = Stage.Acting(id);
    if (!p)
        return NotNow;
    if (!p->Items.Has(Item::WatcherEye))
        return NoItem;
    if (Stage.Time + RequestSlack < p->ThrowReadyAt)
        return Cooldown;
    const Vec3 eye = p->Eye();
    // Each refusal up to here leaves the player unchanged; the eye is spent and the cooldown
    // starts only once the throw is sure.
    if (const ActionResult lands = EyeThrow::ThrowCheck(World(), eye, c); lands != Ok)
        return lands;
    p->Items.Take(Item::WatcherEye);
    ++p->EyesThrown;
    p->ThrowReadyAt = Stage.Time + ThrowCooldown;
    const Vec3 velocity = EyeThrow::EyeArc(eye, EyeThrow::EyeLandingPoint(c)).Velocity;
    Projectile& thrown = Stage.Shots.Add(ProjectileKind::Eye, eye, velocity, 0.0f, p);
    // Has to be set before the eye first flies, since EyeMeets compares the block it hits with
    // this one.
    thrown.Aimed = c;
    Stage.Emit(CraftEventKind::EyeThrown, {.Player = p, .Cell = c, .Mob = thrown.Id, .At = eye});
    return Ok;
}

}
