#pragma once

#include <boost/describe/enum_to_string.hpp>
#include <fmt/format.h>

#include "games/gloamforge/bot/BotOptions.h"
#include "games/gloamforge/bot/BotTally.h"
#include "games/gloamforge/bot/body/BotBuilding.h"
#include "games/gloamforge/bot/body/BotDigging.h"
#include "games/gloamforge/bot/body/BotEyes.h"
#include "games/gloamforge/bot/body/BotFooting.h"
#include "games/gloamforge/bot/body/BotLegs.h"
#include "games/gloamforge/bot/dangers/BotAim.h"
#include "games/gloamforge/bot/dangers/BotBow.h"
#include "games/gloamforge/bot/dangers/BotDefence.h"
#include "games/gloamforge/bot/dangers/BotEscapes.h"
#include "games/gloamforge/bot/dangers/BotFireballs.h"
#include "games/gloamforge/bot/dangers/BotListener.h"
#include "games/gloamforge/bot/dangers/BotRefuges.h"
#include "games/gloamforge/bot/dangers/BotRooms.h"
#include "games/gloamforge/bot/dangers/BotSenses.h"
#include "games/gloamforge/bot/dangers/BotStalkers.h"
#include "games/gloamforge/bot/dangers/BotStrikes.h"
#include "games/gloamforge/bot/dangers/BotWatchers.h"
#include "games/gloamforge/bot/dangers/BotZones.h"
#include "games/gloamforge/bot/island/BotIndex.h"
#include "games/gloamforge/bot/island/BotIsles.h"
#include "games/gloamforge/bot/island/CellTests.h"
#include "games/gloamforge/bot/work/BotCrafting.h"
#include "games/gloamforge/bot/work/BotHelping.h"
#include "games/gloamforge/bot/work/BotHunting.h"
#include "games/gloamforge/bot/work/BotJobs.h"
#include "games/gloamforge/bot/work/BotPlan.h"
#include "games/gloamforge/bot/work/BotStations.h"
#include "games/gloamforge/bot/work/BotTargets.h"
#include "games/gloamforge/bot/work/BotTask.h"
#include "games/gloamforge/bot/work/BotTreasures.h"
#include "games/gloamforge/logic/EnumNames.h"
#include "platform/core/Log.h"

/// Cells and named values as the log writes them.
template <>
struct fmt::formatter<Zuvo::Games::Gloamforge::Logic::Cell> : fmt::formatter<std::string>
{
    auto format(const Zuvo::Games::Gloamforge::Logic::Cell& c, format_context& context) const
    {
        return fmt::formatter<std::string>::format(ToText(c), context);
    }
};
template <typename Enum>
    requires(boost::describe::has_describe_enumerators<Enum>::value)
struct fmt::formatter<Enum> : fmt::formatter<const char*>
{
    auto format(Enum value, format_context& context) const
    {
        return fmt::formatter<const char*>::format(boost::describe::enum_to_string(value, "unknown"), context);
    }
};

namespace Zuvo::Games::Gloamforge
{

/// A bot's concerns, each a type of its own with a file of its own. They find each other here.
struct BotMind
{
    explicit BotMind(CraftRunner& runner) : Runner(runner) {}
    BotMind(const BotMind&) = delete;

    CraftRunner& Runner;
    const BotOptions Options = BotOptions::FromLaunch();
    BotTally Tally;

    // What it knows
    BotIndex Index{*this};            ///< Where ores, trees, chests and dangers are.
    BotIsles Isles{*this};            ///< The far isles and the ways between them.
    BotSenses Senses{*this};          ///< Storms, the hour, who listens.

    // Its body
    BotLegs Legs{*this};
    BotFooting Footing{*this};
    BotDigging Digging{*this};
    BotBuilding Building{*this};      ///< Up to what is out of reach.
    BotEyes Eyes{*this};              ///< Watcher's eyes, to travel by.

    // Its work
    BotTask Task;                     ///< What it is doing.
    BotJobs Jobs{*this};              ///< What it should be doing.
    BotPlan Plan{*this};              ///< Which tools come next, and what they take.
    BotCrafting Crafting{*this};      ///< With smelting, eating and dressing.
    BotStations Stations{*this};      ///< Tables and furnaces.
    BotTargets Targets{*this};        ///< Which ore, log or crystal.
    BotTreasures Treasures{*this};    ///< Chests, cages and hearts.
    BotHunting Hunting{*this};
    BotHelping Helping{*this};        ///< What it does for people.

    // Its dangers
    BotDefence Defence{*this};        ///< Which of them comes first.
    BotAim Aim;
    BotStrikes Strikes{*this};
    BotBow Bow{*this};
    BotFireballs Fireballs{*this};
    BotEscapes Escapes{*this};        ///< Hissers, TNT, icicles.
    BotRefuges Refuges{*this};        ///< Cover, dens and shelters.
    BotListener Listener{*this};
    BotRooms Rooms{*this};
    BotTowers Towers{*this};
    BotWatchers Watchers{*this};
    BotStalkers Stalkers{*this};      ///< The Silent Head and the Elder.
    BotZones KeepOut{*this};          ///< Where no way may lead.

    // The bot itself, and where it is
    CraftAgent& Me() const { return *_me; }
    Vec3 Feet() const { return _me->Owner().Position(); }
    VoxelGrid& World() const { return Runner.Island()->World(); }
    Cell Beacon() const { return Runner.Island()->Gen().Beacon; }
    double Now() const { return Runner.InWorld().Time(); }
    float Skill() const { return _skill; }
    /// Seconds until it answers to what it sees.
    double Reaction() const { return 0.6 - 0.3 * _skill; }
    bool IsMine(const StageEventNet& event) const { return event.Who == _me->ObjectId(); }
    const MobNet* FindMob(uint16_t id) const
    {
        const auto found = std::ranges::find(Runner.Mobs, id, &MobNet::Id);
        return found == Runner.Mobs.end() ? nullptr : &*found;
    }

    // Work in general
    /// What it was about to do is thought over. The job stays.
    void Interrupt()
    {
        Legs.Forget();
        Digging.Stop();
    }
    void Drop()
    {
        Interrupt();
        Task.End();
    }
    /// Drops the job, and lets its target be until the time of day changes.
    void Skip(const VoxelGrid& world)
    {
        Task.LetBe(world);
        Drop();
    }

    // Standing still, for what needs a steady place
    void Hold(double until) { _holdUntil = std::max(_holdUntil, until); }
    void Release() { _holdUntil = 0.0; }
    bool IsHeld(double now) const { return now < _holdUntil; }
    double StillFor(double now) const { return now - _stillSince; }

    /// Whether it may ask the server for one more thing. It asks for less than people can, so nothing is ever dropped.
    bool Budget(double now) { return _requests.Take(now); }

    void Say(std::string_view thought) const
    {
        if (Options.Debug)
            Platform::Log::Info(fmt::format("[craft-bot] {}", thought));
    }
    template <typename First, typename... Args>
    void Say(fmt::format_string<First, Args...> thought, First&& first, Args&&... args) const
    {
        if (Options.Debug)
            Say(fmt::format(thought, std::forward<First>(first), std::forward<Args>(args)...));
    }

private:
    friend class CraftBotPilot;

    Ref<CraftAgent> _me;
    float _skill = 0.0f;         ///< 0 to 1, the same for the same user.
    double _holdUntil = 0.0;
    double _stillSince = 0.0;
    Allowance _requests{6.0, 6.0};
};

}
