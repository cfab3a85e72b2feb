/*
 * Finds chests, cages and hearts worth a detour, and handles the first two once the bot stands
 * before them. The finders return a cell or nothing; OpenChest and SeeToCage then work on the
 * task's target and are called again and again until it is dealt with. Both send a request, count
 * a try and wait, sharing one counter and one waiting time, so NewJob has to reset the counter
 * between targets. OnResult matches answers by request number and either shortens the wait or
 * closes the chest's case.
 */
#include "games/gloamforge/bot/work/BotTreasures.h"

#include "games/gloamforge/bot/BotMind.h"
#include "games/gloamforge/logic/stage/shared/CraftReach.h"

namespace Zuvo::Games::Gloamforge
{

namespace
{

constexpr int MaxTries = 3;

}

// Chests

std::optional<Cell> BotTreasures::ChestNear(const Moment& m) const
{
    constexpr float ChestNotice = 12.0f;
    return _bot.Index.All()->Cheapest(_bot.Index.Chest, m.Feet, ChestNotice, [&](const Cell& c) -> std::optional<float> {
        const float distance = glm::distance(m.Feet + Up, c.Center());
        if (distance > ChestNotice || ChestDone(m.World, c) || _bot.Task.Skipped(m.World, c) || _bot.Isles.OnOther(c))
            return std::nullopt;
        return distance;
    });
}

void BotTreasures::OpenChest(const Moment& m)
{
    // The task must have a target here, as it is read without a test.
    const Cell chest = *_bot.Task.Target();
    // Something is in the way, so the bot digs towards the chest. With the tries used up it
    // doesn't dig any more, and goes on to give up below.
    if (_tries < MaxTries && !CraftReach::VisibleFrom(m.World, m.Eye(), chest))
        return _bot.Digging.StartDig(m, chest);
    // Stands before the test for the last try, so that the third request still has its 1.5 seconds
    // to be answered before the chest is let be.
    if (m.Now < _nextInteract)
        return;
    if (_tries >= MaxTries)
    {
        LetChestBe(m.World.Index(chest));
        return _bot.Task.End();
    }
    if (!_bot.Budget(m.Now))
        return;
    _interactSeq = m.Me.Interact(chest);
    // Kept apart from the task, which may have another target by the time the answer comes.
    _interactKey = m.World.Index(chest);
    ++_tries;
    _nextInteract = m.Now + 1.5;
    _bot.Hold(m.Now + 0.6);
    _bot.Say("open the chest at {}", chest);
}

void BotTreasures::OnResult(ActionResult result, uint32_t request)
{
    constexpr double Again = 0.4;
    // The try was already counted when the torch was sent, so the next attempt starts from another
    // side, after 0.4 seconds instead of 1.5.
    if (request == _cageSeq && result != ActionResult::Ok)
    {
        _bot.Say("torch by the cage refused: {}", result);
        _nextInteract = _bot.Now() + Again;
    }
    if (request != _interactSeq)
        return;
    // Only these refusals are worth another try, and only while tries are left: the third one
    // closes the case like any other.
    const bool mayPass = result == ActionResult::TooFar || result == ActionResult::NotNow || result == ActionResult::Hidden;
    if (mayPass && _tries < MaxTries)
    {
        _nextInteract = _bot.Now() + Again;
        return;
    }
    // Opened or refused for good, the chest is marked either way, and ChestNear passes it over
    // from now on.
    LetChestBe(_interactKey);
    if (result == ActionResult::Ok)
    {
        ++_bot.Tally.ChestsOpened;
        _bot.Say("chest opened");
    }
    else
        _bot.Say("chest let be: {}", result);
}

// Cages

bool BotTreasures::CageDone(const VoxelGrid& world, const Cell& c) const
{
    // Light is read anew on each call, so a cage counts as open again when its light goes, unless
    // it was given up.
    return world.Get(c) != Block::Spawner || world.LitCell(c) || _cageDone.contains(world.Index(c));
}

std::optional<Cell> BotTreasures::CageNear(const Moment& m) const
{
    constexpr float SpawnerNotice = 6.0f;
    // With fewer than two torches and too weak a tool, SeeToCage could do nothing but give up.
    if (m.Has(Item::Torch) < 2 && _bot.Plan.Tier() < Blocks::MinTier(Block::Spawner))
        return std::nullopt;
    return _bot.Index.All()->Cheapest(_bot.Index.Cage, m.Feet, SpawnerNotice, [&](const Cell& c) -> std::optional<float> {
        const float distance = glm::distance(m.Feet + Up, c.Center());
        if (distance > SpawnerNotice || _bot.Task.Skipped(m.World, c) || CageDone(m.World, c))
            return std::nullopt;
        return distance;
    });
}

/// Torches first: a cage that stands in the light makes nothing.
void BotTreasures::SeeToCage(const Moment& m)
{
    const Cell cage = *_bot.Task.Target();
    if (m.Now < _nextInteract)
        return;
    // Moves the start of the job on, so that the hush doesn't use up its time limit.
    if (_bot.Listener.Hushed())
        return _bot.Task.Wait(m.Now);
    const std::optional<Cell> spot = m.Has(Item::Torch) >= 2 && _tries < MaxTries ? CageSpot(m, cage) : std::nullopt;
    if (spot)
    {
        if (!_bot.Budget(m.Now))
            return;
        _cageSeq = m.Me.Place(*spot, Item::Torch);
        ++_tries;
        _nextInteract = m.Now + 1.5;
        _bot.Hold(m.Now + 0.6);
        _bot.Say("a torch beside the cage at {}, in {}", cage, *spot);
        return;
    }
    if (_bot.Plan.Tier() >= Blocks::MinTier(Block::Spawner))
        return _bot.Digging.StartDig(m, cage);
    _bot.Say("the cage at {} let be", cage);
    _cageDone.insert(m.World.Index(cage));
    _bot.Task.End();
}

std::optional<Cell> BotTreasures::CageSpot(const Moment& m, const Cell& cage) const
{
    constexpr Cell Spots[]{{0, 1, 0}, {1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
    constexpr float Reach = 4.2f;
    for (size_t i = 0; i < std::size(Spots); ++i)
    {
        // The tries so far turn the order: the first begins above the cage, the second at its +X
        // side, the third at -X. Each still goes through all five places.
        const Cell c = cage + Spots[(i + static_cast<size_t>(_tries)) % std::size(Spots)];
        if (m.World.In(c) && m.World.Get(c) == Block::Air && glm::distance(m.Eye(), c.Center()) <= Reach && m.World.LineOfSight(m.Eye(), c.Center()))
            return c;
    }
    return std::nullopt;
}

// Hearts

std::optional<Cell> BotTreasures::HeartToBreak(const Moment& m)
{
    constexpr float HeartNotice = 16.0f, HeartRise = 8.0f;
    if (m.Spec.Biome != Biome::PaleGarden || !m.Clock.IsDark() || _bot.Index.Count(_bot.Index.Heart) == 0)
        return std::nullopt;
    // The heart found is kept between calls and looked for again only when that cell no longer
    // holds one.
    if (!_heart || m.World.Get(*_heart) != Block::Heart)
        _heart = _bot.Index.All()->Any(_bot.Index.Heart);
    const bool isNear = _heart && !_bot.Task.Skipped(m.World, *_heart) && _bot.Plan.Tier() >= CraftReach::TierToBreak(&m.Spec, Block::Heart) &&
                        Flat::DistanceXZ(m.Feet, _heart->Center()) <= HeartNotice && std::abs(static_cast<float>(_heart->Y) - m.Feet.y) <= HeartRise;
    return isNear && CraftReach::VisibleFrom(m.World, m.Eye(), *_heart) ? _heart : std::nullopt;
}

Cell BotTreasures::TrunkFoot(const VoxelGrid& world, const Cell& heart)
{
    constexpr int Most = 4;
    Cell c = heart;
    // Goes down through logs and open cells alike, 4 at most. From a heart at Y 20 over solid
    // ground at Y 17 it ends at Y 18; over a longer trunk, at Y 16.
    while (heart.Y - c.Y < Most && c.Y > 1 && (world.Get(c.Offset(0, -1, 0)) == Block::Log || !world.IsSolid(c.Offset(0, -1, 0))))
        --c.Y;
    return c;
}

std::optional<Cell> BotTreasures::FinaleHeart(const Moment& m)
{
    constexpr float Others = 15.0f;
    if (m.Spec.Kind != StageKind::Finale || _bot.Isles.Hearts().empty() || _bot.Plan.Tier() < CraftReach::TierToBreak(&m.Spec, Block::Heart))
        return std::nullopt;
    // Crystals that are awake come first, and the day is for gathering.
    if (_bot.Jobs.Missing() > 0 && (!m.Clock.IsDark() || _bot.Targets.CrystalAwakeNear(m)))
        return std::nullopt;
    const bool free = _bot.Isles.AnyHeartFree(m), breaksBars = _bot.Plan.Tier() >= Blocks::MinTier(Block::IronBars);
    const auto isCaged = [&](const Cell& heart) {
        constexpr Cell Sides[]{{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
        return std::ranges::any_of(Sides, [&](const Cell& side) { return m.World.Get(heart + side) == Block::IronBars; });
    };
    std::optional<Cell> best;
    float least = BlockIndex::Everywhere;
    for (const Cell& heart : _bot.Isles.Hearts())
    {
        const bool isMine = _bot.Isles.IsMyHeart(heart);
        const std::optional<float> way = _bot.Isles.WayCost(m, heart);
        // Somebody else's heart counts only while a free one is reported, and one with iron bars
        // on any side only with a tool that breaks them.
        if (m.World.Get(heart) != Block::Heart || _bot.Task.Skipped(m.World, heart) || (!isMine && !free) || (isCaged(heart) && !breaksBars) || !way)
            continue;
        // The own heart at a way of 30 still beats another's at 16, which comes to 31.
        const float cost = *way + (isMine ? 0.0f : Others);
        if (cost >= least)
            continue;
        best = heart;
        least = cost;
    }
    // Only the cheapest heart is tested for the climb; if the bot isn't ready for that one, no
    // other takes its place.
    return best && _bot.Building.ClimbReady(m, *best) ? best : std::nullopt;
}

}
