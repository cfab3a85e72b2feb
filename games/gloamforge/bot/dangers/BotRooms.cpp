#include "games/gloamforge/bot/dangers/BotRooms.h"

#include "games/gloamforge/bot/BotMind.h"

namespace Zuvo::Games::Gloamforge
{

// Leaving

void BotLeaving::Begin(double now)
{
    _bot.Interrupt();
    _leaving = true;
    _leaveSince = now;
}

void BotLeaving::End()
{
    if (std::exchange(_leaving, false))
        _bot.Legs.Forget();
}

bool BotLeaving::Walk(const Moment& m, const Cell& out)
{
    constexpr double LeaveMost = 10.0, LeaveOff = 4.0;
    _bot.Legs.Walk(m, out, 2.2f, BotLegs::Errand::Flight);
    if (!_bot.Legs.FailedAt(m.Now) && m.Now - _leaveSince <= LeaveMost)
        return _bot.Legs.HasPath();
    End();
    _leaveOffUntil = m.Now + LeaveOff;
    _bot.Say("no way out of the {}: on with the work a moment", _place);
    return false;
}

// Fortress rooms

BotRooms::BotRooms(BotMind& bot) : _bot(bot), _roomSkips(bot.Task), _leaving(bot, "fortress room") {}

bool BotRooms::InRoom(const Cell& cage, const Cell& c)
{
    return c.Y >= cage.Y - 1 && c.Y <= cage.Y + 3 && std::abs(c.X - cage.X) <= 3 && std::abs(c.Z - cage.Z) <= 3;
}

void BotRooms::Sense(const Moment& m)
{
    constexpr double LookEvery = 4.0;
    HotRooms(m);
    if (std::ranges::any_of(_hot, [&](const Cell& cage) { return std::ranges::find(_hotBefore, cage) == _hotBefore.end(); }))
    {
        _bot.Legs.Forget();
        _bot.Say("a Flame Spirit is out in a fortress room: the way planned again");
    }
    if (_roomSkips.IsEmpty() || m.Now < _roomSkipsLookAt)
        return;
    _roomSkipsLookAt = m.Now + LookEvery;
    if (const int free = _roomSkips.Review(m.World, [&](const Cell& c) { return IsHot(c); }); free > 0)
        _bot.Say("a fortress room is quiet again: {} job(s) in it again", free);
}

void BotRooms::HotRooms(const Moment& m)
{
    constexpr float SpiritHome = 11.0f, Rise = 6.0f;
    std::swap(_hot, _hotBefore);
    _hot.clear();
    if (_bot.Index.Count(_bot.Index.Cage) == 0)
        return;
    for (const MobNet& mob : _bot.Runner.Mobs)
    {
        if (mob.Kind != MobKind::FlameSpirit || mob.State == MobState::Crumble)
            continue;
        const Vec3 at = mob.Position();
        BlockIndex::Walk walk = _bot.Index.Near(_bot.Index.Cage, at, SpiritHome);
        while (const std::optional<int> index = walk.Next(SpiritHome))
            if (const Cell cage = m.World.CellAt(*index);
                Flat::DistanceXZ(cage.Center(), at) <= SpiritHome && std::abs(static_cast<float>(cage.Y) - at.y) < Rise && _hot.size() < MostRooms &&
                std::ranges::find(_hot, cage) == _hot.end())
                _hot.push_back(cage);
    }
}

int BotRooms::HotRoomAt(const Cell& c) const
{
    const auto found = std::ranges::find_if(_hot, [&](const Cell& cage) { return InRoom(cage, c); });
    return found == _hot.end() ? -1 : static_cast<int>(found - _hot.begin());
}

bool BotRooms::InRooms(const Cell& c, uint32_t rooms) const
{
    for (size_t i = 0; rooms != 0 && i < _hot.size(); ++i)
        if ((rooms >> i & 1) != 0 && InRoom(_hot[i], c))
            return true;
    return false;
}

int BotRooms::CageJobRoom() const
{
    const std::optional<Cell>& target = _bot.Task.Target();
    const int room = _bot.Task.Is(Job::Spawner) && target ? HotRoomAt(*target) : -1;
    return room >= 0 && _hot[static_cast<size_t>(room)] == *target ? room : -1;
}

uint32_t BotRooms::RoomsToAvoid(const Cell& start) const
{
    uint32_t rooms = (1u << _hot.size()) - 1;
    for (const int open : {HotRoomAt(start), CageJobRoom()})
        if (open >= 0)
            rooms &= ~(1u << open);
    return rooms;
}

bool BotRooms::LetsBe(const Moment& m, Job job, const Cell& target)
{
    constexpr int CageHealth = 60;
    const int room = BotTask::OnCell(job) ? HotRoomAt(target) : -1;
    if (room < 0 || (job == Job::Spawner && _hot[static_cast<size_t>(room)] == target && m.Me.Health >= CageHealth))
        return false;
    _roomSkips.Add(m.World.Index(target));
    _bot.Say("{} at {} let be: a Flame Spirit is out in its room", job, target);
    return true;
}

bool BotRooms::LeaveRoom(const Moment& m)
{
    const int room = _hot.empty() ? -1 : HotRoomAt(BotLegs::StandCell(m.World, m.Feet));
    if (room < 0 || room == CageJobRoom() || !_leaving.MayBegin(m.Now))
    {
        _leaving.End();
        return false;
    }
    if (!_leaving.IsUnderWay())
    {
        _leaving.Begin(m.Now);
        _bot.Say("a Flame Spirit is out in the fortress room at {}: out of it", _hot[static_cast<size_t>(room)]);
    }
    return _leaving.Walk(m, _bot.Beacon());
}

// Shell towers

void BotTowers::Update()
{
    constexpr float Apart = 6.0f;
    constexpr size_t MostTowers = 31;
    const uint32_t before = std::exchange(_hotTowers, 0);
    _towers.clear();
    for (const MobNet& mob : _bot.Runner.Mobs)
    {
        if (mob.Kind != MobKind::Shell || mob.State == MobState::Crumble)
            continue;
        const Vec3 at = mob.Position();
        auto tower = std::ranges::find_if(_towers, [&](const Tower& t) { return Flat::DistanceXZ(t.At, at) <= Apart; });
        if (tower == _towers.end())
        {
            if (_towers.size() >= MostTowers)
                continue;
            tower = _towers.insert(tower, {at});
        }
        tower->Open += BotStrikes::ShellOpen(mob);
        if (tower->Open > 1)
            _hotTowers |= 1u << (tower - _towers.begin());
    }
    const uint32_t opened = _hotTowers & ~before;
    if (opened == 0 || !_bot.Legs.LeadsThrough([&](const Cell& c) { return InTowers(c, opened); }))
        return;
    _bot.Legs.Forget();
    _bot.Say("two shell-dwellers are open in a tower on my way: planned again");
}

int BotTowers::TowerAt(const Cell& c) const
{
    constexpr float Half = 4.5f, Rise = 10.0f;
    const Vec3 at = c.Feet();
    const auto found = std::ranges::find_if(_towers, [&](const Tower& t) {
        return std::abs(at.x - t.At.x) <= Half && std::abs(at.z - t.At.z) <= Half && std::abs(at.y - t.At.y) <= Rise;
    });
    return found == _towers.end() ? -1 : static_cast<int>(found - _towers.begin());
}

bool BotTowers::InTowers(const Cell& c, uint32_t towers) const
{
    const int tower = towers == 0 ? -1 : TowerAt(c);
    return tower >= 0 && (towers >> tower & 1) != 0;
}

uint32_t BotTowers::TowersToAvoid(const Cell& start) const
{
    if (_hotTowers == 0)
        return 0;
    uint32_t towers = _hotTowers;
    const std::optional<Cell>& target = _bot.Task.Target();
    for (const int open : {TowerAt(start), target ? TowerAt(*target) : -1})
        if (open >= 0)
            towers &= ~(1u << open);
    return towers;
}

bool BotTowers::LeaveTower(const Moment& m)
{
    const int tower = _hotTowers == 0 ? -1 : TowerAt(BotLegs::StandCell(m.World, m.Feet));
    const std::optional<Cell>& target = _bot.Task.Target();
    const bool isHot = tower >= 0 && (_hotTowers >> tower & 1) != 0;
    if (!isHot || (target && TowerAt(*target) == tower) || !_leaving.MayBegin(m.Now))
    {
        _leaving.End();
        return false;
    }
    if (!_leaving.IsUnderWay())
    {
        _leaving.Begin(m.Now);
        _bot.Say("two shell-dwellers are open in this tower: out of it");
    }
    return _leaving.Walk(m, _bot.Isles.CenterOfMine(m.World).value_or(_bot.Beacon()));
}

}
