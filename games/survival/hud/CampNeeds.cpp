#include "games/survival/hud/CampNeeds.h"

#include "games/survival/forest/SurvivalLayout.h"
#include "games/survival/hud/controls/Bag.h"
#include "games/survival/logic/items/Crafting.h"

namespace Zuvo::Games::Survival
{

namespace
{

constexpr float Hungry = 0.35f;         ///< Share of a full stomach.
constexpr float WorthTheWay = 8;        ///< Metres to the fire with a single log.
constexpr float EveningSeconds = 30;    ///< Of daylight that is left.
constexpr int SpareWood = 20;           ///< More than the barricades need in a night.

bool Affords(const HudMoment& m, RecipeId recipe)
{
    return std::ranges::all_of(Crafting::CostFor(*Crafting::Get(recipe), m.Kit()),
                               [&](const ItemStack& stack) { return m.Mission.StockOf(stack.Item) >= stack.Count; });
}

bool IsBackByDark(const HudMoment& m, const Vec3& place)
{
    const float way = DistanceXZ(m.Feet, place) + DistanceXZ(place, SurvivalLayout::Fire);
    return m.Clock.Phase < DayPhase::Day || way / m.Session.Config().WalkSpeed < m.Clock.PhaseRemaining;
}

/// For a fire that would be out before dawn. Nobody is sent into the forest at night while there is something in store.
CampNeed ForFire(const HudMoment& m, bool bringsFuel)
{
    if (bringsFuel)
        return {"survival.need.feed", SurvivalLayout::Fire};
    if (m.Clock.Phase > DayPhase::Day && m.Mission.Wood + m.Mission.Coal + m.Mission.FuelCans > 0)
        return {"survival.need.burn", SurvivalLayout::Fire};
    return {"survival.need.wood", m.NearestWood()};
}

}

std::optional<CampNeed> CampNeed::First(const HudMoment& m)
{
    const DayPhase phase = m.Clock.Phase;
    if (!m.Session.IsCamp() || m.Clock.Cycle > Nights || !m.IsAlive() || phase == DayPhase::Finished)
        return {};
    if (phase == DayPhase::Dawn)
        return CampNeed{"survival.need.morning", {}};

    const Bag bag(*m.Me);
    const bool isLate = phase > DayPhase::Day || (phase == DayPhase::Day && m.Clock.PhaseRemaining < EveningSeconds);
    const bool isFull = bag.Used() >= bag.Size();
    const bool bringsFuel = bag.Carries(ItemRules::IsFuel) && (isFull || isLate || m.IsNear(SurvivalLayout::Fire, WorthTheWay));
    if (isFull && !bringsFuel)
        return CampNeed{"survival.need.store", SurvivalLayout::Stash};
    if (m.Mission.FireShort || m.Mission.FireFill <= 0)
        return ForFire(m, bringsFuel);
    if (m.Me->Vitals->Hunger < Hungry * m.Session.Config().MaxHunger && m.Mission.Food > 0)
        return CampNeed{"survival.need.eat", SurvivalLayout::Stash};
    if (const std::optional<Vec3> gap = m.NearestGap(); gap && Affords(m, RecipeId::Barricade))
        return CampNeed{"survival.need.barricade", gap};

    // From the evening on, the wood in store gives everybody something to do at the fire
    if ((bringsFuel || (isLate && m.Mission.Wood >= SpareWood)) && m.Session.FireLevel < SurvivalCamp::MaxLevel)
        return CampNeed{"survival.need.grow", SurvivalLayout::Fire};
    if (isLate)
        return CampNeed{"survival.need.stay", m.FireIfAway()};
    const std::optional<Vec3> chest = m.NearestNode(NodeKind::Chest);
    return chest && IsBackByDark(m, *chest) ? CampNeed{"survival.need.chest", chest} : CampNeed{"survival.need.stay", m.FireIfAway()};
}

}
