/*
 * Carries out what players do with their hands: digging, placing, opening chests, wearing a
 * pumpkin and lighting tnt. Digging takes two requests: StartMine notes cell and time, Break
 * checks them, clears the block and lets Broken pass special blocks on to their own rules.
 * Requests are checked in full before the world or the inventory changes. Lit tnt waits in _litTnt
 * until TickLitTnt gives it to Stage.Blasts, or PutOutTnt turns it back.
 */
#include "games/gloamforge/logic/stage/features/HandRules.h"

#include "games/gloamforge/logic/stage/CraftStage.h"
#include "games/gloamforge/logic/stage/items/Loot.h"

namespace Zuvo::Games::Gloamforge::Logic
{

using enum ActionResult;

namespace
{

constexpr float TntFuseSeconds = 4.0f;
constexpr Blast TntBlast{3.5f, 80.0f};

}

HandRules::HandRules(CraftStage& stage) : StageFeature(stage)
{
    _chestLoot.reserve(16);
}

ActionResult HandRules::CanReach(const CraftPlayer& p, const Cell& c) const
{
    return CraftReach::Dig(Gen.World, &Spec, Stage.Now, p.Eye(), c, Tools::Pickaxe(p.Items));
}

ActionResult HandRules::StartMine(std::string_view id, const Cell& c)
{
    CraftPlayer* p = Stage.Acting(id);
    if (!p)
        return NotNow;
    if (const ActionResult reach = CanReach(*p, c); reach != Ok)
        return reach;
    // One cell at a time: starting on another replaces the first and restarts the clock.
    p->MiningCell = c;
    p->MiningSince = Stage.Time;
    return Ok;
}

ActionResult HandRules::Break(std::string_view id, const Cell& c)
{
    // Requests travel: a break may come a little before its time.
    constexpr float TimeShare = 0.8f, TimeSlack = 0.1f;
    constexpr float BreakFood = 0.025f;
    CraftPlayer* p = Stage.Acting(id);
    if (!p)
        return NotNow;
    // Asked again although StartMine did, since the player may have moved or the block changed in
    // between.
    if (const ActionResult reach = CanReach(*p, c); reach != Ok)
        return reach;
    const Block b = World().Get(c);
    const ToolTier pickaxe = Tools::Pickaxe(p->Items);
    const bool mining = p->MiningSince >= 0.0f && p->MiningCell == c;
    // A block that takes 2 seconds may go after 0.8 * 2 - 0.1 = 1.5. A negative MiningSince means
    // that nothing is being mined.
    if (!mining || Stage.Time - p->MiningSince < TimeShare * Blocks::BreakSeconds(b, pickaxe) - TimeSlack)
        return TooSoon;
    const Item drop = Blocks::Drop(b, pickaxe);
    // Must be settled before the block is cleared, or a crystal without room would be lost. Other
    // drops don't hold up the digging.
    if (drop == Item::Crystal && !p->Items.Fits(drop, 1))
        return Full;

    const Item leaf = b == Block::Leaves ? FruitOfLeaves() : Item::None;
    World().Set(c, Block::Air);
    p->Items.Add(leaf != Item::None ? leaf : drop, 1);
    ++p->Mined;
    // Each break uses up its start, so the next block needs a new StartMine.
    p->MiningSince = -1.0f;
    p->Tire(BreakFood);
    if (b == Block::Bed)
        Stage.Blasts.LoseBed(c);
    Stage.Emit(CraftEventKind::Broken, {.Player = p, .Cell = c, .Value = static_cast<int>(b)});
    // Has to follow the clearing of the cell, because the neighbours are tested for their hold in
    // the world as it is now.
    DropLooseTorches(c, *p);
    Broken(*p, c, b);
    return Ok;
}

Item HandRules::FruitOfLeaves()
{
    constexpr float AppleChance = 0.125f, EchoFruitChance = 1.0f / 3.0f;
    // Fruit takes the place of the usual drop: one in eight leaves in the overworld, one in three
    // on the isles, none in the third realm.
    switch (Spec.Realm)
    {
    case Realm::Overworld: return Stage.Rng.Chance(AppleChance) ? Item::Apple : Item::None;
    case Realm::FarIsles: return Stage.IslesRng.Chance(EchoFruitChance) ? Item::EchoFruit : Item::None;
    case Realm::EmberDeep: break;
    }
    return Item::None;
}

void HandRules::DropLooseTorches(const Cell& broken, CraftPlayer& p)
{
    for (const Cell& off : Neighbors)
    {
        const Cell c = broken.Offset(off.X, off.Y, off.Z);
        const Block b = World().Get(c);
        if (!Stage.Blasts.Loose(c, b))
            continue;
        // Unlike after a blast, torches and beds go to the digger, even a bed that was somebody
        // else's; other loose blocks are lost.
        World().Set(c, Block::Air);
        if (b == Block::Torch)
            p.Items.Add(Item::Torch, 1);
        if (b == Block::Bed)
        {
            p.Items.Add(Item::Bed, 1);
            Stage.Blasts.LoseBed(c);
        }
        Stage.Emit(CraftEventKind::Broken, {.Player = &p, .Cell = c, .Value = static_cast<int>(b)});
    }
}

void HandRules::Broken(CraftPlayer& p, const Cell& c, Block b)
{
    // The cell is already air, so the kind comes in as b. Digging out lit tnt removes its fuse,
    // and with it the explosion.
    switch (b)
    {
    case Block::Spawner: return Stage.Underground.BreakCage(&p, c);
    case Block::Chest: return OpenChest(p, c);
    case Block::TntLit: std::erase_if(_litTnt, [&](const TntFuse& fuse) { return fuse.Cell == c; }); return;
    case Block::Heart: return Spec.Kind == StageKind::Finale ? Stage.Finale.Broken(&p, c) : Stage.Storms.BreakHeart(&p, c);
    default: return;
    }
}

ActionResult HandRules::Place(std::string_view id, const Cell& c, Item item)
{
    CraftPlayer* p = Stage.Acting(id);
    if (!p)
        return NotNow;
    const Block b = Blocks::PlacedAs(item);
    if (b == Block::Air)
        return NoItem;
    if (const ActionResult room = Placing::Room(World(), c); room != Ok)
        return room;
    if (!p->Items.Has(item))
        return NoItem;
    if (const ActionResult may = Placing::May(Gen, p->Eye(), c, b); may != Ok)
        return may;
    // Solid blocks can't be placed where somebody is standing; others, which don't block the way,
    // can.
    if (Blocks::IsSolid(b) && Stage.SomeoneIn(c))
        return Blocked;

    World().Set(c, b);
    p->Items.Take(item);
    ++p->Placed;
    Stage.Emit(CraftEventKind::Placed, {.Player = p, .Cell = c, .Value = static_cast<int>(b)});
    if (b == Block::Bed)
    {
        // A player has one bed at a time: a new one replaces the remembered cell, though the old
        // block stays in the world.
        p->HasBed = true;
        p->Bed = c;
        Stage.Emit(CraftEventKind::BedSet, {.Player = p, .Cell = c, .At = c.Feet()});
    }
    return Ok;
}

ActionResult HandRules::Interact(std::string_view id, const Cell& c)
{
    CraftPlayer* p = Stage.Acting(id);
    if (!p)
        return NotNow;
    if (!World().In(c))
        return OutOfWorld;
    const Block b = World().Get(c);
    if (b != Block::Chest && b != Block::ChestEmpty && b != Block::Tnt)
        return NotUsable;
    if (glm::distance(p->Eye(), c.Center()) > CraftReach::Reach)
        return TooFar;
    if (!CraftReach::VisibleFrom(World(), p->Eye(), c))
        return Hidden;
    if (b == Block::ChestEmpty)
        return AlreadyOpen;

    if (b == Block::Tnt)
        LightTnt(c, p, TntFuseSeconds);
    else
    {
        // Marked empty before the loot is handed out, so the next request for this chest gets
        // AlreadyOpen.
        World().Set(c, Block::ChestEmpty);
        OpenChest(*p, c);
    }
    return Ok;
}

void HandRules::OpenChest(CraftPlayer& p, const Cell& chest)
{
    // Reached from Interact and from digging a chest. In the second case the block is gone, so the
    // roll goes by stage and cell.
    Loot::Roll(Spec.Stage, chest, _chestLoot);
    int added = 0;
    for (const ItemCount& items : _chestLoot)
        added += p.Items.Add(items);
    ++p.ChestsOpened;
    Stage.EmitCell(CraftEventKind::ChestOpened, chest, &p, added);
}

ActionResult HandRules::Wear(std::string_view id, bool on)
{
    CraftPlayer* p = Stage.Acting(id);
    if (!p)
        return NotNow;
    // Taking it off has no condition, and wearing it doesn't take it out of the inventory.
    if (on && !p->Items.Has(Item::CarvedPumpkin))
        return NoItem;
    p->WearsPumpkin = on;
    return Ok;
}

void HandRules::LightTnt(const Cell& c, CraftPlayer* by, float fuse)
{
    // Block and fuse belong together: a lit block without an entry in _litTnt would never go off.
    World().Set(c, Block::TntLit);
    _litTnt.push_back({c, fuse, by});
    Stage.EmitCell(CraftEventKind::TntLit, c, by);
}

void HandRules::TickLitTnt(float dt)
{
    // Runs backwards so that erasing is harmless to the entries still to come. Tnt lit by a Burst
    // in here is appended behind the index and starts its fuse with the next call.
    for (size_t i = _litTnt.size(); i-- > 0;)
    {
        _litTnt[i].Fuse -= dt;
        if (_litTnt[i].Fuse > 0.0f)
            continue;
        // A copy, because the entry is erased next and Burst may add to the list.
        const TntFuse fuse = _litTnt[i];
        _litTnt.erase(_litTnt.begin() + static_cast<ptrdiff_t>(i));
        // Cleared here because Burst passes over lit tnt and would leave this block standing.
        if (World().Get(fuse.Cell) == Block::TntLit)
            World().Set(fuse.Cell, Block::Air);
        Stage.Blasts.Burst(fuse.Cell.Center(), TntBlast, fuse.By, 0);
    }
}

void HandRules::PutOutTnt()
{
    // Unexploded tnt becomes an ordinary block again, which can be lit anew.
    for (const TntFuse& fuse : _litTnt)
        if (World().Get(fuse.Cell) == Block::TntLit)
            World().Set(fuse.Cell, Block::Tnt);
    _litTnt.clear();
}

}
