/*
 * Shapes what a bot does when people play along: how many crystals it may bring, which ones it
 * leaves to them, when it may act and how it keeps them company. The first methods are questions
 * that change nothing. KeepCompany moves the bot: it prefers showing a crystal through
 * ShowCrystal, which remembers its find between calls, and otherwise follows the nearest person.
 */
#include "games/gloamforge/bot/work/BotHelping.h"

#include "games/gloamforge/bot/BotMind.h"
#include "games/gloamforge/logic/stage/shared/Waking.h"
#include "platform/net/BotCompany.h"

namespace Zuvo::Games::Gloamforge
{

using Platform::BotCompany;

namespace
{

constexpr float AroundThem = 40.0f;    // metres that people walk for a crystal

}

int BotHelping::MayBring(const Moment& m, int missing) const
{
    constexpr float HelpsOutFor = 45.0f;    // seconds
    const BotCompany company = BotCompany::Now();
    if (!company.HasPeople() || m.Spec.Kind == StageKind::Finale)
        return missing;
    // One crystal is always left for people: of 3 missing, bots may bring 2 at most.
    int may = std::max(0, missing - 1);
    const bool isLate = m.Clock.Night == m.Spec.Nights && m.Clock.Part == DayPart::Night && m.Clock.Remaining() < HelpsOutFor;
    if (!isLate)
    {
        int brought = 0;
        for (const CraftAgent* agent : _bot.Runner.Agents())
            brought += BotCompany::IsPerson(*agent->Player()) ? 0 : agent->Delivered;
        // With a share of 4, 3 brought by bots and 5 missing, 1 is left to bring. In the last 45 s
        // of the last night the share no longer counts.
        may = std::clamp(company.BotsShareOf(_bot.Runner.State->Needed) - brought, 0, may);
    }
    // The beacon takes all that one carries.
    return m.Has(Item::Crystal) > may ? 0 : may;
}

bool BotHelping::IsTheirs(const Cell& cell, float near) const
{
    const auto isNear = [&](const Platform::NetPlayer& person) { return Flat::DistanceXZ(person.Owner().Position(), cell.Center()) < near; };
    return _bot.Runner.Spec()->Kind != StageKind::Finale && BotCompany::Now().Nearest(isNear);
}

bool BotHelping::IsMyTurn() const
{
    constexpr float Turn = 1.0f, Used = 0.5f;    // seconds: the rest is for the news to get around
    if (!BotCompany::Now().HasPeople())
        return true;
    int bots = 0, mine = 0;
    for (const CraftAgent* agent : _bot.Runner.Agents())
    {
        // Its place is the number of bots listed before it, so this must be read before the count
        // goes up.
        if (agent == &_bot.Me())
            mine = bots;
        bots += !BotCompany::IsPerson(*agent->Player());
    }
    // With 3 bots at 7.2 s the remainder is 1.2, so the bot with place 1 is at 0.2 and may act; at
    // 7.7 s nobody may. A lone bot needs no turns.
    const float now = std::fmod(_bot.Runner.Elapsed() / Turn, static_cast<float>(std::max(1, bots))) - static_cast<float>(mine);
    return bots < 2 || (now >= 0.0f && now < Used);
}

bool BotHelping::LeavesTable(const Moment& m, const Cell& table, double placedAt) const
{
    constexpr double Longer = 60.0;
    constexpr float Near = 24.0f;
    // After a minute the person is not even looked up, and the table is no longer left standing
    // for them.
    const Platform::NetPlayer* const person = m.Now - placedAt < Longer ? BotCompany::Now().Nearest() : nullptr;
    return person && glm::distance(person->Owner().Position(), table.Center()) < Near;
}

bool BotHelping::KeepCompany(const Moment& m)
{
    constexpr float Follow = 7.0f, Beside = 4.0f;
    const BotCompany company = BotCompany::Now();
    const Platform::NetPlayer* const person = company.Nearest();
    if (!person || m.Spec.Kind == StageKind::Finale)
        return false;
    const Vec3 there = person->Owner().Position();
    if (ShowCrystal(m, there))
        return true;
    // A new spot beside the person is picked only when no path is left, so their every step
    // doesn't change the target. Within 7 m it just looks at them.
    if (!_bot.Legs.HasPath())
    {
        if (company.NearestDistance() <= Follow)
        {
            m.LookAt(there);
            return true;
        }
        _beside = BotLegs::StandCell(m.World, there);
    }
    _bot.Legs.Walk(m, _beside, Beside, BotLegs::Errand::Flight);
    return true;
}

/// Goes to a crystal near them, says so once, and leaves it to them. Above one that lies deeper it waits: two don't fit into a shaft.
bool BotHelping::ShowCrystal(const Moment& m, const Vec3& person)
{
    constexpr float There = 3.8f, Above = 2.5f, Shaft = 5.0f;
    constexpr double LookEvery = 5.0, Patience = 40.0;
    // Dropped once the ore is gone or the person has moved more than 40 m away from it.
    if (_shown && (m.World.Get(*_shown) != Block::CrystalOre || Flat::DistanceXZ(_shown->Center(), person) > AroundThem))
        _shown.reset();
    if (!_shown && m.Now >= _nextLook && m.Clock.Part == DayPart::Night)
    {
        _nextLook = m.Now + LookEvery;
        _shown = FindCrystal(m, person);
        _told = false;
        _giveUpAt = m.Now + Patience;
    }
    if (!_shown)
        return false;
    const float depth = m.Feet.y - _shown->Center().y;
    // Standing 2 m aside and 4 m above counts as arrived, although the crystal is out of the 3.8 m
    // reach.
    const bool isAbove = Flat::DistanceXZ(m.Feet, _shown->Center()) < Above && depth > 0.0f && depth < Shaft;
    if (!isAbove && glm::distance(m.Eye(), _shown->Center()) > There)
    {
        _bot.Legs.Walk(m, *_shown, 2.2f, BotLegs::Errand::Job);
        if (_bot.Legs.FailedAt(m.Now) || m.Now > _giveUpAt)
        {
            // Skipped as well as forgotten, or the next look could choose the same crystal again.
            _bot.Task.Skip(m.World.Index(*_shown));
            _shown.reset();
        }
        return true;
    }
    // Set back only when a new crystal is looked for, so each find is called out once.
    if (!std::exchange(_told, true))
    {
        BotCompany::CallOut("resources_here");
        _bot.Say("shows people the crystal at {}", *_shown);
    }
    m.LookAt(person);
    return true;
}

std::optional<Cell> BotHelping::FindCrystal(const Moment& m, const Vec3& person) const
{
    return _bot.Index.All()->Cheapest(_bot.Index.Crystal, person, AroundThem, [&](const Cell& c) -> std::optional<float> {
        const float across = Flat::DistanceXZ(c.Center(), person);
        if (across > AroundThem || _bot.Task.Skipped(m.World, c) || !Waking::CrystalAwake(m.Spec, m.Clock, c))
            return std::nullopt;
        // Height counts like distance: 10 m across and 6 m down cost 16.
        return across + std::abs(c.Center().y - person.y);
    });
}

}
