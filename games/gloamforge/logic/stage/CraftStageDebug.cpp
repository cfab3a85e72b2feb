// Jumps for those who try a stage out. Each answers what came of it, for the server's log.

#include <fmt/format.h>

#include "games/gloamforge/logic/stage/CraftStage.h"

namespace Zuvo::Games::Gloamforge::Logic
{

namespace
{

constexpr const char* NotRunning = "the stage is not running";

}

void CraftStage::SkipTo(float elapsed)
{
    Elapsed = std::max(Elapsed, elapsed);
}

std::string CraftStage::DebugNextDusk()
{
    if (!Running())
        return NotRunning;
    const int night = Now.Night + (Now.Part == DayPart::Day ? 0 : 1);
    if (night > Spec.Nights)
        return "no dusk is left (the last night)";
    SkipTo(CraftClock::DuskOf(Spec, night));
    return fmt::format("the clock jumps to the dusk of night {}", night);
}

std::string CraftStage::DebugHeartsLeft(int left)
{
    if (Spec.Kind != StageKind::Finale)
        return "not the last night: no hearts";
    if (!Running())
        return NotRunning;
    int broken = 0;
    for (const Cell& c : Gen.FinaleHearts)
    {
        if (!Running() || Finale.HeartsLeft() <= std::max(0, left))
            break;
        if (World().Get(c) != Block::Heart)
            continue;
        World().Set(c, Block::Air);
        EmitCell(CraftEventKind::Broken, c, nullptr, static_cast<int>(Block::Heart));
        Finale.Broken(nullptr, c);
        ++broken;
    }
    return fmt::format("{} heart(s) broken, {} of {} left{}", broken, Finale.HeartsLeft(), Gen.FinaleHearts.size(),
                       Finale.ElderFallen() ? ", the Elder fell" : "");
}

std::string CraftStage::DebugElder()
{
    if (Spec.Kind != StageKind::Finale)
        return "not the last night: no Elder";
    if (!Running())
        return NotRunning;
    if (Finale.ElderFallen())
        return "the Elder fell already";
    if (Elder.Out())
        return "the Elder is out already";
    if (Now.Part != DayPart::Night)
        return "not night: the Elder rises only at night";
    if (!Elder.Rise())
        return "no dark rim spot 12 m from everyone";
    const Mob& e = *Elder.Out();
    return fmt::format("the Elder rises at {:.1f}, {:.1f}, {:.1f} after {}", e.Position.x, e.Position.y, e.Position.z,
                       e.Target->Id);
}

std::string CraftStage::DebugCrystalsIn()
{
    if (!Running())
        return NotRunning;
    Delivered = std::max(Delivered, Needed);
    const std::string in = fmt::format("the crystals are in ({}/{}): the beacon ", Delivered, Needed);
    const int hearts = Finale.HeartsLeft();
    Crystals.LightBeacon(nullptr);
    return in + (hearts == 0 ? "burns" : fmt::format("waits for {} heart(s)", hearts));
}

std::string CraftStage::DebugIslesKit(std::string_view id)
{
    constexpr ItemCount Kit[]{
        {Item::IronPickaxe, 1}, {Item::Dirt, 64}, {Item::Torch, 16}, {Item::WatcherEye, 2}, {Item::EchoFruit, 4}};
    CraftPlayer* p = Find(id);
    if (!p)
        return "no such player";
    for (const ItemCount& items : Kit)
        p->Items.Add(items);
    return "the Far Isles' kit: an iron pickaxe, 64 dirt, 16 torches, 2 Watcher's eyes, 4 echo fruit";
}

}
